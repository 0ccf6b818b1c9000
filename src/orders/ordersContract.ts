import { type At, declareGaps, type Gaps, orNull } from '@/core/api/contract'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { ProductionDocumentRecord } from '@/production/documents'
import type { SkuLinkCard } from '@/stock/stock'
import type { PopularTag } from '@/ui_kit/tags'
import type {
  BulkStatusResult,
  CancelReason,
  CrmStatusColor,
  CrmStatusRecord,
  FopRoutingRule,
  KnownOrderRef,
  OrderCardLayout,
  OrderCardPrefsRecord,
  OrderDetail,
  OrderLineRecord,
  OrderList,
  OrderRecord,
  OrderSummaryRecord,
  OrdersSavedView,
  OrdersViewFilters,
  RecentNewOrder,
  RozetkaPaymentOption,
  StatusChange,
  StatusOption,
  ViberTemplateRecord,
} from './order'
import type { PickLinkRecord, PickListRecord, PickMarks, PickPageRecord } from './pickList'

interface OfTab {
  marketplace?: string
  /** "all" or a range "r:<from>:<to>"; the preset periods go by `days`. */
  period?: string
  days?: number
}
/** A filter that is off is left out. */
export interface OrdersQuery extends OfTab {
  status?: string
  delivery_status?: string
  crm_status?: string | number
  payment?: string
  ttn?: string
  awaiting_fiscal?: boolean
  returns?: 'active'
  attention?: string
  search?: string
  packed?: string
  sort?: string
  page?: number
  page_size?: number
}
interface OfferedStatuses {
  statuses: StatusOption[]
  /** Why the marketplace names none. */
  error?: string
}
interface OfMarketplace {
  marketplace?: string
}

