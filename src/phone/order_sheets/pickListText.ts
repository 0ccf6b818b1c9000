import type { PickItemRecord, PickLineRecord, PickListRecord, PickView } from '@/orders/pickList'
import { pickedParcels } from '@/orders/pickParcels'
import { ownSku } from '@/stock/stock'
import { mobileFormatQty } from '../format'

const productLine = ({ name, sku, qty }: PickLineRecord) =>
  `${name}${ownSku(sku) && ` [${sku}]`} — ${mobileFormatQty(qty)} шт.`

export const waybillsOf = ({ ttns }: PickItemRecord) => (ttns?.length ? ` · ТТН ${ttns.join(', ')}` : '')

export function pickListText(list: PickListRecord, view: PickView): string {
  if (view === 'items') return list.items.map((item) => productLine(item) + waybillsOf(item)).join('\n')
  const blocks = pickedParcels(list).map(({ id, joined_no, ttn, items }) => [
    `ТТН ${ttn || 'ще немає'} · замовлення ${joined_no ?? `№${id}`}`,
    ...items.map((line) => `  ${productLine(line)}`),
  ])
  return blocks.map((lines) => lines.join('\n')).join('\n\n')
}
