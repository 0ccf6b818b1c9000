import type { CSSProperties, ReactNode } from 'react'
import './Pill.css'

export type Tone = 'neutral' | 'accent' | 'positive' | 'warning' | 'negative' | 'info'

interface Props {
  tone?: Tone
  /** In place of a tone, for colours that come from data. */
  color?: string
  title?: string
  children: ReactNode
}
/** A state, tinted in its tone so that a column of them can be read from the corner of the eye. */
export const Pill = ({ tone = 'neutral', color, title, children }: Props) => (
  <span
    className="kx-pill"
    data-tone={color ? 'own' : tone}
    style={color ? ({ '--ink': color } as CSSProperties) : undefined}
    title={title}
  >
    {children}
  </span>
)
