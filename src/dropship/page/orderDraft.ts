import { parseAmount, toHundredths } from '@/core/format'
import type { DropCatalogItem, DropOrderLine, DropRecipient, ShipMode } from '../dropper'
import type { NpEntry } from '../dropshipContract'

/** A name without a ref is typed, not picked. */
export interface Place {
  city: NpEntry
  branch: NpEntry
}
export const UNPICKED: NpEntry = { ref: '', name: '' }
export const NO_PLACE: Place = { city: UNPICKED, branch: UNPICKED }

export interface OrderDraft {
  recipient_name: string
  recipient_phone: string
  place: Place
  cod_amount: string
  manual_ttn: string
}
export const EMPTY_DRAFT: OrderDraft = {
  recipient_name: '',
  recipient_phone: '',
  place: NO_PLACE,
  cod_amount: '',
  manual_ttn: '',
}

export const recipientOf = ({ place, cod_amount, ...typed }: OrderDraft): DropRecipient => ({
  ...typed,
  city_ref: place.city.ref,
  warehouse_ref: place.branch.ref,
  cod_amount: parseAmount(cod_amount) ?? 0,
})

/**
 * Where the dropper ships himself, a sum that was forgotten would hand the goods over for nothing. A typed 0 says that they
 * are paid, and a waybill of his own collects whatever it says. Without a name or a branch the order is refused anyway.
 */
export const isSumForgotten = (mode: ShipMode, { recipient_name, place, manual_ttn, cod_amount }: OrderDraft) =>
  mode !== 'seller' &&
  recipient_name.trim() !== '' &&
  place.branch.ref !== '' &&
  !manual_ttn.trim() &&
  parseAmount(cod_amount) === null

/** What the dropper earns; null until both sums are known. */
export function earningOf(draft: OrderDraft, ownSum: number | null): number | null {
  const { cod_amount } = recipientOf(draft)
  return ownSum !== null && cod_amount > 0 ? toHundredths(cod_amount - ownSum) : null
}

/** Pieces by SKU, in the order in which they were added. */
export type Cart = ReadonlyMap<string, number>

export function withQty(cart: Cart, sku: string, qty: number, stock = 0): Cart {
  const changed = new Map(cart)
  if (qty <= 0) changed.delete(sku)
  else changed.set(sku, stock > 0 ? Math.min(qty, stock) : qty)
  return changed
}

/** SKUs that are plain numbers come first, rising, as the keys of any object do. */
export const cartLines = (cart: Cart): DropOrderLine[] =>
  Object.entries(Object.fromEntries(cart)).map(([sku, qty]) => ({ sku, qty }))

/** Null while any of the goods has no price. */
export function cartSum(lines: readonly DropOrderLine[], items: ReadonlyMap<string, DropCatalogItem>): number | null {
  let sum = 0
  for (const { sku, qty } of lines) {
    const price = items.get(sku)?.price ?? null
    if (price === null) return null
    sum += toHundredths(price * qty)
  }
  return toHundredths(sum)
}
