import { isUnclear } from '@/core/api/failures'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { CARRIERS, type CarrierKey } from '@/core/vocab/carriers'
import type { OrderDetail } from '@/orders/order'
import { orderAddress, rereadOrder, resyncOrder } from '@/orders/orderData'
import { untilLongestAnswer } from '@/orders/paidRequest'
import type { SeenOrder } from '@/orders/seenOrder'
import type { RozetkaCarrier } from './carrierParts'
import type { NpCabinetAddress, NpSenderSettings } from './npSender'
import type { NpWaybillRequest } from './npWaybill/form'
import { makeOneWaybill } from './oneWaybill'
import type { RzdWaybillAnswer } from './rzdProgress'

const inQuery = encodeURIComponent

/** A waybill came or went: orders, the stock that it takes, and the lists of waybills. */
const refreshWaybills = () => refreshKeys('/api/orders', '/api/master-stock', '/api/np/ttn-today', '/api/np/drafts')

/** The workspace's way to its orders, for the guard against a second waybill. */
export const WAYBILL_SOURCE = { reread: rereadOrder, refresh: refreshWaybills, resync: resyncOrder }
export const makeWaybill = <T>(seen: SeenOrder, make: () => Promise<T>) => makeOneWaybill(WAYBILL_SOURCE, seen, make)

/** Also after a failure: the answer alone may be lost, or somebody else was faster. */
async function changeWaybill<T>(method: WriteMethod, address: string, body?: unknown, show?: () => unknown) {
  try {
    const answer = await sendJson<T>(method, address, body, { signal: untilLongestAnswer() })
    show?.()
    return answer
  } finally {
    void refreshWaybills()
  }
}

/** A waybill that was made, though the answer tells nothing of it. */
async function orNothing<T extends object>(made: Promise<T | null>): Promise<Partial<T>> {
  try {
    return (await made) ?? {}
  } catch (problem) {
    if (!isUnclear(problem)) throw problem
    return {}
  }
}

// The order's waybill ------------------------------------------------------------------------------------------------

const typeOf = <Key extends CarrierKey>(key: Key) => [CARRIERS[key].type, CARRIERS[key].label] as const
/** Whose numbers can be typed in: all but Rozetka Delivery's, which Rozetka tells by itself. */
export const MANUAL_CARRIERS = [
  typeOf('nova_poshta'),
  typeOf('ukrposhta'),
  ['justin', 'Justin'],
  typeOf('meest'),
  ['other', 'Інше'],
] as const
export type ManualCarrier = (typeof MANUAL_CARRIERS)[number][0]

/** Until the order is read again it must not look as if nothing had happened. */
const showTtn = (orderId: number, ttn: string) => () =>
  setRead<OrderDetail>(
    orderAddress(orderId),
    (known) => known && { ...known, ttn, ttn_printed: false, delivery_status: null },
  )
export const saveTtn = (orderId: number, ttn: string, delivery_type: ManualCarrier) =>
  changeWaybill('PATCH', `${orderAddress(orderId)}/ttn`, { ttn, delivery_type }, showTtn(orderId, ttn))
/** `np_note`: why Nova Poshta kept its own copy. */
export const removeTtn = (orderId: number) =>
  changeWaybill<{ np_note?: string | null } | null>(
    'DELETE',
    `${orderAddress(orderId)}/ttn`,
    undefined,
    showTtn(orderId, ''),
  )

// Nova Poshta in one click -------------------------------------------------------------------------------------------

export interface QuickWaybill {
  ttn?: string
  city?: string
  warehouse?: string
  pushed_to_marketplace?: boolean
  push_error?: string | null
  cod?: boolean
  cod_amount?: number
}
/** What differs from the settings of the ФОП. */
export interface QuickChoice {
  sender_warehouse_ref?: string
  weight?: number
}
export function makeNpWaybill(order: Pick<OrderDetail, 'id' | 'marketplace'>, choice: QuickChoice) {
  const path = order.marketplace === 'rozetka' ? 'accept-and-ttn' : 'np-auto'
  const body = Object.values(choice).some((value) => value !== undefined) ? choice : undefined
  return orNothing(changeWaybill<QuickWaybill | null>('POST', `${orderAddress(order.id)}/${path}`, body))
}

export const npSettingsAddress = (shopId: number) => `/api/np/settings?shop_id=${shopId}`
export const useNpSettings = (shopId: number | null) =>
  useRead<NpSenderSettings>(shopId === null ? null : npSettingsAddress(shopId))

// Nova Poshta with all its fields ------------------------------------------------------------------------------------

/** What the order's goods need as a parcel, by their sizes in stock. */
export interface OrderParcelRecord {
  parcel: { weight: number; length: number; width: number; height: number; volume_m3: number } | null
  ttn_description?: string
}
export const useOrderParcel = ({ id, marketplace }: Pick<OrderDetail, 'id' | 'marketplace'>) =>
  useRead<OrderParcelRecord>(`${orderAddress(id)}/parcel${marketplace ? `?marketplace=${inQuery(marketplace)}` : ''}`)
