import { isAwaitingReceipt, isReceiptedByProm, isReceiptOutdated, isReceiptToReturn } from '@/orders/order'
import type { Store } from '../core/facts'
import { remembering } from '../core/remembered'
import { type ShopFacts, shippingShop } from '../shops/shopFacts'
import { type OrderFacts, takenAt } from './orderFacts'
import { orderIndex } from './orderIndex'

/** Whether Prom issues this order's receipt, by the choice that held when it was paid. */
export function isReceiptByProm(store: Store, order: OrderFacts): boolean {
  const shop = store.shop.get(order.shop_id)
  const paid = paidAt(order)
  const turnedSince = shop?.details.prom_receipts_turned?.filter((at) => paid && at > paid) ?? []
  const prom_pay_receipt_by_prom = Boolean(shop?.prom_pay_receipt_by_prom) !== (turnedSince.length % 2 === 1)
  return isReceiptedByProm(order, { prom_pay_receipt_by_prom })
}

/** When all of its sum had come, as far as that is told. */
const paidAt = ({ payment_status, money }: OrderFacts) => (payment_status === 'paid' ? money.at(-1)?.at : undefined)

const isBefore = (at: string, order: OrderFacts, { details }: ShopFacts) =>
  at < (order.loaded_at ?? '') || at < (details.register_since ?? '')
/**
 * It was paid before its ФОП had a register here, or before a first sync brought the order: who issued receipts then, did so
 * elsewhere. What is sent from here since has had none.
 */
export function isPaidBefore(shop: ShopFacts, order: OrderFacts): boolean {
  const paid = paidAt(order)
  const sent = order.ttn_created_at
  const isSentSince = sent !== null && !isBefore(sent, order, shop)
  return paid !== undefined && isBefore(paid, order, shop) && !isSentSince
}

const owingReceipt = remembering((store, order: OrderFacts) => {
  const { parcel, customer_return } = order
  const seen = { ...order, delivery_status: parcel, customer_return_state: customer_return?.state ?? null }
  const shop = shippingShop(store, order)
  // Only a ФОП with a cash register can owe one.
  if (!shop?.fiscal_provider) return []
  const isWrong = isReceiptToReturn(seen) || isReceiptOutdated(seen)
  const isSoldBefore = isPaidBefore(shop, order) || isBefore(takenAt(order), order, shop)
  const isOwed = isAwaitingReceipt(seen) && !isReceiptByProm(store, order) && !isSoldBefore
  return isWrong || isOwed ? [order] : []
})
/** Those for which somebody has a receipt to issue, of all time, the newest first. */
export const ordersOwingReceipt = (store: Store): readonly OrderFacts[] =>
  owingReceipt(store, orderIndex(store).oldestFirst).toReversed()