/** A page of the orders, with its filters. */
export type OrdersAddress = At<'/api/orders/list'>

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/orders/list': {
      /** `ids_only`: of each order only what `KnownOrderRef` names, up to the server's cap. */
      query: OrdersQuery & { ids_only?: boolean }
      answer: OrderList
    }
    /** Who may not see the orders gets only the shop's own statuses. */
    'GET /api/orders': { query: OrdersQuery & { ids_only?: boolean }; answer: OrderList }
    'GET /api/orders/summary': { query: OfTab; answer: OrderSummaryRecord }
    'GET /api/orders/recent-new': { query: { minutes: number }; answer: { orders: RecentNewOrder[] } }
    'GET /api/orders/:id': { answer: OrderDetail }
    'DELETE /api/manual/orders/:id': { query: { shop_id: number } }
    'POST /api/orders/:id/resync': object

    'GET /api/orders/saved-views': { query: OfMarketplace; answer: { views: OrdersSavedView[] } }
    'POST /api/orders/saved-views': { body: { marketplace: string; name: string; filters: OrdersViewFilters } }
    'DELETE /api/orders/saved-views/:id': object

    'POST /api/orders/:id/pack': { query: OfMarketplace & { shop_id?: number } }
    'POST /api/orders/:id/unpack': { query: OfMarketplace & { shop_id?: number } }
    'POST /api/orders/pack-bulk': {
      body: { orders: readonly KnownOrderRef[]; packed: boolean }
      answer: { changed: number }
    }
    'POST /api/orders/:id/rozetka-quantities': { body: { items: { purchase_id: number; quantity: number }[] } }
    'GET /api/orders/:id/rozetka-payment-options': { answer: { methods: RozetkaPaymentOption[] } }
    'PUT /api/orders/:id/rozetka-payment': { body: { payment_method_id: number } }
    'GET /api/sku-links/cards': {
      /** `any_mkt`: cards of every marketplace. */
      query: { q: string; any_mkt?: 1 }
      answer: { items: SkuLinkCard[] }
    }
    'POST /api/orders/:id/items/:item/link': { body: { master_sku: string } }

    'GET /api/orders/statuses': { query: OfMarketplace; answer: OfferedStatuses }
    'GET /api/orders/cancellation_reasons': { query: OfMarketplace; answer: { reasons: CancelReason[] } }
    'GET /api/orders/:id/available-statuses': { answer: OfferedStatuses }
    'PATCH /api/orders/:id/status': { body: StatusChange }
    'POST /api/orders/bulk-status': {
      body: Omit<StatusChange, 'ttn' | 'duplicate_order_id'> & { order_pks: number[] }
      answer: BulkStatusResult
    }

    'GET /api/order-crm-statuses': { answer: { items: CrmStatusRecord[] } }
    'POST /api/order-crm-statuses': { body: { name: string; color: CrmStatusColor } }
    'PATCH /api/order-crm-statuses/:id': { body: { name?: string; color?: CrmStatusColor } }
    'DELETE /api/order-crm-statuses/:id': object
    'PATCH /api/orders/:id/crm-status': { body: { status_id: number | null } }
    'PATCH /api/orders/:id/crm-note': { body: { note: string }; answer: { crm_note: string | null } }
    'PATCH /api/orders/:id/tags': { body: { tags: string[] } }
    'GET /api/tags/popular': { query: { scope: 'orders' | 'customers' | 'chats' }; answer: { items: PopularTag[] } }

    'GET /api/order-fop-rules': { answer: { items: FopRoutingRule[] } }
    'POST /api/order-fop-rules': { body: Omit<FopRoutingRule, 'id'> }
    'POST /api/order-fop-rules/:id/up': object
    'DELETE /api/order-fop-rules/:id': object
    'PATCH /api/orders/:id/fulfill-shop': { body: { shop_id: number } }

    'POST /api/orders/:id/return-to-stock': { query: OfMarketplace }
    'POST /api/orders/:id/customer-return': {
      query: OfMarketplace
      /** `now`: the goods are already in hand. */
      body: { ttn: string | null; reason: string | null; now: boolean }
    }
    'POST /api/orders/:id/customer-return/receive': { query: OfMarketplace }
    'DELETE /api/orders/:id/customer-return': { query: OfMarketplace }

    /** `mark`: the document counts as printed from now on. */
    'GET /api/orders/:id/waybill': { query: OfMarketplace & { mark?: boolean }; answer: ProductionDocumentRecord }
    'POST /api/orders/waybills': {
      body: { refs: { id: number; marketplace: string }[]; mark: boolean }
      answer: { docs: ProductionDocumentRecord[]; errors: { id: number; error: string }[] }
    }
    'GET /api/orders/viber-texts': {
      /** "<marketplace>:<id>", with commas between them. */
      query: { ids: string }
      answer: { items: Record<string, ViberTemplateRecord[]> }
    }
    'GET /api/orders/:id/viber-text': {
      /** `v` changes with what the texts are made of. */
      query: OfMarketplace & { v?: string }
      answer: { items: ViberTemplateRecord[]; others: ViberTemplateRecord[] }
    }
    'POST /api/orders/:id/viber-copied': { body: { template_id: number; marketplace: string } }

    'POST /api/orders/pick-list': { body: { orders: readonly KnownOrderRef[] }; answer: PickListRecord }
    'GET /api/pick-links': { answer: { items: PickLinkRecord[] } }
    'GET /api/pick-links/:id': { answer: PickLinkRecord }
    'POST /api/pick-links': { body: { orders: readonly KnownOrderRef[] }; answer: PickLinkRecord }
    'POST /api/pick-links/:id/revoke': object
    'GET /api/pick/:code': { answer: PickPageRecord }
    'POST /api/pick/:code': { body: Partial<PickMarks>; answer: PickPageRecord }

    'GET /api/me/ui-prefs/order_card': { answer: OrderCardPrefsRecord }
    'PUT /api/me/ui-prefs/order_card': { body: { layout: OrderCardLayout } }
    'DELETE /api/me/ui-prefs/order_card': object
    'PUT /api/me/ui-prefs/order_card/team': { body: { layout: OrderCardLayout } }
  }
}

