import { dotted } from '@/core/format'
import type { SetPart } from '@/orders/order'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { partId } from '../orders/pickLinkFacts'
import { partsOf, rowNow } from './stockFacts'

/** The pieces of a line that is a kit, as they lie on the shelf; none for any other. `holder`: who has taken them. */
export function setParts(store: Store, line: { sku: string; quantity: number }, holder?: string): SetPart[] {
  const row = rowNow(store, line.sku)
  const parts = row ? partsOf(store, row.id, holder) : []
  if (parts.every(({ sku }) => sku === row?.id)) return []
  return parts.map(({ sku, qty }) => {
    const part = store.stock.get(sku)
    return { sku, name: part?.name || sku, image_url: part?.image_url ?? '', quantity: rounded(qty * line.quantity) }
  })
}

interface PackedLine {
  id: number
  name: string
  sku: string
  image: string
  qty: number
  /** The article of the set that it belongs into. */
  set?: string
}
/** What is taken from the shelf for these lines. */
export const packedGoods = (store: Store, lines: readonly PackedLine[], holder?: string): PackedLine[] =>
  lines.flatMap((line) => {
    const parts = setParts(store, { sku: line.sku, quantity: line.qty }, holder)
    if (parts.length === 0) return line
    return parts.map(({ sku, name, image_url: image, quantity: qty }, place) => {
      return { id: partId(line.id, place), name, sku, image, qty, set: line.sku }
    })
  })
/** On the storekeeper's page; `taken` are those that he has laid in. */
export const pickLine = ({ id, sku, image, qty, ...goods }: PackedLine, taken: readonly number[]) => ({
  id,
  name: packedName(goods),
  sku,
  image,
  qty,
  taken: taken.includes(id),
})

export const packedName = ({ name, set }: Pick<PackedLine, 'name' | 'set'>) => dotted(name, set && `у набір ${set}`)
