import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { useReadAnew } from '@/core/api/useReadAnew'
import { useLastKnown } from '@/core/useLastKnown'
import { fulfillingShopId, type OrderDetail, parcelRecipient } from '@/orders/order'
import { refreshWithOrders } from '@/orders/orderListData'
import { lastDigits, receiversPhones } from '@/orders/parcelDoubts'
import type { MeantOrder } from '@/orders/readDoubts'
import { chooseInShop } from '@/shops/shopsData'
import { extraSenderPoints, type NpSenderSettings, npSenderPoints } from './npSender'
import type { NpWaybillRequest } from './npWaybill/form'
import type {
  MeestWaybillRequest,
  NpParsedRecipient,
  QuickChoice,
  QuickWaybill,
  RzdWaybillRequest,
  UkrposhtaWaybillRequest,
} from './waybillsContract'
import './waybillsContract'

// What carriers are asked for and tell. Each `request…Waybill` sends one request, and a second one would make a second
// parcel: only `makeOneWaybill` hands out the order that they take.

/** A waybill came or went: orders, the stock that it takes, and the lists of waybills. */
export const refreshWaybills = () => refreshWithOrders('/api/np/ttn-today', '/api/np/drafts')

/** Also after a failure: the answer alone may be lost, or somebody else was faster. */
const refreshedAfter = <T>(request: Promise<T>) => request.finally(() => void refreshWaybills())

// Nova Poshta in one click -------------------------------------------------------------------------------------------

/** Says for whom the parcel is: a present's seller may have had its buyer in mind. */
export type MadeWaybill = QuickWaybill & { recipient?: string }

export async function requestQuickNpWaybill(order: MeantOrder, choice: QuickChoice): Promise<MadeWaybill> {
  const { id, marketplace } = order
  const address = marketplace === 'rozetka' ? '/api/orders/:id/accept-and-ttn' : '/api/orders/:id/np-auto'
  const body = Object.values(choice).some((value) => value !== undefined) ? choice : undefined
  const made = await refreshedAfter(sendJson('POST', at(address, { id }), body))
  return { ...made, recipient: parcelRecipient(order).name }
}

export const npSettingsAddress = (shop_id: number) => at('/api/np/settings', { shop_id })
export const useNpSettings = (shopId: number | null) =>
  useRead(shopId === null ? null : npSettingsAddress(shopId), { mayBeNull: true })

// Nova Poshta with all its fields ------------------------------------------------------------------------------------

export const useOrderParcel = ({ id, marketplace }: Pick<OrderDetail, 'id' | 'marketplace'>) =>
  useReadAnew(at('/api/orders/:id/parcel', { id, marketplace }))
/** Where the parcels of a ФОП can leave from. The cabinet tells the rest late, so a choice keeps its place in the form. */
export function useSenderChoice(settings: NpSenderSettings | null | undefined, shop_id: number) {
  const ref = settings?.sender_ref
  const { data } = useRead(ref ? at('/api/np/sender/:ref/addresses', { ref, shop_id }) : null)
  const points = npSenderPoints(settings)
  const extras = extraSenderPoints(data?.items, points)
  const isChoice = points.length + extras.length > 1
  const wasChoice = useLastKnown(`np_senders:${shop_id}`, data && isChoice)
  return { points, extras, hasChoice: isChoice || wasChoice === 'true' }
}

export const parseRecipient = (shop_id: number, text: string) =>
  sendJson('POST', '/api/np/parse-recipient', { shop_id, text })
/** The buyer is known better than his address tells, but a present's receiver stands there alone. */
export async function findInAddress(
  order: OrderDetail,
  typed: { name: string; phone: string },
): Promise<NpParsedRecipient> {
  const { name, phone, ...place } = await parseRecipient(fulfillingShopId(order), order.delivery_address)
  const isBuyer = typed.name === parcelRecipient(order).name && lastDigits(typed.phone) === lastDigits(order.phone)
  return name && isBuyer && receiversPhones(order).includes(lastDigits(phone)) ? { name, phone, ...place } : place
}
/** What the form still lacks after such a text: a town alone sends no parcel, and a new phone is seldom the old name's. */
export const uncheckedParts = ({ name, phone, city_ref, warehouse_ref, warehouse_num }: NpParsedRecipient): string =>
  [phone && !name && 'ПІБ', !city_ref && 'місто', (city_ref || warehouse_num) && !warehouse_ref && 'відділення']
    .filter(Boolean)
    .join(', ')
export const requestNpWaybill = ({ id }: MeantOrder, request: NpWaybillRequest) =>
  refreshedAfter(sendJson('POST', at('/api/orders/:id/np-ttn', { id }), request))

// Rozetka Delivery ---------------------------------------------------------------------------------------------------

export const useRzdSettings = (shop_id: number | null) =>
  useRead(shop_id === null ? null : at('/api/rz-delivery/settings', { shop_id }))
export const requestRzdWaybill = ({ id }: MeantOrder, request: RzdWaybillRequest) =>
  refreshedAfter(sendJson('POST', '/api/rz-delivery/ttn/create', { ...request, order_pk: id }))
export const readRzdNumber = (id: number) => readOnce(at('/api/rz-delivery/ttn/poll/:id', { id }))
/** Every new waybill of this ФОП starts insured, or no longer does. */
export const saveAlwaysInsure = (id: number, enabled: boolean) =>
  chooseInShop(
    id,
    { rzd_always_insure: enabled },
    sendJson('POST', at('/api/shops/:id/rzd-insure', { id }), { enabled }),
  )
/** Nova Poshta's waybill, made by Rozetka. */
export const requestNpWaybillByRozetka = ({ id }: MeantOrder) =>
  refreshedAfter(sendJson('POST', at('/api/orders/:id/rozetka-ttn', { id })))

// Ukrposhta and Meest ------------------------------------------------------------------------------------------------

/** `shopId`: in place of the one that is chosen in the workspace. */
export const requestUkrposhtaWaybill = ({ id }: MeantOrder, request: UkrposhtaWaybillRequest, shopId?: number) =>
  refreshedAfter(
    sendJson('POST', '/api/ukrposhta/ttn/create', { ...request, order_pk: id }, { headers: ofShop(shopId) }),
  )

export const requestMeestWaybill = ({ id }: MeantOrder, request: MeestWaybillRequest) =>
  refreshedAfter(sendJson('POST', '/api/meest/ttn/create', { ...request, order_pk: id }))

// Today's waybills, and drafts of the Nova Poshta cabinets -----------------------------------------------------------

/** The shell polls the same address for its count. */
export const useTodayWaybills = () => useRead(at('/api/np/ttn-today', { days: 1 }))
export const useNpDrafts = () => useRead(at('/api/np/drafts', { days: 7 }))
/**
 * Also after a failure: somebody else may have deleted it, and its number would fail the whole print. It may have been an
 * order's own.
 */
export const deleteNpDraft = (ref: string) =>
  sendJson('DELETE', at('/api/np/drafts/:ref', { ref })).finally(refreshWaybills)
