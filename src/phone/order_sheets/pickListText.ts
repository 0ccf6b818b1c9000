/*
 * Writes the pick list as plain text, by goods or by parcels, with the comments that belong to
 * each.
 */
import {
  orderNotesFor,
  type PickItemRecord,
  type PickLineRecord,
  type PickListRecord,
  type PickView,
  packingNotes,
} from '@/orders/pickList'
import { pickedParcels } from '@/orders/pickParcels'
import { ownSku } from '@/stock/stock'
import { mobileFormatQty } from '../format'

/**
 * `ownSku` has to give an empty string for no SKU: null or false would be printed into the line.
 */
const productLine = ({ name, sku, qty }: PickLineRecord) =>
  `${name}${ownSku(sku) && ` [${sku}]`} — ${mobileFormatQty(qty)} шт.`

const commentLine = (note: string) => `  Коментар: ${note}`

export const waybillsOf = ({ ttns }: PickItemRecord) => (ttns?.length ? ` · ТТН ${ttns.join(', ')}` : '')

export function pickListText(list: PickListRecord, view: PickView): string {
  if (view === 'items')
    return list.items
      .flatMap((item) => [productLine(item) + waybillsOf(item), ...orderNotesFor(item, list).map(commentLine)])
      .join('\n')
  // `notes` is what remains of a parcel once the named fields are taken out.
  const blocks = pickedParcels(list).map(({ id, joined_no, ttn, items, ...notes }) => [
    `ТТН ${ttn || 'ще немає'} · замовлення ${joined_no ?? `№${id}`}`,
    ...packingNotes(notes).map(commentLine),
    ...items.map((line) => `  ${productLine(line)}`),
  ])
  return blocks.map((lines) => lines.join('\n')).join('\n\n')
}
