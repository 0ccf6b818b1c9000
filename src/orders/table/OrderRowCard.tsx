import { memo } from 'react'
import { atFirstClick } from '@/core/doublePress'
import { formatOwnSum, orderNoLabel } from '@/core/format'
import { shortFop } from '@/core/shopNames'
import { formatShortDateTime } from '@/core/time'
import type { OrderDesk } from '../desk'
import { useHas } from '../list/selection'
import {
  BlackBoxPill,
  BuyerRatingPill,
  BuyoutPill,
  CrmStatusPill,
  ItemThumbs,
  PaymentPill,
  WaybillPrintedMark,
} from '../OrderBadges'
import { DeliveryStateBadge, MarketplaceLabel, OrderStatusPill, PrintToggle, TtnChip } from '../OrderCells'
import { buyerName, type CrmStatusRecord, canPrintLabel, type OrderRecord } from '../order'
import { RowIcon } from '../RowIcon'
import { ReturnRowBadge } from '../returns/ReturnRowBadge'
import { ReceiptMark } from './OrderTableRow'
import './OrderRowCard.css'

interface Props {
  order: OrderRecord
  isOpen: boolean
  hasShopName: boolean
  crmStatus?: CrmStatusRecord
  desk: OrderDesk
  onOpen: (id: number) => void
}

/** An order on a phone. */
export const OrderRowCard = memo(function OrderRowCard(props: Props) {
  const { order, isOpen, hasShopName, crmStatus, desk, onOpen } = props
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the button with the order's number does the same by keyboard
    <article
      className="ord-card kx-card"
      data-open={isOpen || undefined}
      onClick={atFirstClick(() => onOpen(order.id))}
    >
      <span className="oc-stack">
        <ItemThumbs images={order.preview_images} count={order.items_count} size={44} />
      </span>
      <div className="ord-card-body">
        <div className="ord-card-line">
          <button type="button" className="ord-no" data-own={order.local_no ? true : undefined} aria-expanded={isOpen}>
            {orderNoLabel(order)}
          </button>
          {order.local_no && <small className="oc-muted">#{order.order_id}</small>}
          <span className="ord-card-place">
            <MarketplaceLabel marketplace={order.marketplace} />
            {hasShopName && order.shop_name && (
              <small className="ord-cut oc-muted">· {shortFop(order.shop_name)}</small>
            )}
          </span>
        </div>
        <div className="ord-cut">{buyerName(order)}</div>
        <div className="ord-card-phone kx-mono">
          {order.phone || '—'} · {formatShortDateTime(order.date_created)}
        </div>
      </div>
      <div className="ord-card-side">
        <span className="ord-card-sum">
          {formatOwnSum(order.amount_total)}
          <small>грн</small>
        </span>
        <span className="ord-card-state">
          <OrderStatusPill status={order.status} name={order.status_label_uk} mp={order.marketplace} />
          <WaybillPrintedMark at={order.waybill_printed_at} />
        </span>
        <CrmStatusPill status={crmStatus} />
        {order.packed && (
          <span
            className="ord-card-packed"
            title={order.packed_at ? `Запаковано ${formatShortDateTime(order.packed_at)}` : 'Запаковано'}
          >
            <RowIcon name="tick" size={11} strokeWidth={3} />
            Запаковано
          </span>
        )}
      </div>
      <div className="ord-card-marks">
        <PaymentPill order={order} />
        <BuyerRatingPill rating={order.buyer_rating} />
        <BlackBoxPill blackbox={order.blackbox} />
        <BuyoutPill history={order.buyer_history} />
        <TtnChip ttn={order.ttn} deliveryProvider={order.delivery_provider} deliveryType={order.ttn_delivery_type} />
        {order.delivery_status?.category !== 'created' && <DeliveryStateBadge state={order.delivery_status} />}
        <ReceiptMark order={order} isShort />
        {canPrintLabel(order) && <PrintChoice order={order} desk={desk} />}
        <ReturnRowBadge order={order} />
      </div>
    </article>
  )
})

function PrintChoice({ order, desk }: Pick<Props, 'order' | 'desk'>) {
  return (
    <PrintToggle
      selected={useHas(desk.toPrint, order.ttn)}
      printed={order.ttn_printed}
      onClick={() => desk.toPrint.toggle(order.ttn)}
    />
  )
}
