import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { ofShop, readOnce, sendJson } from '@/core/api/requests'
import { useReadAnew } from '@/core/api/useReadAnew'
import { writeBeside } from '@/core/api/writeRecord'
import { useLastKnown } from '@/core/useLastKnown'
import { type CarrierKey, typeLabel } from '@/core/vocab/carriers'
import type { OrderDetail } from '@/orders/order'
import { refreshWithOrders, rereadOrder, resyncOrder } from '@/orders/orderData'
import { orderRecord } from '@/orders/orderWrites'
import { carrierQueue } from '@/orders/paidRequest'
import type { SeenOrder } from '@/orders/seenOrder'
import { ttnGuard } from '@/orders/ttnGuard'
import { chooseInShop } from '@/shops/shopsData'
import { extraSenderPoints, type NpSenderSettings, npSenderPoints } from './npSender'
import type { NpWaybillRequest } from './npWaybill/form'
import { makeOneWaybill } from './oneWaybill'
import type {
  MeestWaybillRequest,
  NpParsedRecipient,
  QuickChoice,
  RzdWaybillRequest,
  UkrposhtaWaybillRequest,
} from './waybillsContract'
import './waybillsContract'

/** A waybill came or went: orders, the stock that it takes, and the lists of waybills. */
const refreshWaybills = () => refreshWithOrders('/api/np/ttn-today', '/api/np/drafts')

/** The workspace's way to its orders, for the guard against a second waybill. */
export const WAYBILL_SOURCE = { reread: rereadOrder, refresh: refreshWaybills, resync: resyncOrder }
export const makeWaybill = <T>(seen: SeenOrder, make: () => Promise<T>) => makeOneWaybill(WAYBILL_SOURCE, seen, make)

/** Also after a failure: the answer alone may be lost, or somebody else was faster. */
async function changeWaybill<T>(write: Promise<T>, show?: () => unknown) {
  try {
    const answer = await write
    show?.()
    return answer
  } finally {
    void refreshWaybills()
  }
}

// The order's waybill ------------------------------------------------------------------------------------------------

/** Whose numbers can be typed in. Rozetka tells those of its own delivery by itself. */
const BY_HAND = {
  nova_poshta: 'nova_poshta',
  ukrposhta: 'ukr_poshta',
  justin: 'justin',
  meest: 'meest',
  rozetka_delivery: null,
  other: 'other',
} as const satisfies Record<CarrierKey | 'justin' | 'other', string | null>
export type ManualCarrier = NonNullable<(typeof BY_HAND)[keyof typeof BY_HAND]>
export const MANUAL_CARRIERS = Object.values(BY_HAND).flatMap((type) =>
  type ? [[type, typeLabel(type) ?? 'Інше'] as const] : [],
)

type WithTtn = Pick<OrderDetail, 'id' | 'ttn'>
const writeTtn = <T>(seen: WithTtn, ttn: string, send: () => Promise<T>, isDone: (now: OrderDetail) => boolean) =>
  writeBeside(
    carrierQueue(seen.id),
    { ...orderRecord(seen.id), refresh: refreshWaybills },
    {
      async send(_, now) {
        if (isDone(now)) return
        await ttnGuard(seen)(ttn, now)
        return send()
      },
      isDone,
    },
  )
export const saveTtn = (seen: WithTtn, ttn: string, delivery_type: ManualCarrier) =>
  writeTtn(
    seen,
    ttn,
    () => sendJson('PATCH', at('/api/orders/:id/ttn', { id: seen.id }), { ttn, delivery_type }),
    // Only Prom's sellers choose the carrier.
    (now) => now.ttn === ttn && (now.marketplace !== 'prom' || now.ttn_delivery_type === delivery_type),
  )
export const removeTtn = (seen: WithTtn) =>
  writeTtn(
    seen,
    '',
    () => sendJson('DELETE', at('/api/orders/:id/ttn', { id: seen.id })),
    (now) => !now.ttn,
  )

// Nova Poshta in one click -------------------------------------------------------------------------------------------

export function makeNpWaybill({ id, marketplace }: Pick<OrderDetail, 'id' | 'marketplace'>, choice: QuickChoice) {
  const address = marketplace === 'rozetka' ? '/api/orders/:id/accept-and-ttn' : '/api/orders/:id/np-auto'
  const body = Object.values(choice).some((value) => value !== undefined) ? choice : undefined
  return changeWaybill(sendJson('POST', at(address, { id }), body))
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
/** What the form still lacks after such a text: a town alone sends no parcel. */
export const uncheckedParts = ({ city_ref, warehouse_ref, warehouse_num }: NpParsedRecipient): string =>
  [!city_ref && 'місто', (city_ref || warehouse_num) && !warehouse_ref && 'відділення'].filter(Boolean).join(', ')
export const createNpWaybill = (orderId: number, request: NpWaybillRequest) =>
  changeWaybill(sendJson('POST', at('/api/orders/:id/np-ttn', { id: orderId }), request))

// Rozetka Delivery ---------------------------------------------------------------------------------------------------

export const useRzdSettings = (shop_id: number) => useRead(at('/api/rz-delivery/settings', { shop_id }))
export const askRzdWaybill = (request: RzdWaybillRequest) =>
  changeWaybill(sendJson('POST', '/api/rz-delivery/ttn/create', request))
export const readRzdNumber = (id: number) => readOnce(at('/api/rz-delivery/ttn/poll/:id', { id }))
/** Every new waybill of this ФОП starts insured, or no longer does. */
export const saveAlwaysInsure = (id: number, enabled: boolean) =>
  chooseInShop(
    id,
    { rzd_always_insure: enabled },
    sendJson('POST', at('/api/shops/:id/rzd-insure', { id }), { enabled }),
  )
/** Nova Poshta's waybill, made by Rozetka. */
export const makeWaybillByRozetka = (id: number) =>
  changeWaybill(sendJson('POST', at('/api/orders/:id/rozetka-ttn', { id })))

// Ukrposhta and Meest ------------------------------------------------------------------------------------------------

/** `shopId`: in place of the one that is chosen in the workspace. */
export const createUkrposhtaWaybill = (request: UkrposhtaWaybillRequest, shopId?: number) =>
  changeWaybill(sendJson('POST', '/api/ukrposhta/ttn/create', request, { headers: ofShop(shopId) }))

export const createMeestWaybill = (request: MeestWaybillRequest) =>
  changeWaybill(sendJson('POST', '/api/meest/ttn/create', request))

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
