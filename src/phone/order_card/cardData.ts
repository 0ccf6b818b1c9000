import { useRead } from '@/core/api/reads'
import type { ShopRecord } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import { npLabelJob, readRozetkaLabel, readUkrposhtaLabel } from '@/orders/carrierLabelData'
import { type OrderRecord, parcelRecipient } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { checkMoney } from '@/orders/seenOrder'
import { bankLinkOf, orderPurpose } from '@/payments/paymentLink'
import { createPaymentLink, currentReceiver } from '@/payments/paymentLinkData'
import { createUkrposhtaWaybill } from '@/waybills/waybillData'
import { type AutoWaybillResult, type CardOrder, shippingOf } from './cardRules'

export const useOrderShop = (shopId: number) => useRead('/api/shops').data?.shops.find(({ id }) => id === shopId)

export async function createUkrposhta(id: number): Promise<AutoWaybillResult> {
  const order = await rereadOrder(id)
  const { name, phone } = parcelRecipient(order)
  const { delivery_address, amount_total, shop_id } = order
  if (!name || !phone || !delivery_address)
    throw new Error('Бракує даних отримувача (імʼя, телефон або адреса) — перевірте замовлення')
  const body = {
    order_pk: id,
    recipient_name: name,
    recipient_phone: phone,
    recipient_address: delivery_address,
    declared_price: amount_total,
    description: `Замовлення #${id}`,
  }
  const { barcode, uuid } = await createUkrposhtaWaybill(body, shop_id)
  return { ttn: barcode || uuid, uuid, ukrposhta: true }
}

export function readLabel(order: CardOrder, made: AutoWaybillResult | null): Promise<Blob> {
  const { ttn, raw, ttn_delivery_type: kind } = order
  const uuid = made?.uuid || raw?.ukrposhta_state?.uuid
  if (uuid && (kind === CARRIERS.ukrposhta.type || shippingOf(order).isUkrposhta)) return readUkrposhtaLabel(uuid)
  if (made?.rozetka_delivery || kind === 'rozetka_delivery' || raw?.rz_delivery_state?.ttn === ttn)
    return readRozetkaLabel(ttn, order.shop_id)
  return npLabelJob([ttn]).load()
}

/** The address of the page on which the buyer pays. */
export async function makePaymentLink(order: OrderRecord, shop: ShopRecord): Promise<string> {
  await checkMoney(order, rereadOrder)
  const transfer = {
    ...(await currentReceiver(shop)),
    amount: Number(order.amount_total).toFixed(2),
    purpose: orderPurpose(order.id),
  }
  return createPaymentLink({ ...transfer, bank_link: bankLinkOf(transfer), shop_id: shop.id })
}
