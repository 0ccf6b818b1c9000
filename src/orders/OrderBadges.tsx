import type { CSSProperties } from 'react'
import { safePictureSrc } from '@/core/safeLink'
import { formatShortDateTime } from '@/core/time'
import { type Badge, blackBoxBadge, buyoutBadge, itemLines, paymentBadge, ratingBadge } from './badges'
import { shortLabel } from './OrderCells'
import { CRM_STATUS_COLORS, type CrmStatusRecord, type OrderRecord } from './order'
import './OrderCells.css'

function Pill({ badge, compact }: { badge: Badge | null; compact?: boolean }) {
  if (!badge) return null
  return (
    <span className={`glass-pill ${badge.tone}${compact ? ' oc-compact' : ''}`} title={badge.title}>
      {badge.text}
    </span>
  )
}

interface BuyerPillProps {
  /** Shown for a good record too. */
  always?: boolean
  compact?: boolean
}
export const BuyerRatingPill = ({
  rating,
  always = false,
  compact = false,
}: BuyerPillProps & { rating?: number | null }) => (
  <Pill badge={ratingBadge(rating, always, compact)} compact={compact} />
)
export const BlackBoxPill = ({
  blackbox,
  always = false,
  compact = false,
}: BuyerPillProps & { blackbox?: OrderRecord['blackbox'] }) => (
  <Pill badge={blackBoxBadge(blackbox, always)} compact={compact} />
)
export const BuyoutPill = ({
  history,
  always = false,
  compact = false,
}: BuyerPillProps & { history?: OrderRecord['buyer_history'] }) => (
  <Pill badge={buyoutBadge(history, always, compact)} compact={compact} />
)

export function PaymentPill({ order }: { order: OrderRecord }) {
  const badge = paymentBadge(order)
  if (!badge) return <span className="oc-muted">—</span>
  return <Pill badge={{ ...badge, text: shortLabel(badge.text) }} />
}

interface ItemNamesProps {
  items?: OrderRecord['items_brief'] | null
  count?: number | null
  fallback?: string | null
}
export function OrderItemNames({ items, count, fallback }: ItemNamesProps) {
  const { lines, rest } = itemLines(items, count, fallback)
  if (lines.length === 0) return <span className="oc-muted">—</span>
  return (
    <div className="oc-names">
      {lines.map(({ name, quantity }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an order may hold the same product twice
        <div key={index}>
          <span title={name}>{name}</span>
          {quantity && <b>{quantity}</b>}
        </div>
      ))}
      {rest > 0 && <small className="oc-muted">+ ще {rest}</small>}
    </div>
  )
}

interface ThumbsProps {
  images?: readonly (string | null)[] | null
  count?: number | null
  size?: number
}
/**
 * Backgrounds, not images: an image with round corners is clipped on its own, and two hundred of those make a list
 * stutter. They stand in reverse, so that the first lies on top.
 */
export function ItemThumbs({ images, count, size = 32 }: ThumbsProps) {
  const shown = (images ?? []).flatMap((image) => safePictureSrc(image) ?? []).slice(0, 3)
  const all = count ?? 0
  return (
    <span className="oc-thumbs" style={{ '--size': `${size}px` } as CSSProperties}>
      {shown.length > 0 && all > shown.length && <small>+{all - shown.length}</small>}
      {shown.length === 0 && <i>{all > 0 ? `×${all}` : '—'}</i>}
      {shown.toReversed().map((image, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines may share a picture
        <i key={index} style={{ backgroundImage: `url(${JSON.stringify(image)})` }} />
      ))}
    </span>
  )
}

/** When the sales waybill ("Видаткова накладна") was printed. */
export function WaybillPrintedMark({ at }: { at?: string | null }) {
  if (!at) return null
  return (
    <span
      className="oc-mark"
      role="img"
      title={`Видаткову накладну надруковано ${formatShortDateTime(at)}`}
      aria-label="Видаткову надруковано"
    />
  )
}

/** The seller's own status. Lists look the record up once and hand it down. */
export function CrmStatusPill({ status }: { status?: CrmStatusRecord }) {
  if (!status) return null
  const { rgb } = CRM_STATUS_COLORS[status.color] ?? CRM_STATUS_COLORS.gray
  return (
    <span
      className="glass-pill oc-crm"
      style={{ '--crm': rgb } as CSSProperties}
      title={`Внутрішній статус: ${status.name}`}
    >
      <span>{status.name}</span>
    </span>
  )
}