const ROW = {
  order_id: ({ id }) => String(id),
  local_no: null,
  shop_name: '',
  fulfill_shop_id: null,
  status: '',
  status_label_uk: null,
  crm_status_id: null,
  is_canceled: ({ status }) => isCanceledStatus(status),
  stock_deducted: false,
  return_state: null,
  customer_return_state: null,
  client_first_name: '',
  client_last_name: '',
  phone: '',
  buyer_rating: null,
  buyer_history: orNull({ taken: 0, refused: 0 }),
  blackbox: orNull({ hit: false, names: [] }),
  delivery_provider: '',
  delivery_service_name: '',
  delivery_service_id: null,
  delivery_address: '',
  ttn: '',
  ttn_delivery_type: '',
  ttn_printed: false,
  waybill_printed_at: null,
  delivery_status: null,
  packed: ({ packed_at }) => Boolean(packed_at),
  packed_at: null,
  amount_total: ({ price }) => price || 0,
  payment_option_name: '',
  payment_status: '',
  fiscal: null,
  has_fiscal_external: false,
  items_brief: [],
  items_count: ({ items_brief }) => items_brief.length,
  items_qty: 0,
  first_item_name: '',
  preview_images: [],
  date_created: '',
} satisfies Gaps<OrderRecord>

const LINE: Gaps<OrderLineRecord> = {
  name: '',
  sku: '',
  price: 0,
  quantity: 0,
  total: ({ price, quantity }) => price * quantity,
  image_url: '',
  stock_qty: null,
  own_qty: undefined,
  is_missing: undefined,
  unlinked: false,
  linkable: false,
  parts: [],
}

const LINK: Gaps<PickLinkRecord> = {
  expires_at: '',
  revoked: false,
  expired: false,
  orders: 0,
  orders_packed: 0,
  order_keys: [],
  packed: {},
}

declareGaps({
  'GET /api/orders/list': { items: [ROW], total: 0, returns_count: 0 },
  'GET /api/orders/summary': {
    count: 0,
    completed: 0,
    sold: ({ count }) => count,
    processing: 0,
    no_ttn: 0,
    unpaid_sum: 0,
    unpaid_count: 0,
  },
  'GET /api/orders/recent-new': { orders: [] },
  'GET /api/orders/saved-views': { views: [] },
  'GET /api/orders/:id/rozetka-payment-options': { methods: [] },
  'GET /api/sku-links/cards': { items: [{ name: '', shop_name: '', sku: '', image_url: '', qty: null }] },
  'GET /api/orders/statuses': { statuses: [] },
  'GET /api/orders/cancellation_reasons': { reasons: [] },
  'GET /api/orders/:id/available-statuses': { statuses: [] },
  'GET /api/order-crm-statuses': { items: [] },
  'GET /api/tags/popular': { items: [] },
  'GET /api/order-fop-rules': { items: [] },
  'POST /api/orders/waybills': { docs: [], errors: [] },
  'GET /api/orders/viber-texts': { items: {} },
  'GET /api/orders/:id/viber-text': { items: [], others: [] },
  'POST /api/orders/pick-list': {
    by_order: [{ items: [] }],
    items: [{ ttns: [], order_keys: [] }],
    cost_total: undefined,
    link: orNull(LINK),
  },
  'GET /api/pick-links': { items: [LINK] },
  'GET /api/pick-links/:id': LINK,
  'POST /api/pick-links': LINK,
  'GET /api/me/ui-prefs/order_card': { mine: null, team: null, can_set_team: false },
  'GET /api/orders/:id': {
    ...ROW,
    fulfill_manual: false,
    is_returning: false,
    stock_returned_manually_at: null,
    customer_return: orNull({ ttn: null, carrier: null, np_status: null, reason: null, received_at: null }),
    email: '',
    customer_id: null,
    client_notes: '',
    buyer_repeat: orNull({ orders: 0, customer_id: null }),
    recipient_first_name: '',
    recipient_last_name: '',
    recipient_phone: '',
    delivery_option_name: '',
    delivery_cost: null,
    np_address: null,
    prepaid: 0,
    payment_kind: '',
    payment_reconciled: false,
    economics: orNull({ revenue: 0, deductions: [{ note: '' }], outcome: null }),
    fiscal_prepay: null,
    items: [LINE],
    crm_note: null,
    tags: [],
    date_modified: '',
    raw: {},
  },
})
