import { ApiError } from '@/core/api/failures'
import { useRead } from '@/core/api/reads'
import type { ShopRecord } from '@/core/shop'
import type { CarrierKey } from '@/core/vocab/carriers'
import { npLabelJob, readMeestLabel, readRozetkaLabel, readUkrposhtaLabel } from '@/orders/carrierLabelData'
import { type OrderRecord, withRow } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { owes } from '@/orders/owes'
import type { MeantOrder } from '@/orders/readDoubts'
import { checkMoney } from '@/orders/seenOrder'
import { bankLinkOf, orderPurpose } from '@/payments/paymentLink'
import { createPaymentLink, currentReceiver } from '@/payments/paymentLinkData'
import { carrierChoice } from '@/waybills/carrierChoice'
import { orderTotal, parcelAddress } from '@/waybills/recipient'
import { requestUkrposhtaWaybill } from '@/waybills/waybillData'
import { httpErrorText } from '../httpErrorText'
import { type AutoWaybillResult, type CardOrder, labelCarrierOf, shippingOf, ukrposhtaUuid } from './cardRules'

export const useOrderShop = (shopId: number) => useRead('/api/shops').data?.shops.find(({ id }) => id === shopId)

/** A list's row tells neither what the buyer chose at Rozetka nor who has the label: a quick press waits for the rest. */
async function wholeOrder(order: CardOrder): Promise<CardOrder> {
  if (order.items) return order
  return { ...order, ...withRow(await rereadOrder(order.id), order), ttn: order.ttn }
}

/** Whether Rozetka's own delivery takes the parcel of a Rozetka order. */
export async function goesByRozetka(order: CardOrder): Promise<boolean> {
  const { isRozetka, isUkrposhta } = shippingOf(order)
  return isRozetka && !isUkrposhta && carrierChoice(await wholeOrder(order)) === 'rozetka_delivery'
}

export async function createUkrposhta(order: MeantOrder): Promise<AutoWaybillResult> {
  const { name, phone, address } = parcelAddress(order)
  if (!name || !phone || !address)
    throw new Error('Бракує даних отримувача (імʼя, телефон або адреса) — перевірте замовлення')
  const body = {
    order_pk: order.id,
    recipient_name: name,
    recipient_phone: phone,
    recipient_address: address,
    declared_price: orderTotal(order),
    description: `Замовлення #${order.id}`,
  }
  const { barcode, uuid } = await requestUkrposhtaWaybill(order, body, order.shop_id)
  return { ttn: barcode || uuid, uuid, ukrposhta: true, recipient: name }
}

export async function readLabel(shown: CardOrder, made: AutoWaybillResult | null): Promise<Blob> {
  const { id, ttn, shop_id } = shown
  const order = await wholeOrder(shown).catch(() => shown)
  const LABELS: Record<CarrierKey, () => Promise<Blob>> = {
    ukrposhta: () => readUkrposhtaLabel(ukrposhtaUuid(order, made), ttn),
    meest: () => readMeestLabel(id, ttn),
    rozetka_delivery: () => readRozetkaLabel(ttn, shop_id),
    nova_poshta: () => npLabelJob([ttn]).load(),
  }
  try {
    return await LABELS[labelCarrierOf(order, made) ?? 'nova_poshta']()
  } catch (problem) {
    // What a carrier says of its labels is written for its own developers.
    throw problem instanceof ApiError ? new Error(httpErrorText(problem.status)) : problem
  }
}

/** The address of the page on which the buyer pays, and how much. */
export async function makePaymentLink(order: OrderRecord, shop: ShopRecord) {
  const { askable: sum, refusal } = owes(await checkMoney(order, rereadOrder))
  // Its parcel has left meanwhile, and takes the money.
  if (refusal) throw new Error(refusal)
  const transfer = { ...(await currentReceiver(shop)), amount: sum.toFixed(2), purpose: orderPurpose(order.order_id) }
  // It belongs to the order, and takes no money once that is paid or cancelled.
  const url = await createPaymentLink({
    ...transfer,
    bank_link: bankLinkOf(transfer),
    shop_id: shop.id,
    order_id: order.id,
    order_marketplace: order.marketplace,
  })
  return { url, sum }
}
