import type { ComponentProps } from 'react'
import './FloatingBar.css'

/** What can be done with the ticked rows. It floats over them, at the window's foot. */
export const FloatingBar = (section: ComponentProps<'section'>) => <section className="kx-floating-bar" {...section} />
