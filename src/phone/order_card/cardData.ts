import { setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { safeHref } from '@/core/safeLink'
import type { ShopRecord } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import { type OrderDetail, type OrderRecord, parcelRecipient, type ViberTemplateRecord } from '@/orders/order'
import { checkMoney } from '@/orders/seenOrder'
import { bankLinkOf, orderPurpose } from '@/payments/paymentLink'
import { currentReceiver } from '@/payments/paymentLinkData'
import { rzdWaybills } from '@/waybills/rzdProgress'
import { apiGet, apiGetBlob } from '../api'
import { refreshOrders } from '../orders_tab/ordersData'
import { inQuery, orderAddress, PHONE_ORDERS, rereadOrder, sendWaybill } from '../screen_kit/workData'
import { type AutoWaybillResult, type CardOrder, shippingOf } from './cardRules'

const ofOrder = (id: number, path: string, body: object = {}) => sendJson('POST', `${orderAddress(id)}/${path}`, body)

export const useOrderShop = (shopId: number) => useRead('/api/shops').data?.shops.find(({ id }) => id === shopId)

export const useViberTemplates = ({ id, marketplace, phone }: OrderRecord) =>
  useRead<{ items?: ViberTemplateRecord[] }>(
    phone ? `${orderAddress(id)}/viber-text?marketplace=${inQuery(marketplace)}` : null,
  ).data?.items ?? []

export const reportViberCopied = ({ id, marketplace }: OrderRecord, template_id: number) =>
  ofOrder(id, 'viber-copied', { template_id, marketplace }).catch(() => {})

export const { createRzdWaybill, useRzdProgress } = rzdWaybills({
  ...PHONE_ORDERS,
  readNumber: (id) => apiGet(`/api/rz-delivery/ttn/poll/${id}`),
  resync: (id) => ofOrder(id, 'resync').then(refreshOrders),
})

export const acceptAndSend = (id: number) => sendWaybill<AutoWaybillResult>(`${orderAddress(id)}/accept-and-ttn`, {})
export const sendByNovaPoshta = (id: number, sender_warehouse_ref?: string) =>
  sendWaybill<AutoWaybillResult>(`${orderAddress(id)}/np-auto`, { sender_warehouse_ref })

export async function createUkrposhtaWaybill(id: number): Promise<AutoWaybillResult> {
  const order = await rereadOrder(id)
  const { name, phone } = parcelRecipient(order)
  const address = typeof order.delivery_address === 'string' ? order.delivery_address : ''
  if (!name || !phone || !address)
    throw new Error('Бракує даних отримувача (імʼя, телефон або адреса) — перевірте замовлення')
  const body = {
    order_pk: id,
    recipient_name: name,
    recipient_phone: phone,
    recipient_address: address,
    declared_price: order.amount_total ?? null,
    description: `Замовлення #${id}`,
  }
  const { barcode, uuid } = await sendWaybill<{ barcode: string; uuid: string }>(
    '/api/ukrposhta/ttn/create',
    body,
    order.shop_id,
  )
  return { ttn: barcode || uuid, uuid, ukrposhta: true }
}

export function readLabel(order: CardOrder, made: AutoWaybillResult | null): Promise<Blob> {
  const { ttn, raw, ttn_delivery_type: kind } = order
  const uuid = made?.uuid || raw?.ukrposhta_state?.uuid
  if (uuid && (kind === CARRIERS.ukrposhta.type || shippingOf(order).isUkrposhta))
    return apiGetBlob(`/api/ukrposhta/ttn/${inQuery(uuid)}/label`)
  if (made?.rozetka_delivery || kind === 'rozetka_delivery' || raw?.rz_delivery_state?.ttn === ttn)
    return apiGetBlob(`/api/rz-delivery/ttn/${inQuery(ttn)}/label?shop_id=${order.shop_id ?? ''}`)
  return apiGetBlob(`/api/np/print-pdf?ttns=${inQuery(ttn)}`)
}

export async function postRequisites(order: OrderRecord) {
  await checkMoney(order, rereadOrder)
  return sendJson<{ via?: string; phone?: string }>('POST', `${orderAddress(order.id)}/send-requisites`, {})
}
export const readRequisites = (id: number) =>
  apiGet<{ text?: string; phone?: string }>(`${orderAddress(id)}/requisites-text`, { isFresh: true })

/** The address of the page on which the buyer pays. */
export async function makePaymentLink(order: OrderRecord, shop: ShopRecord): Promise<string> {
  await checkMoney(order, rereadOrder)
  const transfer = {
    ...(await currentReceiver(shop)),
    amount: Number(order.amount_total).toFixed(2),
    purpose: orderPurpose(order.id),
  }
  const body = { ...transfer, bank_link: bankLinkOf(transfer), shop_id: shop.id }
  const address = safeHref((await sendJson<{ url?: string }>('POST', '/api/payment-links', body)).url)
  if (!address) throw new Error('Не вдалося створити посилання')
  return address
}

/** Gives the order as it is then, where it can be read. */
export async function savePaidMark({ id, marketplace }: OrderRecord, isPaid: boolean) {
  await ofOrder(id, 'mark-paid', isPaid ? { marketplace, source: 'manual' } : { marketplace, unset: true })
  void refreshOrders()
  return rereadOrder(id).catch(() => null)
}

export async function savePacked({ id, marketplace, shop_id }: OrderRecord, packed: boolean) {
  await ofOrder(
    id,
    `${packed ? 'pack' : 'unpack'}?marketplace=${inQuery(marketplace)}${shop_id ? `&shop_id=${shop_id}` : ''}`,
  )
  await setRead<OrderDetail>(orderAddress(id), (known) => known && { ...known, packed })
  void refreshOrders()
}

export async function postReturnToStock({ id, marketplace }: OrderRecord) {
  await ofOrder(id, `return-to-stock?marketplace=${inQuery(marketplace)}`)
  await refreshOrders()
}
