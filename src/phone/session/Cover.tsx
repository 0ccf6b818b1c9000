import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import './session.css'

/** Takes the whole screen. What lies beneath stays as it is, and can be neither seen nor reached. */
export const Cover = ({ children }: { children: ReactNode }) =>
  createPortal(<div className="kx-root dark ph-lock">{children}</div>, document.body)
