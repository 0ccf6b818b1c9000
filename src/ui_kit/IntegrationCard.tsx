import type { ComponentProps, ReactNode } from 'react'
import { BrandLogoPair } from './BrandLogo'
import { Button } from './Button'

interface Props extends Pick<ComponentProps<typeof BrandLogoPair>, 'brand' | 'brands' | 'icon'> {
  /** Taken from the cards that pass it; the card draws nothing with it. */
  accent?: readonly [number, number, number]
  /** Also the name by which the shop editor finds the card. */
  title: string
  subtitle?: ReactNode
  status?: ReactNode
  collapsed: boolean
  onExpand?: () => void
  summaryLine?: ReactNode
  expandLabel?: string
  footer?: ReactNode
  children?: ReactNode
}

/** The card of one connection: folded to a line, or open with its fields. The caller holds which. */
export function IntegrationCard({
  brand,
  brands,
  icon,
  title,
  subtitle,
  status,
  collapsed,
  onExpand,
  summaryLine,
  expandLabel = 'Змінити',
  footer = null,
  children,
}: Props) {
  const hasBrand = Boolean(brand || brands?.length)
  return (
    <section className={`kx-connect ${collapsed ? 'collapsed' : ''}`} data-shop-card={title} aria-label={title}>
      <div className="kx-connect-head">
        <BrandLogoPair brand={brand} brands={brands} icon={hasBrand ? undefined : icon} size={40} />
        <div className="kx-connect-text">
          <h4>{title}</h4>
          {status}
          {subtitle && !collapsed && <p>{subtitle}</p>}
          {summaryLine && collapsed && <p>{summaryLine}</p>}
        </div>
        {collapsed && onExpand && (
          <Button size="lg" onClick={onExpand}>
            {expandLabel}
          </Button>
        )}
      </div>
      {collapsed ? footer : children}
    </section>
  )
}
