/** One card of a marketplace; cards that share a key are tracked or hidden together. */
export interface TrackedProductItem {
  key: string
  included: boolean
  shop_id: number
  shop_name: string
  marketplace: string
  id: number
  name: string
  sku: string
  image: string
  price: number | null
}
export interface TrackedProductList {
  items?: TrackedProductItem[]
  total?: number
  shops?: { id: number; name: string }[]
  marketplaces?: string[]
}
export type SelectionKey = readonly [key: string, count: number, included: boolean]

/** The keys that were switched in the dialog, and to what. */
export type SelectionChanges = ReadonlyMap<string, boolean>

/** Only what differs from the stored state is saved; a key that is not stored counts as tracked. */
export function selectionDifference(stored: readonly SelectionKey[], changes: SelectionChanges) {
  const hidden = new Set(stored.filter(([, , included]) => !included).map(([key]) => key))
  const changed = [...changes].filter(([key, isOn]) => isOn === hidden.has(key))
  return {
    include: changed.filter(([, isOn]) => isOn).map(([key]) => key),
    exclude: changed.filter(([, isOn]) => !isOn).map(([key]) => key),
  }
}

export function selectionCounts(stored: readonly SelectionKey[], changes: SelectionChanges) {
  const counts = { on: 0, all: 0 }
  for (const [key, count, included] of stored) {
    counts.all += count
    if (changes.get(key) ?? included) counts.on += count
  }
  return counts
}
