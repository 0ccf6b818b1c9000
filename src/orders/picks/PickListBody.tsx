import { CheckCircle2 } from 'lucide-react'
import {
  carrierByTtn,
  isPackedInLink,
  type PickItemRecord,
  type PickLinkRecord,
  type PickListRecord,
  type PickOrderRecord,
  type PickView,
  pickedOrders,
  pickOrderNo,
  ttnWithCarrier,
} from '../pickList'
import { PickItemRow } from './PickItemRow'
import { type NoteDraft, PickNoteEditor } from './PickNoteEditor'

/** Notes that are being typed, by the order's key. `row`: of several products of an order, the one it is typed under. */
export type NoteDrafts = Readonly<Record<string, (NoteDraft & { row?: number }) | undefined>>

interface Props {
  list: PickListRecord
  view: PickView
  link: PickLinkRecord | null
  drafts: NoteDrafts
  onDraft: (order: PickOrderRecord, change: Partial<NoteDraft> | undefined, row?: number) => void
  onNote: (key: string, note: string | null) => void
}
export function PickListBody({ list, view, link, drafts, onDraft, onNote }: Props) {
  const orders = pickedOrders(list)
  const holds = (row: number | undefined, { key }: PickOrderRecord) =>
    row !== undefined && list.items[row]?.order_keys?.includes(key)
  function isTypedUnder(row: number, order: PickOrderRecord) {
    const chosen = drafts[order.key]?.row
    return row === (holds(chosen, order) ? chosen : list.items.findIndex((_, position) => holds(position, order)))
  }
  const noteOf = (order: PickOrderRecord, row?: number, label?: string) => (
    <PickNoteEditor
      key={order.key}
      order={order}
      label={label}
      draft={row === undefined || isTypedUnder(row, order) ? drafts[order.key] : undefined}
      onDraft={(change) => onDraft(order, change, row)}
      onSaved={(note) => onNote(order.key, note)}
    />
  )

  if (view === 'orders')
    return orders.map((order) => {
      const isPacked = isPackedInLink(link, order.key)
      return (
        <section key={order.key} className="pick-order" data-packed={isPacked || undefined}>
          <header>
            {order.ttn ? <b className="kx-mono">{order.ttn}</b> : <span className="pick-faint">ТТН ще немає</span>}
            <span>{[order.carrier, `${pickOrderNo(order)} · ${order.mkt_label}`].filter(Boolean).join(' · ')}</span>
            {isPacked && (
              <span className="pick-packed">
                <CheckCircle2 size={14} aria-hidden="true" />
                Запаковано
              </span>
            )}
          </header>
          {noteOf(order)}
          {order.items.map((line, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: lines carry no key, and keep their order
            <PickItemRow key={position} item={line} />
          ))}
        </section>
      )
    })

  const carriers = carrierByTtn(list)
  const ordersOf = ({ order_keys = [] }: PickItemRecord) =>
    order_keys.flatMap((key) => orders.find((order) => order.key === key) ?? [])
  return list.items.map((item, position) => {
    const itsOrders = ordersOf(item)
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: lines carry no key, and keep their order
      <div key={position} className="pick-product">
        <PickItemRow
          item={item}
          extra={
            <>
              {item.orders > 1 && ` · у ${item.orders} замовленнях`}
              {item.ttns?.length > 0 && (
                <>
                  {' · ТТН '}
                  <span className="kx-mono">{item.ttns.map((ttn) => ttnWithCarrier(ttn, carriers)).join(', ')}</span>
                </>
              )}
            </>
          }
        />
        {itsOrders.map((order) =>
          noteOf(order, position, itsOrders.length > 1 ? order.ttn || pickOrderNo(order) : undefined),
        )}
      </div>
    )
  })
}
