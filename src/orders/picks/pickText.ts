import { decimalComma } from '@/core/format'
import { ownSku } from '@/stock/stock'
import {
  carrierByTtn,
  orderNotesFor,
  type PickLineRecord,
  type PickListRecord,
  type PickView,
  packingNotes,
  pickOrderNo,
  ttnWithCarrier,
} from '../pickList'
import { pickedParcels } from '../pickParcels'

const productLine = ({ name, sku, qty }: PickLineRecord) =>
  `${name}${ownSku(sku) && ` [${sku}]`} — ${decimalComma(qty)} шт.`

/** The list as a text for a messenger. */
export function pickText(list: PickListRecord, view: PickView): string {
  if (view === 'orders')
    return pickedParcels(list)
      .map((order) => {
        const ttn = order.ttn ? `ТТН ${order.ttn}` : 'ТТН ще немає'
        return [
          `${ttn}${order.carrier && ` (${order.carrier})`} · замовлення ${pickOrderNo(order)}`,
          ...packingNotes(order).map((note) => `  Коментар: ${note}`),
          ...order.items.map((line) => `  ${productLine(line)}`),
        ].join('\n')
      })
      .join('\n\n')

  const carriers = carrierByTtn(list)
  return list.items
    .map((item) => {
      const numbers = item.ttns.map((ttn) => ttnWithCarrier(ttn, carriers)).join(', ')
      const notes = orderNotesFor(item, list).map((note) => `\n  Коментар: ${note}`)
      return `${productLine(item)}${numbers && ` · ТТН ${numbers}`}${notes.join('')}`
    })
    .join('\n')
}
