import { declareGaps } from '@/core/api/contract'
import type { PrintedOrder } from '@/orders/labelGroups'
import type { RozetkaCarrier } from './carrierParts'
import type { NpCity, NpPlace, NpSettlement, NpStreet } from './npDirectoryData'
import type { NpCabinetAddress, NpSenderSettings } from './npSender'
import type { NpContact } from './npSettings/contacts'
import type { NpWaybillRequest } from './npWaybill/form'
import type { RzdWaybillAnswer } from './rzdProgress'

export interface QuickWaybill {
  ttn?: string
  city?: string
  warehouse?: string
  pushed_to_marketplace?: boolean
  push_error?: string | null
  cod?: boolean
  cod_amount?: number
  /** Rozetka carries it, and may give the number later. */
  rozetka_delivery?: boolean
  note?: string
}
/** What differs from the settings of the ФОП. */
export interface QuickChoice {
  sender_warehouse_ref?: string
  weight?: number
}
/** What the order's goods need as a parcel, by their sizes in stock. */
export interface OrderParcelRecord {
  parcel: { weight: number; length: number; width: number; height: number; volume_m3: number } | null
  ttn_description?: string
}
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
export interface UkrposhtaWaybillRequest {
  order_pk: number
  recipient_name: string
  recipient_phone: string
  recipient_address: string
  declared_price: number | null
  description: string
}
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
/** Without `print` it is Nova Poshta's. */
export interface TodayWaybill extends Partial<PrintedOrder> {
  ttn: string
  carrier?: string
  marketplace: string
  order_id: string
  date: string
  product_image?: string
  product_name?: string
  items_count: number
  client_name: string
  price: number
  /** A second label of a parcel is how it gets packed twice. */
  ttn_printed?: boolean
  /** The buyer has written that he doesn't want it any more. */
  asks_to_cancel?: boolean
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

interface NpSenderRecord {
  Ref: string
  Description: string
  OwnershipFormDescription?: string
  EDRPOU?: string
}
interface OfShop {
  /** Without it the shop that the header names. */
  shop_id?: number
}
type Items<T> = { items: T[] }

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/orders/:id/parcel': { query: { marketplace?: string }; answer: OrderParcelRecord }
    /** A number that was made elsewhere. */
    'PATCH /api/orders/:id/ttn': { body: { ttn: string; delivery_type: string } }
    /** `np_note`: why Nova Poshta kept its own copy. */
    'DELETE /api/orders/:id/ttn': { answer: { np_note?: string | null } }

    'POST /api/orders/:id/np-auto': { body?: QuickChoice; answer: QuickWaybill }
    /** Also accepts the order, and sends it with the carrier that the buyer chose. */
    'POST /api/orders/:id/accept-and-ttn': { body?: QuickChoice; answer: QuickWaybill }
    'POST /api/orders/:id/np-ttn': { body: NpWaybillRequest; answer: { ttn?: string; warning?: string | null } }
    'POST /api/orders/:id/rozetka-ttn': { body?: QuickChoice; answer: { rozetka_push_warning?: string | null } }

    'GET /api/np/settings': { query: OfShop; answer: NpSenderSettings }
    'POST /api/np/settings': { query: OfShop; body: NpSenderSettings }
    'GET /api/np/senders': { query: OfShop; answer: Items<NpSenderRecord> }
    'GET /api/np/test': { query: OfShop; answer: { senders_count: number } }
    'GET /api/np/sender/:ref/contacts': { query: OfShop; answer: Items<NpContact> }
    'GET /api/np/sender/:ref/addresses': { query: OfShop; answer: Items<NpCabinetAddress> }
    'GET /api/np/cities': { query: { q: string }; answer: Items<NpCity> }
    'GET /api/np/warehouses': { query: { city_ref: string; q: string }; answer: Items<NpPlace> }
    'GET /api/np/settlements': { query: { q: string }; answer: Items<NpSettlement> }
    'GET /api/np/settlement-streets': { query: { settlement_ref: string; q: string }; answer: Items<NpStreet> }
    'GET /api/np/streets': { query: { city_ref: string; q: string }; answer: Items<NpStreet> }
    'POST /api/np/parse-recipient': { body: { shop_id: number; text: string }; answer: NpParsedRecipient }
    'GET /api/np/ttn-today': { query: { days: number }; answer: { count: number; items: TodayWaybill[] } }
    'GET /api/np/drafts': { query: { days: number }; answer: Items<NpDraft> }
    'DELETE /api/np/drafts/:ref': object

    'GET /api/rz-delivery/settings': { query: OfShop; answer: RzdSettings }
    'POST /api/rz-delivery/ttn/create': { body: RzdWaybillRequest; answer: RzdWaybillAnswer }
    'GET /api/rz-delivery/ttn/poll/:id': { answer: { ready: boolean; ttn: string | null } }
    'POST /api/shops/:id/rzd-insure': { body: { enabled: boolean } }

    'POST /api/ukrposhta/ttn/create': { body: UkrposhtaWaybillRequest; answer: { barcode?: string; uuid?: string } }
    'POST /api/meest/ttn/create': { body: MeestWaybillRequest; answer: { barcode?: string } }

    /** Labels as one PDF; `ttns` with commas between them. */
    'GET /api/np/print-pdf': { query: { ttns: string }; answer: Blob }
    'GET /api/rz-delivery/ttn/:number/label': { query: OfShop; answer: Blob }
    /** The body is the list of numbers. */
    'POST /api/rz-delivery/labels/batch': { query: OfShop; body: readonly string[]; answer: Blob }
    'GET /api/ukrposhta/ttn/:uuid/label': { answer: Blob }
    'GET /api/meest/orders/:id/label': { answer: Blob }
  }
}

const NO_ITEMS = { items: [] } as const

declareGaps({
  'GET /api/orders/:id/parcel': { parcel: null },
  // The answer is null for a ФОП that has none yet.
  'GET /api/np/settings': {},
  'GET /api/np/senders': { items: [{ Description: '' }] },
  'GET /api/np/sender/:ref/contacts': NO_ITEMS,
  'GET /api/np/sender/:ref/addresses': NO_ITEMS,
  'GET /api/np/cities': NO_ITEMS,
  'GET /api/np/warehouses': NO_ITEMS,
  'GET /api/np/settlements': NO_ITEMS,
  'GET /api/np/settlement-streets': NO_ITEMS,
  'GET /api/np/streets': NO_ITEMS,
  'GET /api/np/ttn-today': {
    count: 0,
    items: [{ order_id: '', date: '', product_image: '', product_name: '', items_count: 0, client_name: '', price: 0 }],
  },
  'GET /api/np/drafts': { items: [{ is_draft: false, number: '', date: '' }] },
  'GET /api/rz-delivery/ttn/poll/:id': { ready: false, ttn: null },
})
