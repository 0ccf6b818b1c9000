import { type MouseEvent, memo, type ReactNode } from 'react'
import { telegramChat } from '@/core/chatLinks'
import { atFirstClick } from '@/core/doublePress'
import { formatOwnSum, normalizePhoneUa, orderNoLabel } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { safeHref } from '@/core/safeLink'
import { formatShortDateTime, withStop } from '@/core/time'
import { CHANNELS } from '@/core/vocab/channels'
import { KXCheck } from '@/ui_kit/KXCheck'
import type { OrderDesk } from '../desk'
import { useHas } from '../list/selection'
import {
  BlackBoxPill,
  BuyerRatingPill,
  BuyoutPill,
  CrmStatusPill,
  ItemThumbs,
  OrderItemNames,
  PaymentPill,
  WaybillPrintedMark,
} from '../OrderBadges'
import { DeliveryStateBadge, MarketplaceLabel, OrderStatusPill, TtnChip } from '../OrderCells'
import { buyerName, type CrmStatusRecord, canPrintLabel, type OrderRecord, type ViberTemplateRecord } from '../order'
import { owes } from '../owes'
import { RowIcon } from '../RowIcon'
import { ReturnRowBadge } from '../returns/ReturnRowBadge'
import { viberTemplateButton } from '../screenParts'
import type { ColumnKey } from './columns'

/** What a row can ask for. */
export interface RowActions {
  onOpen: (id: number) => void
  onPrint: (ttn: string, order: OrderRecord) => void
  onTogglePacked: (order: OrderRecord) => void
}

interface RowProps {
  order: OrderRecord
  columns: readonly ColumnKey[]
  isOpen: boolean
  /** Its ФОП is named while all of them are shown, as the column's width allows. */
  nameShop?: (name: string) => string
  crmStatus?: CrmStatusRecord
  texts?: ViberTemplateRecord[]
  desk: OrderDesk
  actions: RowActions
}

/** Only a text that needs it is cut: while scrolling, every clip has its price. */
const isLong = (text: string, most: number) => text.length > most || undefined
const keepClick = (event: MouseEvent) => event.stopPropagation()

export const OrderTableRow = memo(function OrderTableRow(row: RowProps) {
  const { order, columns, isOpen, desk, actions } = row
  return (
    <tr className="row" data-open={isOpen || undefined} onClick={atFirstClick(() => actions.onOpen(order.id))}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: only keeps presses beside the box from opening the order */}
      <td onClick={keepClick}>
        <SelectBox order={order} desk={desk} />
      </td>
      <td>
        <OrderNumber order={order} isOpen={isOpen} />
        {order.items_count > 0 && (
          <small className={order.local_no ? 'oc-muted ord-lines' : 'oc-muted'}>
            {/* Beside an own number of five digits there is no room for more. */}
            {order.items_count}
            {Number(order.local_no) > 9999 ? 'п' : ' поз.'}
          </small>
        )}
      </td>
      {columns.map((key) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: only keeps presses beside the buttons from opening the order
        <td key={key} className={`c-${key}`} onClick={key === 'packed' || key === 'messengers' ? keepClick : undefined}>
          {CELLS[key](row)}
        </td>
      ))}
    </tr>
  )
})

function SelectBox({ order, desk }: Pick<RowProps, 'order' | 'desk'>) {
  return (
    <KXCheck
      checked={useHas(desk.selected, order.id)}
      onChange={() => desk.selected.toggle(order.id)}
      title="Виділити для bulk-статусу"
      ariaLabel={`Виділити ${orderNoLabel(order)}`}
    />
  )
}

