import { declareGaps, type Gaps } from '@/core/api/contract'
import type {
  DropOrderRequest,
  DropPageData,
  DropperBalanceRecord,
  DropperBalanceRow,
  DropperLedger,
  DropperLinkRecord,
  DropperOrderRecord,
} from './dropper'
import type { DropperLinkPayload } from './link_form/linkDraft'

export type NamedLink = DropperLinkPayload & { name: string; sku_list: readonly string[] }
export interface StockSku {
  sku: string
  name: string
}
interface FoundSku extends StockSku {
  qty: number | null
  image_url: string
}
export interface DropSender {
  np_api_key: string
  sender_city_ref: string
  sender_warehouse_ref: string
}
export interface NpEntry {
  ref: string
  name: string
}
interface Payout {
  amount: number
  note: string
}

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/dropper-links': { answer: { links: DropperLinkRecord[] } }
    'POST /api/dropper-links': { body: NamedLink; answer: DropperLinkRecord }
    'PATCH /api/dropper-links/:id': { body: NamedLink }
    'PATCH /api/dropper-links/:id/toggle': { body: { is_active: boolean } }
    'DELETE /api/dropper-links/:id': object
    'GET /api/dropper-links/all-skus': { answer: { items: StockSku[]; total: number; truncated: boolean } }
    'GET /api/dropper-links/sku-search': { query: { q: string; limit: number }; answer: { items: FoundSku[] } }
    'GET /api/dropper-orders/pending-count': { answer: { pending: number } }
    'POST /api/dropper-orders/:id/confirm': object
    'DELETE /api/dropper-orders/:id': object
    'POST /api/dropper-orders/:id/take-back': object
    'POST /api/dropper-orders/:id/supplier-fault': { body: { value: boolean } }
    'POST /api/dropper-orders/track': object
    'GET /api/dropper-orders/:id/print-url': { answer: { url?: string } }
    'POST /api/dropper-orders/pick-link': { body: { ids: readonly number[] }; answer: { url: string } }
    'GET /api/dropper-balances': { answer: { items: DropperBalanceRow[] } }
    'GET /api/dropper-links/:id/ledger': { answer: DropperLedger }
    'GET /api/dropper-links/:id/statement.xlsx': { query: { month: string }; answer: Blob }
    /** `payout_id`: the request that it answers. */
    'POST /api/dropper-links/:id/payout': { body: Payout & { payout_id: number | null } }
    'POST /api/dropper-links/:id/adjust': { body: Payout }
    'POST /api/dropper-links/:id/payouts/:payout/reject': { body: object }

    // The dropper's own page: the token is its only key.
    'GET /api/drop/:token': { answer: DropPageData }
    'GET /api/drop/:token/orders': { answer: { orders: DropperOrderRecord[] } }
    'POST /api/drop/:token/orders': { body: DropOrderRequest; answer: DropperOrderRecord }
    'POST /api/drop/:token/orders/:id/paid': { answer: Partial<DropperOrderRecord> }
    'DELETE /api/drop/:token/orders/:id': object
    'GET /api/drop/:token/balance': { answer: DropperBalanceRecord }
    'POST /api/drop/:token/payout-request': { body: { amount: number | null; card: string } }
    'POST /api/drop/:token/sender': { body: DropSender }
    'GET /api/drop/:token/np-cities': { query: { q: string }; answer: { items: NpEntry[] } }
    'GET /api/drop/:token/np-warehouses': { query: { city_ref: string; q: string }; answer: { items: NpEntry[] } }
  }
}

const ORDER: Gaps<DropperOrderRecord> = {
  ttn_number: null,
  error_text: '',
  item_name: '',
  item_image_url: null,
  qty: 1,
  recipient_name: '',
  cod_amount: 0,
  margin: null,
  prepay_amount: null,
  amount_due: null,
  pay_amount: null,
  np_status_text: '',
  delivery_state: null,
  supplier_fault: false,
  paid_reported_at: null,
  owner_confirmed: false,
}
const LEDGER: Gaps<DropperLedger> = { entries: [{ label: '', note: '', pending: false, void: false }], payouts: [] }

declareGaps({
  'GET /api/dropper-links': { links: [{ name: '', orders_count: 0, sku_list: [], prices: {} }] },
  'GET /api/dropper-links/all-skus': { items: [{ name: '' }], total: 0, truncated: false },
  'GET /api/dropper-links/sku-search': { items: [{ name: '', qty: null, image_url: '' }] },
  'GET /api/dropper-balances': {
    items: [
      {
        name: '',
        requested: 0,
        pending: 0,
        balance: 0,
        we_owe: 0,
        dropper_owes: 0,
        buyout_pct: null,
        delivered: 0,
        refused: 0,
        in_transit: 0,
        turnover: 0,
      },
    ],
  },
  'GET /api/dropper-links/:id/ledger': LEDGER,
  'GET /api/drop/:token': { tg_url: null, items: [{ name: '', image_url: '', qty: 0, price: null }] },
  'GET /api/drop/:token/orders': { orders: [ORDER] },
  'POST /api/drop/:token/orders': ORDER,
  'GET /api/drop/:token/balance': { ...LEDGER, enabled: false, hold_days: 0, balance: { balance: 0, pending: 0 } },
})
