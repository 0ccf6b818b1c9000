import { decimalComma, formatUah, parseAmount, toHundredths } from '@/core/format'
import { ChangedMeanwhile, differences, type Fact } from '@/core/seen'
import { askGoods } from '@/stock/soldGoods'
import type { SellableItem } from '@/stock/stock'

export interface PosCartLine {
  sku: string
  name: string
  image?: string | null
  /** As typed; empty for goods that came without one. */
  price: string
  /** What the stock asked for it, written alike: another price is the seller's own. */
  listed?: string
  qty: number
  /** What the stock had when the line was begun; null for goods that need not lie there. */
  stock?: number | null
  noPrice: boolean
}
export type Cart = readonly PosCartLine[]

export function withItem(cart: Cart, { sku, name, image, price, qty, on_order }: SellableItem): Cart {
  const known = cart.find((line) => line.sku === sku)
  if (known) return withChange(cart, sku, { qty: known.qty + 1 })
  const listed = price ? decimalComma(price) : ''
  return [...cart, { sku, name, image, price: listed, listed, qty: 1, stock: on_order ? null : qty, noPrice: !price }]
}
const isAsListed = ({ price, listed }: PosCartLine) => price === listed
export const withChange = (cart: Cart, sku: string, change: Partial<PosCartLine>): Cart =>
  cart.map((line) => (line.sku === sku ? { ...line, ...change } : line))
/** The goods as they are sold now; what somebody has typed a price for keeps it. */
export const withGoods = (cart: Cart, items: readonly SellableItem[]): Cart =>
  cart.map((line) => {
    const item = items.find(({ sku }) => sku === line.sku)
    if (!item) return line
    const listed = decimalComma(item.price || '')
    return { ...line, name: item.name, image: item.image, ...(listed && isAsListed(line) && { price: listed, listed }) }
  })
export const withoutLine = (cart: Cart, sku: string): Cart => cart.filter((line) => line.sku !== sku)

/** Emptied by mistake: what has been scanned since stays. */
export const withEmptied = (cart: Cart, emptied: Cart): Cart => [
  ...emptied.map((line) => ({ ...line, qty: line.qty + (cart.find(({ sku }) => sku === line.sku)?.qty ?? 0) })),
  ...cart.filter(({ sku }) => !emptied.some((line) => line.sku === sku)),
]

/** What was scanned while a sale was on its way belongs to the next one. */
export const withoutSold = (cart: Cart, sold: readonly Pick<PosCartLine, 'sku' | 'qty'>[]): Cart =>
  cart
    .map((line) => ({ ...line, qty: line.qty - (sold.find(({ sku }) => sku === line.sku)?.qty ?? 0) }))
    .filter(({ qty }) => qty > 0)

export const typedPrice = (text: string) => text.replace(/[^\d.,]/g, '')

export const priceOf = ({ price }: PosCartLine): number => parseAmount(price) ?? 0
export const hasPrice = (line: PosCartLine) => priceOf(line) > 0
export const isShort = ({ stock, qty }: PosCartLine) => typeof stock === 'number' && qty > stock

/**
 * Fails where the stock asks another price by now than the receipt shows; `show` gets the goods as they are now. What
 * can't be read in time is sold as it stands: a buyer waits.
 */
export async function checkPrices(
  cart: Cart,
  find: (text: string) => Promise<readonly SellableItem[]>,
  show: (items: readonly SellableItem[]) => void,
) {
  const items = await askGoods(
    cart.filter(isAsListed).map(({ sku }) => sku),
    find,
  )
  const priceAt = (index: number) => (lines: Cart) =>
    formatUah(priceOf(lines[index] as PosCartLine), { digits: 'exact' })
  const now = withGoods(cart, items)
  const found = differences(
    cart.map(({ name }, index): Fact<Cart> => [name, priceAt(index)]),
    cart,
    now,
  )
  if (found.length === 0) return
  show(items)
  throw new ChangedMeanwhile(found, now)
}

interface Totals {
  subtotal: number
  /** Not rounded. */
  discount: number
  total: number
}
/** `typedDiscount` is a sum, or a share that ends in "%". */
export function totalsOf(cart: Cart, typedDiscount: string): Totals {
  const subtotal = toHundredths(cart.reduce((sum, line) => sum + toHundredths(priceOf(line) * line.qty), 0))
  const number = parseAmount(typedDiscount.replace('%', '')) ?? 0
  const asked = typedDiscount.trim().endsWith('%') ? (subtotal * number) / 100 : number
  const discount = Math.min(Math.max(asked, 0), subtotal)
  return { subtotal, discount, total: toHundredths(subtotal - discount) }
}

export function shortageText(cart: Cart): string | null {
  const names = cart.filter(isShort).map(({ name }) => name)
  return names.length > 0 ? `На складі менше, ніж у чеку: ${names.join(', ').slice(0, 120)} — залишок стане 0.` : null
}
