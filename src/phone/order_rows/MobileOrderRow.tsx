import { Check, PackageCheck } from 'lucide-react'
import { dotted } from '@/core/format'
import { shortShop } from '@/core/shopNames'
import { formatDay } from '@/core/time'
import type { OrderRecord } from '@/orders/order'
import { owes } from '@/orders/owes'
import { OrderPlaceholderIcon } from '../controls'
import { formatSignedMoney, mobileFormatMoney } from '../format'
import { orderStatusInfo, STATUS_CLASS_COLOURS } from '../orderStatus'
import { currentPermissions } from '../permissions'
import { MarketplaceName } from '../screen_kit/MarketplaceName'
import { buyerOf, deliveryLook, firstPicture, ownNumber, toneOfSum } from '../screen_kit/orderTexts'
import { Picture } from '../screen_kit/pieces'
import { CarrierBadge } from './CarrierBadge'
import { useLongPress } from './useLongPress'
import './orderRows.css'

export type ListedOrder = OrderRecord & { _showMp?: boolean }

export interface OrderRowProps {
  o: ListedOrder
  onOpen: (order: ListedOrder) => void
  showShop?: boolean
  selectMode?: boolean
  selected?: boolean
  onLongPress?: (order: ListedOrder) => void
}

export function MobileOrderRow({
  o,
  onOpen,
  showShop,
  selectMode = false,
  selected = false,
  onLongPress,
}: OrderRowProps) {
  const press = useLongPress(() => onOpen(o), onLongPress && !selectMode ? () => onLongPress(o) : undefined)
  const profit = o.is_canceled || currentPermissions.fin.has('profit') ? null : (o.net_profit ?? null)
  return (
    <button
      type="button"
      className="ph-row pw-order"
      aria-pressed={selectMode ? selected : undefined}
      onContextMenu={(event) => onLongPress && event.preventDefault()}
      {...press}
    >
      <span className="pw-order-picture">
        <Picture src={firstPicture(o)} size={56}>
          <OrderPlaceholderIcon />
        </Picture>
        {o.items_qty > 1 && <b title={`${o.items_qty} шт. у замовленні`}>×{o.items_qty}</b>}
        {selectMode && <i>{selected && <Check size={13} strokeWidth={3} />}</i>}
      </span>
      <span className="pw-order-head">
        <Origin o={o} showShop={showShop} />
        <small>{formatDay(o.date_created)}</small>
      </span>
      <span className="pw-order-text">
        <b>{buyerOf(o) || 'Без імені'}</b>
        <small>{dotted(ownNumber(o), o.phone || '—')}</small>
      </span>
      <span className="pw-order-money">
        <b className="pw-sum">{mobileFormatMoney(o.amount_total)}</b>
        {profit !== null && (
          <small className="pw-sum" data-ink={toneOfSum(profit)}>
            {profit > 0 && '+'}
            {formatSignedMoney(profit)}
          </small>
        )}
      </span>
      <Shipping o={o} />
    </button>
  )
}

function Origin({ o, showShop }: Pick<OrderRowProps, 'o' | 'showShop'>) {
  const status = orderStatusInfo(o)
  return (
    <small className="pw-order-origin">
      <span>
        №{o.id}
        {o._showMp && (
          <>
            {' '}
            · <MarketplaceName marketplace={o.marketplace} />
          </>
        )}
        {showShop && o.shop_name && ` · ${shortShop(o.shop_name)}`}
      </span>
      <span>
        {' · '}
        <i className="pw-dot" style={{ background: STATUS_CLASS_COLOURS[status.cls] }} />
        {status.label}
      </span>
    </small>
  )
}

function Shipping({ o }: { o: OrderRecord }) {
  const delivery = deliveryLook(o.delivery_status)
  const { isDue, doubt } = owes(o)
  return (
    <small className="pw-order-shipping">
      {o.packed && (
        <span className="pw-chip" data-ink="accent">
          <PackageCheck size={12} /> Запаковано
        </span>
      )}
      {isDue && (
        <span className="pw-chip" data-ink="amber">
          <i className="pw-dot" />
          {doubt ? 'Гроші у «Звірці»' : 'Не оплачено'}
        </span>
      )}
      <span className="ph-cut">
        <CarrierBadge ttn={o.ttn} deliveryProvider={o.delivery_provider} deliveryType={o.ttn_delivery_type} />
        {o.ttn ? dotted(o.ttn, delivery?.label) : 'Без ТТН'}
      </span>
    </small>
  )
}
