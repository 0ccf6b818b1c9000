import type { ComponentProps, ReactNode } from 'react'
import { GlassSeg } from './GlassSeg'

type Props<Key extends string> = Omit<ComponentProps<typeof GlassSeg<Key>>, 'size' | 'ariaLabel'> & {
  label: string
  /** What follows from the choice. */
  children?: ReactNode
}

/** One of a few, under its label. */
export const SegField = <Key extends string>({ label, children, ...choice }: Props<Key>) => (
  <div className="kx-field">
    <span className="lg-label lg-label--soft">{label}</span>
    <GlassSeg {...choice} size="sm" ariaLabel={label} />
    {children}
  </div>
)
