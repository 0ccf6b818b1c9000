type Rounding = 'none' | '1' | '10' | '9'

/** How a supplier's offer becomes the seller's price and stock. A number is null while its field is empty. */
export interface PricingRules {
  price_mode: 'markup' | 'rrp'
  markup_pct: number | null
  markup_fixed: number | null
  round_to: Rounding
  min_price: number | null
  /** Counted for an offer that is only marked as available. */
  available_qty: number | null
  qty_reserve: number | null
  sync_qty: boolean
  sync_price: boolean
}

export const DEFAULT_PRICING_RULES: PricingRules = {
  price_mode: 'markup',
  markup_pct: 30,
  markup_fixed: 0,
  round_to: '1',
  min_price: null,
  available_qty: 10,
  qty_reserve: 0,
  sync_qty: true,
  sync_price: true,
}

/** Drops what binary fractions add: 1000 × 1.14 must not be rounded up to 1141. */
const exact = (value: number) => Math.round(value * 1e6) / 1e6

function roundUp(price: number, to: Rounding): number {
  if (to === '10') return Math.ceil(price / 10) * 10
  if (to === '9') return Math.ceil((price + 1) / 10) * 10 - 1
  return to === '1' ? Math.ceil(price) : price
}

/** A price in hryvnias, rounded up and raised to the minimum. */
export function finishPrice(price: number, { round_to, min_price }: PricingRules): number {
  return Math.max(roundUp(exact(price), round_to), min_price ?? 0)
}

export function markedUpPrice(supplierPrice: number, rules: PricingRules): number {
  return finishPrice(supplierPrice * (1 + (rules.markup_pct ?? 0) / 100) + (rules.markup_fixed ?? 0), rules)
}

/** What the seller may promise of a supplier's stock. */
export function sellableQty(offer: { available: boolean; qty: number | null }, rules: PricingRules): number {
  if (!offer.available) return 0
  return Math.max(0, (offer.qty ?? rules.available_qty ?? 0) - (rules.qty_reserve ?? 0))
}
