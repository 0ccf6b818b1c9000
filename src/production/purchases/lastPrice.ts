import type { PurchaseOrderRecord } from '../records'

/** What suppliers asked last. The average cost holds the delivery too, which a purchase names apart. */
export const lastPrice = (purchases: readonly PurchaseOrderRecord[], code: string): number | undefined =>
  purchases
    .toSorted((a, b) => b.id - a.id)
    .flatMap(({ items }) => items)
    .find(({ material_code, unit_price }) => material_code === code && unit_price > 0)?.unit_price
