import { normKey } from '@/core/format'
import type { OrderLineRecord } from '@/orders/order'

interface NeededGoods {
  /** The article as codes are matched by it. */
  key: string
  name: string
  image_url: string
  quantity: number
}
type Goods = Pick<OrderLineRecord, 'sku' | 'name' | 'image_url'> & { quantity?: number | null }
type Line = Goods & Partial<Pick<OrderLineRecord, 'parts'>>

/** Goods sold by the metre: 1.1 and 2.2 are 3.3. */
const rounded = (quantity: number) => Math.round(quantity * 1000) / 1000

/** What the parcel needs, each article once, and a set as its pieces; lines without an article cannot be scanned. */
export function neededGoods(lines: readonly Line[]): NeededGoods[] {
  const goods = new Map<string, NeededGoods>()
  for (const { sku, quantity, name, image_url } of lines.flatMap((line): Goods[] =>
    line.parts?.length ? line.parts : [line],
  )) {
    const key = normKey(sku)
    if (!key) continue
    const known = goods.get(key) ?? { key, name, image_url, quantity: 0 }
    goods.set(key, { ...known, quantity: rounded(known.quantity + (quantity || 1)) })
  }
  return [...goods.values()]
}

/** How many pieces of each article were scanned. */
export type ScanCounts = Readonly<Record<string, number>>

/** The pieces that come with one scan of an article: with a set that stands ready on the shelf, all that are in it. */
export function scannedPieces(lines: readonly Line[], scanned: string): Pick<NeededGoods, 'key' | 'quantity'>[] {
  const set = lines.find(({ sku, parts }) => parts?.length && normKey(sku) === scanned)
  if (!set?.parts) return [{ key: scanned, quantity: 1 }]
  const sets = set.quantity || 1
  return set.parts.map(({ sku, quantity }) => ({ key: normKey(sku), quantity: rounded(quantity / sets) }))
}
export const withPieces = (counts: ScanCounts, pieces: ReturnType<typeof scannedPieces>): ScanCounts => ({
  ...counts,
  ...Object.fromEntries(pieces.map(({ key, quantity }) => [key, (counts[key] ?? 0) + quantity])),
})

/** What lies in the box, also beyond what is needed. The last piece of 1.1 metres is none too many. */
export function inBox({ key, quantity }: NeededGoods, counts: ScanCounts): number {
  const count = counts[key] ?? 0
  return count < quantity + 1 ? Math.min(count, quantity) : count
}

export function pickingProgress(goods: readonly NeededGoods[], counts: ScanCounts) {
  const needed = rounded(goods.reduce((sum, { quantity }) => sum + quantity, 0))
  const picked = rounded(goods.reduce((sum, one) => sum + Math.min(inBox(one, counts), one.quantity), 0))
  return { needed, picked, left: rounded(needed - picked), isComplete: needed > 0 && picked >= needed }
}
