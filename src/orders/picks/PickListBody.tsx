/*
 * Renders the pick list in one of two views. By orders, those with the same waybill are joined
 * into one section; by items, each product is followed by the notes of the orders that need it.
 * Both start from `pickedOrders` and share the note drafts, and a saved note goes up through
 * `onNote` under the key of its own order.
 */
import { CheckCircle2 } from 'lucide-react'
import { dotted } from '@/core/format'
import {
  carrierByTtn,
  isPackedInLink,
  type PickLinkRecord,
  type PickListRecord,
  type PickOrderRecord,
  type PickView,
  pickedOrders,
  pickOrderNo,
  ttnWithCarrier,
} from '../pickList'
import { joinedOrder, parcelsOf } from '../pickParcels'
import { PickItemRow } from './PickItemRow'
import { type NoteDrafts, PickNotes } from './PickNoteEditor'

interface Props {
  list: PickListRecord
  view: PickView
  link: PickLinkRecord | null
  drafts: NoteDrafts
  onNote: (key: string, note: string | null) => void
}
export function PickListBody({ list, view, link, drafts, onNote }: Props) {
  const orders = pickedOrders(list)

  if (view === 'orders')
    return parcelsOf(orders).map((parcel) => {
      // The joined order serves the header and the lines. Notes are drawn from the separate orders
      // below, because each is saved under its own key.
      const order = joinedOrder(parcel)
      // One unpacked order keeps the whole parcel unmarked, and so does a link that is null,
      // revoked or expired.
      const isPacked = parcel.every(({ key }) => isPackedInLink(link, key))
      return (
        <section key={order.key} className="pick-order" data-packed={isPacked || undefined}>
          <header>
            {order.ttn ? <b className="kx-mono">{order.ttn}</b> : <span className="pick-faint">ТТН ще немає</span>}
            <span>{dotted(order.carrier, `${pickOrderNo(order)} · ${order.mkt_label}`)}</span>
            {isPacked && (
              <span className="pick-packed">
                <CheckCircle2 size={14} aria-hidden="true" />
                Запаковано
              </span>
            )}
          </header>
          {parcel.map((one) => (
            <PickNotes
              key={one.key}
              order={one}
              label={parcel.length > 1 ? pickOrderNo(one) : undefined}
              drafts={drafts}
              onSaved={(note) => onNote(one.key, note)}
            />
          ))}
          {order.items.map((line, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: lines carry no key, and keep their order
            <PickItemRow key={position} item={line} />
          ))}
        </section>
      )
    })

  const carriers = carrierByTtn(list)
  const byKey = new Map(orders.map((order) => [order.key, order]))
  // Filled anew in each render while the rows are built from top to bottom, and compared by
  // object, which works because `byKey` hands out the same ones. An order found in rows 0 and 3 is
  // first in row 0 only.
  const seen = new Set<PickOrderRecord>()
  return list.items.map((item, position) => {
    // A key without an order in `byKey`, such as that of an order with no lines, yields an empty
    // array and vanishes. The label below therefore depends on the orders found, not on
    // `item.orders`.
    const itsOrders = item.order_keys.flatMap((key) => byKey.get(key) ?? [])
    const notes = itsOrders.map((order) => {
      const isFirst = !seen.has(order)
      seen.add(order)
      return (
        <PickNotes
          key={order.key}
          order={order}
          label={itsOrders.length > 1 ? order.ttn || pickOrderNo(order) : undefined}
          place={{ row: position, isFirst }}
          drafts={drafts}
          onSaved={(note) => onNote(order.key, note)}
        />
      )
    })
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: lines carry no key, and keep their order
      <div key={position} className="pick-product">
        <PickItemRow
          item={item}
          extra={
            <>
              {item.orders > 1 && ` · у ${item.orders} замовленнях`}
              {item.ttns.length > 0 && (
                <>
                  {' · ТТН '}
                  <span className="kx-mono">{item.ttns.map((ttn) => ttnWithCarrier(ttn, carriers)).join(', ')}</span>
                </>
              )}
            </>
          }
        />
        {notes}
      </div>
    )
  })
}