/** Its press is the row's. */
function OrderNumber({ order, isOpen }: Pick<RowProps, 'order' | 'isOpen'>) {
  return (
    <button
      type="button"
      className="ord-no"
      data-own={order.local_no ? true : undefined}
      data-long={isLong(`#${order.order_id}`, 12)}
      aria-expanded={isOpen}
      title={order.local_no ? `Номер у майданчику #${order.order_id}` : undefined}
    >
      {orderNoLabel(order)}
      {order.local_no && <small>#{order.order_id}</small>}
    </button>
  )
}

const money = (value: number) => (
  <>
    {formatOwnSum(value)}&nbsp;<small>грн</small>
  </>
)
const NONE = <span className="oc-muted">—</span>

/** One drawing per column. */
const CELLS: Readonly<Record<ColumnKey, (row: RowProps) => ReactNode>> = {
  mkt: ({ order, nameShop }) => (
    <>
      <MarketplaceLabel marketplace={order.marketplace} />
      {nameShop && order.shop_name && (
        <small className="ord-name oc-muted" data-long={isLong(nameShop(order.shop_name), 20)} title={order.shop_name}>
          {nameShop(order.shop_name)}
        </small>
      )}
    </>
  ),
  items: ({ order }) => (
    <>
      <ItemThumbs images={order.preview_images} count={order.items_count} size={44} />
      {order.items_qty > 1 && <b title={`${order.items_qty} шт. у замовленні`}>×{order.items_qty}</b>}
    </>
  ),
  names: ({ order }) => (
    <OrderItemNames items={order.items_brief} count={order.items_count} fallback={order.first_item_name} />
  ),
  client: ({ order }) => {
    const isRisky = Number(order.buyer_rating) >= 2 || Number(order.buyer_history?.refused) > 0 || order.blackbox?.hit
    return (
      <>
        <span className="ord-name" data-long={isLong(buyerName(order), 20)} title={buyerName(order)}>
          {buyerName(order)}
        </span>
        <small className="ord-phone">{order.phone || '—'}</small>
        {isRisky && (
          <>
            <BlackBoxPill blackbox={order.blackbox} compact />
            <BuyerRatingPill rating={order.buyer_rating} compact />
            <BuyoutPill history={order.buyer_history} compact />
          </>
        )}
      </>
    )
  },
  amount: ({ order }) => money(order.amount_total),
  commission: ({ order }) => (order.commission_total == null ? NONE : money(order.commission_total)),
  profit: ({ order: { net_profit } }) =>
    net_profit == null ? (
      <span className="oc-muted" title="Немає собівартості товару — прибуток не порахувати">
        —
      </span>
    ) : (
      <span className={net_profit > 0 ? 'ord-good' : 'ord-bad'}>{money(net_profit)}</span>
    ),
  payment: ({ order }) => (
    <>
      <PaymentPill order={order} />
      {owes(order).isLate && (
        <span className="ord-unpaid" role="img" title={UNPAID} aria-label={UNPAID}>
          !
        </span>
      )}
    </>
  ),
  delivery: ({ order }) => {
    const name = order.delivery_provider || order.delivery_service_name
    if (!name) return NONE
    return (
      <span className="ord-name ord-delivery" data-long={isLong(name, 12)} title={name}>
        {name}
      </span>
    )
  },
  status: ({ order }) => (
    <>
      <OrderStatusPill status={order.status} name={order.status_label_uk} mp={order.marketplace} />
      <WaybillPrintedMark at={order.waybill_printed_at} />
      <ReturnRowBadge order={order} />
    </>
  ),
  crm: ({ crmStatus }) => <CrmStatusPill status={crmStatus} />,
  packed: ({ order, desk, actions }) => <PackedToggle order={order} desk={desk} onToggle={actions.onTogglePacked} />,
  ttn: ({ order }) => (
    <>
      <TtnChip ttn={order.ttn} deliveryProvider={order.delivery_provider} deliveryType={order.ttn_delivery_type} />
      {(order.delivery_status || order.fiscal || order.has_fiscal_external) && (
        <span className="ord-parcel">
          <DeliveryStateBadge state={order.delivery_status} />
          <ReceiptMark order={order} />
        </span>
      )}
    </>
  ),
  messengers: ({ order, texts }) => <Messengers order={order} texts={texts} />,
  print: ({ order, desk, actions }) => <PrintCell order={order} desk={desk} onPrint={actions.onPrint} />,
  date: ({ order }) => formatShortDateTime(order.date_created),
}
const UNPAID = 'Очікує оплати — клієнт ще не оплатив'

/** The order's fiscal receipt. `isShort`: the phone's card has no room for the longer words. */
export function ReceiptMark({ order, isShort = false }: { order: OrderRecord; isShort?: boolean }) {
  const code = order.fiscal?.fiscal_code
  if (code) {
    const title = isShort ? `Чек ${code}` : `Чек ${code} — відкрити в Вчасно`
    return (
      // biome-ignore lint/a11y/useAnchorContent: its label names it, and the picture is a background
      <a
        className="ord-receipt"
        href={safeHref(order.fiscal?.tax_url)}
        target="_blank"
        rel="noreferrer"
        title={title}
        aria-label={title}
        onClick={keepClick}
      />
    )
  }
  if (!order.has_fiscal_external) return null
  const title = `Чек видала Розетка автоматично${isShort ? '' : ' (RozetkaPay / Google Pay / Apple Pay / частинами)'}`
  return <span className="ord-receipt" data-external role="img" title={title} aria-label={title} />
}

interface PackedToggleProps extends Pick<RowProps, 'order' | 'desk'> {
  onToggle: RowActions['onTogglePacked']
}
function PackedToggle({ order, desk, onToggle }: PackedToggleProps) {
  const isBusy = useHas(desk.busy, `pack:${order.id}`)
  const since = order.packed_at ? ` ${formatShortDateTime(order.packed_at)}` : ''
  return (
    <button
      type="button"
      className="ord-packed"
      aria-pressed={order.packed}
      aria-label={order.packed ? 'Запаковано: так' : 'Запаковано: ні'}
      title={
        order.packed
          ? `${withStop(`Запаковано${since}`)} Натисніть, щоб зняти позначку`
          : 'Не запаковано. Натисніть, щоб позначити запакованим'
      }
      aria-busy={isBusy || undefined}
      disabled={isBusy}
      onClick={() => onToggle(order)}
    />
  )
}

interface PrintCellProps extends Pick<RowProps, 'order' | 'desk'> {
  onPrint: RowActions['onPrint']
}
function PrintCell({ order, desk, onPrint }: PrintCellProps) {
  const isPrinting = useHas(desk.busy, 'printing')
  const { ttn, marketplace } = order
  if (canPrintLabel(order))
    return (
      <button
        type="button"
        className="ord-icon ord-print"
        data-done={order.ttn_printed || undefined}
        aria-label="Друкувати ТТН"
        title={order.ttn_printed ? 'ТТН вже друкувалась — надрукувати ще раз' : 'Друкувати ТТН'}
        disabled={isPrinting}
        onClick={(event) => {
          event.stopPropagation()
          onPrint(ttn, order)
        }}
      />
    )
  if (marketplace !== 'prom' || !/^(PRM|UNK)-?\d/i.test(ttn ?? '')) return null
  const title = 'Rozetka Delivery через Prom — друк декларації лише в кабінеті Prom (Prom забороняє зовнішній друк)'
  return (
    // biome-ignore lint/a11y/useAnchorContent: its label names it, and the picture is a background
    <a
      className="ord-icon ord-print"
      href={`${CHANNELS.prom.cabinet}/cms/order/edit/${order.id}`}
      target="_blank"
      rel="noreferrer"
      title={title}
      aria-label={title}
      onClick={keepClick}
    />
  )
}

const NO_TEXTS: ViberTemplateRecord[] = []

function Messengers({ order, texts = NO_TEXTS }: Pick<RowProps, 'order' | 'texts'>) {
  const phone = normalizePhoneUa(order.phone)
  if (!phone) return null
  return (
    <>
      <LazyPart part={viberTemplateButton} order={order} phone={phone} prefetched={texts} compact />
      <a
        className="ord-icon"
        href={telegramChat(phone)}
        target="_blank"
        rel="noreferrer"
        title="Відкрити чат з покупцем у Telegram"
        aria-label="Відкрити чат з покупцем у Telegram"
      >
        <RowIcon name="send" />
      </a>
    </>
  )
}