export const useSenderAddresses = (senderRef: string | null | undefined, shopId: number) =>
  useRead<{ items?: NpCabinetAddress[] }>(
    senderRef ? `/api/np/sender/${inQuery(senderRef)}/addresses?shop_id=${shopId}` : null,
  )

export interface NpParsedRecipient {
  name?: string
  phone?: string
  city_ref?: string
  city_name?: string
  city_str?: string
  warehouse_ref?: string
  warehouse_name?: string
  warehouse_num?: string
}
export const parseRecipient = (shop_id: number, text: string) =>
  sendJson<NpParsedRecipient>('POST', '/api/np/parse-recipient', { shop_id, text })
export const createNpWaybill = (orderId: number, request: NpWaybillRequest) =>
  changeWaybill<{ ttn?: string; warning?: string | null }>('POST', `${orderAddress(orderId)}/np-ttn`, request)

// Rozetka Delivery ---------------------------------------------------------------------------------------------------

/** Goes back in the request as it came: only these members are shown. */
export interface RzdSender {
  name?: string
  city?: string
  address?: string
  [more: string]: unknown
}
export interface RzdSettings {
  success?: boolean
  content?: { sender?: RzdSender }
  sender?: RzdSender
}
export interface RzdWaybillRequest {
  order_pk: number
  weight: number | null
  length: number | null
  width: number | null
  height: number | null
  sender: RzdSender
  places: 1
  has_paid: boolean
  /** What the carrier collects. */
  cost: number | null
  carrier: RozetkaCarrier
  payer: 'sender'
  is_insurance_enabled?: true
  declared_insurance_cost?: number
}
export const useRzdSettings = (shopId: number) => useRead<RzdSettings>(`/api/rz-delivery/settings?shop_id=${shopId}`)
export const askRzdWaybill = (request: RzdWaybillRequest) =>
  changeWaybill<RzdWaybillAnswer>('POST', '/api/rz-delivery/ttn/create', request)
export const readRzdNumber = (orderId: number) =>
  readOnce<{ ready?: boolean; ttn?: string | null }>(`/api/rz-delivery/ttn/poll/${orderId}`)
/** Every new waybill of this ФОП starts insured, or no longer does. */
export async function saveAlwaysInsure(shopId: number, enabled: boolean) {
  await sendJson('POST', `/api/shops/${shopId}/rzd-insure`, { enabled })
  await refreshKeys('/api/shops')
}
/** Nova Poshta's waybill, made by Rozetka. */
export const makeWaybillByRozetka = (orderId: number) =>
  changeWaybill<{ rozetka_push_warning?: string | null } | null>('POST', `${orderAddress(orderId)}/rozetka-ttn`)

// Ukrposhta and Meest ------------------------------------------------------------------------------------------------

interface UkrposhtaWaybillRequest {
  order_pk: number
  recipient_name: string
  recipient_phone: string
  recipient_address: string
  declared_price: number | null
  description: string
}
export const createUkrposhtaWaybill = (request: UkrposhtaWaybillRequest) =>
  orNothing(changeWaybill<{ barcode?: string; uuid?: string } | null>('POST', '/api/ukrposhta/ttn/create', request))

export interface MeestWaybillRequest {
  order_pk: number
  recipient_name: string
  recipient_phone: string
  /** None: the one that the order came with. */
  branch_id: string | null
  weight: number
  declared_price: number | null
  cod: boolean
  cod_amount: number | null
  receiver_pays: boolean
}
export const createMeestWaybill = (request: MeestWaybillRequest) =>
  orNothing(changeWaybill<{ barcode?: string } | null>('POST', '/api/meest/ttn/create', request))

// Today's waybills, and drafts of the Nova Poshta cabinets -----------------------------------------------------------

export interface TodayWaybill {
  ttn: string
  marketplace: string
  order_id: string
  date: string
  product_image?: string
  product_name?: string
  items_count: number
  client_name: string
  price: number
}
export interface NpDraft {
  is_draft: boolean
  ref: string
  number: string
  /** As Nova Poshta writes it. */
  date: string
  linked_client_name?: string | null
  recipient?: string
  linked_marketplace?: string | null
  linked_shop_name?: string
  linked_order_id?: string | null
  linked_city?: string
  cost?: number | null
}
/** The shell polls the same address for its count. */
export const useTodayWaybills = () => useRead<{ count: number; items?: TodayWaybill[] }>('/api/np/ttn-today?days=1')
export const useNpDrafts = () => useRead<{ items?: NpDraft[] }>('/api/np/drafts?days=7')
export async function deleteNpDraft(ref: string) {
  await sendJson('DELETE', `/api/np/drafts/${inQuery(ref)}`)
  await refreshKeys('/api/np/drafts')
}
