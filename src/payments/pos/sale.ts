import { parseAmount, toHundredths } from '@/core/format'
import { POS_PAYMENT_LABELS } from '@/core/vocab/payments'
import { type Cart, priceOf } from './cart'

export type PosMethod = 'cash' | 'card' | 'iban'

/** What is typed for one sale beside its goods. */
export interface SaleFields {
  discount: string
  phone: string
  received: string
}
export const NO_FIELDS: SaleFields = { discount: '', phone: '', received: '' }

/** What was typed while a sale was on its way belongs to the next one, as the goods do that were scanned meanwhile. */
export const fieldsAfter = (sold: SaleFields, now: SaleFields): SaleFields => {
  const next = (name: keyof SaleFields) => (now[name] === sold[name] ? '' : now[name])
  return { discount: next('discount'), phone: next('phone'), received: next('received') }
}

/** Taken away by mistake: what has been typed since stays. */
export const fieldsBack = (now: SaleFields, taken: SaleFields): SaleFields => ({
  discount: now.discount || taken.discount,
  phone: now.phone || taken.phone,
  received: now.received || taken.received,
})

/** Below zero where the cash is too little; null where none was counted. */
export function changeOf(method: PosMethod, received: string, total: number): number | null {
  const cash = parseAmount(received) ?? 0
  return method === 'cash' && cash > 0 ? toHundredths(cash - total) : null
}

interface Sale {
  shopId: number | undefined
  cart: Cart
  discount: number
  method: PosMethod
  phone: string
}
export const saleBody = ({ shopId, cart, discount, method, phone }: Sale) => ({
  shop_id: shopId ?? 0,
  instant: true,
  pos: true,
  discount,
  payment_option: POS_PAYMENT_LABELS[method],
  delivery_option_name: 'Самовивіз (точка продажу)',
  customer: { phone: phone.trim() },
  items: cart.map((line) => ({ sku: line.sku, qty: line.qty, price: priceOf(line) })),
})

export interface PosSaleResult {
  id: number
  total: number
  change: number | null
  shopId: number | undefined
  cashless: boolean
  canFiscal: boolean
  /** The marketplaces that still show the earlier quantity. */
  untoldPlaces: readonly string[]
  /** Its receipt once it is issued, with the address where one was given. */
  fiscal?: { url?: string }
}
