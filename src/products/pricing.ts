import { parseAmount } from '@/core/format'
import type { MarketplaceCardRecord } from '@/stock/stock'

export interface PricingContext {
  /** Of the batches that are left. */
  cost_price: number | null
  commission_pct: number | null
  /** What the card has cost before its latest price. */
  price_before?: number
}

export type DiscountUnit = 'amount' | 'percent'

export interface PriceRequest {
  base_price?: number
  discount_value?: number
  discount_type?: DiscountUnit
  discount_date_end?: string
  price?: number
  price_old?: number
  clear_discount?: true
}

/** The price dialog's fields as they are typed. */
export interface PriceForm {
  isProm: boolean
  /** Prom's price before the discount, Rozetka's selling price. */
  price: string
  discount: string
  unit: DiscountUnit
  until: string
  /** Rozetka's crossed-out price, which only its feed can change. */
  oldPrice: number | null
}

export interface BuyerPreview {
  price: number
  crossedOut: number | null
}

const NO_SELLING_PRICE = 'Введіть ціну продажу'
const typed = (text: string) => parseAmount(text) ?? 0

export function buyerPreview(form: PriceForm): BuyerPreview | null {
  const [price, discount] = [typed(form.price), typed(form.discount)]
  if (price <= 0) return null
  if (!form.isProm) return { price, crossedOut: (form.oldPrice ?? 0) > price ? form.oldPrice : null }
  if (discount <= 0) return { price, crossedOut: null }
  const left = form.unit === 'percent' ? price * (1 - discount / 100) : price - discount
  return left > 0 ? { price: left, crossedOut: price } : null
}

export const unitCommission = (price: number, commissionPct: number) => (price * commissionPct) / 100

/** What one piece leaves. */
export function unitProfit(price: number, commissionPct: number, cost: number) {
  const profit = price - unitCommission(price, commissionPct) - cost
  return { profit, profitPct: (profit / price) * 100 }
}

export const ROZETKA_OLD_PRICE =
  'Стара перекреслена ціна на Розетці керується лише з вашого XML-прайс-фіду — Rozetka API не дозволяє її змінювати тут.'

/** The request, or what is wrong with the form. */
export function saveRequest(
  form: PriceForm,
  withoutEnd = 'Prom вимагає дату закінчення знижки',
): PriceRequest | string {
  const [price, discount] = [typed(form.price), typed(form.discount)]
  if (!form.isProm) {
    if (price <= 0) return NO_SELLING_PRICE
    return form.oldPrice && form.oldPrice > price ? { price, price_old: form.oldPrice } : { price }
  }
  if (price <= 0) return 'Введіть базову ціну'
  if (discount <= 0) return { base_price: price }
  if (!form.until) return withoutEnd
  return { base_price: price, discount_value: discount, discount_type: form.unit, discount_date_end: form.until }
}

export function removalRequest(form: PriceForm): PriceRequest | string {
  const price = typed(form.price)
  if (form.isProm) return price > 0 ? { clear_discount: true, base_price: price } : { clear_discount: true }
  return price > 0 ? { clear_discount: true, price } : NO_SELLING_PRICE
}

type Priced = Pick<MarketplaceCardRecord, 'price' | 'original_price'> & Partial<Pick<MarketplaceCardRecord, 'discount'>>
/** Whether a card has the price that was asked for. Of a discount's last day it tells nothing. */
export function hasPrice({ price, original_price, discount }: Priced, request: PriceRequest): boolean {
  const { base_price, discount_value: value, discount_type: type, price_old, clear_discount } = request
  if (value) return original_price === base_price && discount?.value === value && discount.type === type
  const crossedOut = (original_price ?? 0) > (price ?? 0) ? original_price : null
  const wantedOld = price_old ?? (clear_discount ? null : crossedOut)
  return price === (base_price ?? request.price ?? price) && !discount && crossedOut === wantedOld
}
