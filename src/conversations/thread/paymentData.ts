import { readOnce } from '@/core/api/requests'
import { writeNumber } from '@/core/numbers'
import type { ShopRecord } from '@/core/shop'
import { orderAddress } from '@/orders/orderListData'
import { owes } from '@/orders/owes'
import { orderPurpose, receiverOf } from '@/payments/paymentLink'
import { createPaymentLink } from '@/payments/paymentLinkData'
import type { ShownThread } from '../chat'
import { NO_REQUISITES } from '../replies'
import { isOrderNamed } from '../threadOrder'

const UNKNOWN_SHOP = 'Невідомо, якого ФОПа ця розмова. Відкрийте її у списку чатів і спробуйте ще раз.'

async function receivingShop({ shop_id }: ShownThread): Promise<ShopRecord> {
  const { shops } = await readOnce('/api/shops')
  if (!shop_id && shops.length > 1) throw new Error(UNKNOWN_SHOP)
  const shop = shops.find(({ id }) => id === shop_id) ?? shops.find((one) => one.iban && one.legal_name)
  if (!shop?.iban || !shop.legal_name || !shop.edrpou) throw new Error(NO_REQUISITES)
  return shop
}

async function orderOf(thread: ShownThread) {
  if (!thread.order_id) return null
  const order = await readOnce(orderAddress(thread.order_id)).catch(() => null)
  return order && isOrderNamed(order, thread) ? order : null
}

const PAID_QUESTION = 'Це замовлення вже оплачено. Усе одно вставити прохання оплатити?'

/** Makes a link by which the buyer pays the thread's order, and the words that go with it; null when nobody should pay. */
export async function makePaymentText(thread: ShownThread): Promise<string | null> {
  const [shop, order] = await Promise.all([receivingShop(thread), orderOf(thread)])
  const owed = order && owes(order)
  const question = owed?.isPaid ? PAID_QUESTION : owed?.doubt && `${owed.doubt} Усе одно вставити прохання оплатити?`
  if (question && !window.confirm(question)) return null
  // The page of an order that owes nothing takes no money: whatever is still to come gets a link of its own.
  const isForOrder = owed !== null && owed.askable > 0
  const sum = isForOrder ? owed.askable : 0
  const url = await createPaymentLink({
    ...receiverOf(shop),
    amount: sum > 0 ? sum.toFixed(2) : '',
    purpose: isForOrder ? orderPurpose(String(thread.order_id)) : 'Оплата за товар',
    shop_id: shop.id,
    order_id: isForOrder ? String(thread.order_id) : null,
    order_marketplace: isForOrder && order ? order.marketplace : null,
  })
  const sumText = sum > 0 ? `${writeNumber(sum, 2)} грн ` : ''
  return `Оплатити ${sumText}можна за посиланням — відкриється ваш банк з уже заповненими реквізитами: ${url}`
}
