import { toHundredths } from '@/core/format'
import type { StorefrontItem, StorefrontOrder } from '../storefront'

/** Every size of a product is a line of its own. */
export interface StorefrontCartLine {
  product_id: number
  variation_sku: string | null
  qty: number
}
export type Cart = readonly StorefrontCartLine[]
type LineKey = Omit<StorefrontCartLine, 'qty'>

const isLine = (key: LineKey) => (line: LineKey) =>
  line.product_id === key.product_id && line.variation_sku === key.variation_sku

export const lineQty = (cart: Cart, key: LineKey) => cart.find(isLine(key))?.qty ?? 0

export function withLineQty(cart: Cart, key: LineKey, qty: number): Cart {
  if (qty <= 0) return cart.filter((line) => !isLine(key)(line))
  if (!cart.some(isLine(key))) return [...cart, { ...key, qty }]
  return cart.map((line) => (isLine(key)(line) ? { ...line, qty } : line))
}

/** The price and the stock of a line's goods; none of either for what the storefront no longer lists. */
function offerOf(items: readonly StorefrontItem[], { product_id, variation_sku }: LineKey) {
  const product = items.find(({ id }) => id === product_id)
  const hasSizes = Boolean(product?.variations?.length)
  const goods =
    variation_sku === null && !hasSizes ? product : product?.variations?.find((one) => one.sku === variation_sku)
  return { price: goods ? (goods.price ?? product?.price ?? 0) : 0, qty: goods?.qty ?? 0 }
}

export const cartTotal = (cart: Cart, items: readonly StorefrontItem[]) =>
  toHundredths(cart.reduce((sum, line) => sum + toHundredths(line.qty * offerOf(items, line).price), 0))
export const cartCount = (cart: Cart) => cart.reduce((sum, { qty }) => sum + qty, 0)

/** A sold-out card has no stepper, so its line could never be taken out by hand. */
export const withoutSoldOut = (cart: Cart, items: readonly StorefrontItem[]): Cart =>
  cart.filter((line) => offerOf(items, line).qty > 0)

/** Whether what the buyer has chosen, and can still get, costs something else than he has seen. */
export function isPriceChanged(cart: Cart, seen: readonly StorefrontItem[], now: readonly StorefrontItem[]) {
  const left = withoutSoldOut(cart, now)
  return cartTotal(left, seen) !== cartTotal(left, now)
}

export const cartItems = (cart: Cart): StorefrontOrder['items'] =>
  cart.map(({ product_id, qty, variation_sku }) => ({ product_id, qty, variation_sku: variation_sku ?? undefined }))
