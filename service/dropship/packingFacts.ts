import type { PickPageOrder } from '@/orders/pickList'
import type { Store } from '../core/facts'
import { packedGoods, pickLine } from '../stock/packedGoods'
import { dropperHolder, piecesOf } from './dropperOrder'

export const MOST_LINES = 200

/** Droppers' orders as the storekeeper's page shows them; `taken` are the lines that he has laid in. */
export const dropperOrdersToPack = (store: Store, ids: readonly number[], taken: readonly number[]): PickPageOrder[] =>
  ids
    .flatMap((id) => store.dropperOrder.get(id) ?? [])
    .map(({ id, lines, ttn_number, is_packed }) => ({
      id,
      local_no: id,
      ttn: ttn_number ?? '',
      carrier: 'Нова Пошта',
      mkt_label: 'Дропшипінг',
      qty: piecesOf(lines),
      note: '',
      canceled: false,
      packed: is_packed,
      items: packedGoods(
        store,
        lines.map(({ image_url: image, ...line }, position) => ({ ...line, image, id: id * MOST_LINES + position })),
        dropperHolder(id),
      ).map((line) => pickLine(line, taken)),
    }))

export function packDropperOrder(store: Store, id: number, is_packed: boolean) {
  const order = store.dropperOrder.get(id)
  if (order && order.is_packed !== is_packed) store.dropperOrder.put({ ...order, is_packed })
}
