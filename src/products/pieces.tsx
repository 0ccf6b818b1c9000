import { ChevronDown, type LucideIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { safeHref } from '@/core/safeLink'
import './pieces.css'

interface LinkProps {
  url: string | undefined
  title?: string
  className?: string
  children: ReactNode
}
/** An address that was read off a marketplace: anything but a web page stays plain text. */
export function OutLink({ url, title, className = '', children }: LinkProps) {
  const href = safeHref(url)
  if (!href) return <span className={className}>{children}</span>
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" title={title} className={`prd-link ${className}`}>
      {children}
    </a>
  )
}

export const Figure = ({ label, ink, children }: { label: string; ink?: string; children: ReactNode }) => (
  <div className="prd-figure">
    <small>{label}</small>
    <b data-ink={ink}>{children}</b>
  </div>
)

interface FoldProps {
  icon: LucideIcon
  title: string
  caption: string
  isEmpty?: boolean
  /** It says in words what a press does. */
  isWorded?: boolean
  children: ReactNode
}
/** A card that shows only its title until it is opened. */
export function FoldCard({ icon: Icon, title, caption, isEmpty, isWorded, children }: FoldProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <section className="kx-card prd-fold" aria-label={title}>
      <button type="button" aria-expanded={isOpen} disabled={isEmpty} onClick={() => setOpen(!isOpen)}>
        <Icon size={16} aria-hidden="true" />
        <span>
          <b>{title}</b> <small>{caption}</small>
        </span>
        {isWorded && <small>{isOpen ? 'згорнути' : 'розгорнути'}</small>}
        <ChevronDown size={15} className="prd-chevron" aria-hidden="true" />
      </button>
      {isOpen && !isEmpty && <div className="prd-stack">{children}</div>}
    </section>
  )
}

interface LineProps {
  values: readonly number[]
  width: number
  height: number
  /** The values at its lower and its upper edge. */
  range: readonly [number, number]
  ink: string
  /** Room above and below; with it the last value is marked by a dot. */
  inset?: number
}
export function TinyLine({ values, width, height, range: [low, high], ink, inset = 0 }: LineProps) {
  if (values.length < 2)
    return (
      <small className="prd-no-line" style={{ width }}>
        —
      </small>
    )
  const yOf = (value: number) =>
    (height - inset - ((value - low) / (high - low || 1)) * (height - 2 * inset)).toFixed(1)
  const points = values.map((value, place) => `${((place * width) / (values.length - 1)).toFixed(1)},${yOf(value)}`)
  return (
    <svg className="prd-line" width={width} height={height} data-ink={ink} aria-hidden="true">
      <polyline points={points.join(' ')} />
      {inset > 0 && <circle cx={width} cy={yOf(values.at(-1) ?? 0)} r={2.2} />}
    </svg>
  )
}
