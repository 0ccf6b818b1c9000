import { declareGaps, type Gaps, orNamed } from '@/core/api/contract'
import type {
  NewReceipt,
  PostedReceipt,
  SupplierCardRecord,
  SupplierList,
  SupplierOpeningPreview,
  SupplierOpeningResult,
  SupplierReceiptRecord,
  TurnoverReport,
} from './accounting'
import type { NewBatch, SeedBatch } from './batches'
import type { ScanAnswer } from './intake'
import {
  type BatchRecord,
  type CardKey,
  type DiscountRenewal,
  type ExpiringDiscounts,
  type ExpirySettings,
  type IncomingGoodsRecord,
  type MarketplaceCardRecord,
  type MasterStockRecord,
  type NoSkuItem,
  type PriceAllResult,
  type ProductDimsRecord,
  type ProductImportPreview,
  type ProductImportResult,
  type PurchaseCurrency,
  type PurchasesCsvPreview,
  type PurchasesCsvResult,
  type ReconcileReport,
  type SalesHistoryRecord,
  type SellableItem,
  type SkuLinkRecord,
  STOCK_FILTER_KEYS,
  type StockLedgerEntry,
  type StockListResponse,
  type StockSortKey,
  type StockWriteResult,
  USUAL_EXPIRY_ALERT_DAYS,
} from './stock'

interface OfSku {
  sku: string
}
interface StockListQuery {
  filter?: string
  search?: string
  category?: string
  hide_zero?: 1
  hide_blocked?: 1
  page?: number
  page_size: number
  sort_key?: StockSortKey
  sort_dir?: 'asc' | 'desc'
}
interface TurnoverQuery {
  from: string
  to: string
  q?: string
}
/** The numbers go as text; what is left out stays as it is. */
export type DimsChange = Partial<Record<Exclude<keyof ProductDimsRecord, 'sku'>, string | null>>
export type RenewalTerm = { extend_to_date: string } | { extend_days: number }

interface ContentDraft {
  uk: string
  ru: string
  name_uk: string
  name_ru: string
  /** Of the description that the card has now. */
  old_len: number
}

declare module '@/core/api/contract' {
  interface Contract {
    // A cost that this person may not see is left out of these answers.
    'GET /api/master-stock': { query: StockListQuery; answer: StockListResponse }
    'GET /api/master-stock/sellable': { query: { q: string; limit: number }; answer: { items: SellableItem[] } }
    'POST /api/master-stock/set': { body: OfSku & { qty: number; force?: true }; answer: StockWriteResult }
    'POST /api/master-stock/delta': {
      body: OfSku & { delta: number; source: string; note: string }
      answer: StockWriteResult
    }
    'POST /api/master-stock/cost': {
      body: OfSku & { cost_price: number | null; sync_to_product_costs: boolean }
      answer: StockWriteResult
    }
    'POST /api/master-stock/migrate-initial': {
      answer: { created: number; skipped_existing: number; unknown_qty: number }
    }
    'POST /api/master-stock/costs-file': { answer: { updated: number; not_found: number; skipped: number } }
    'GET /api/products/no-sku': { answer: { items: NoSkuItem[] } }
    'POST /api/sync/sku-stocks': { query: { dry_run: 'true' | 'false' }; answer: ReconcileReport }

    /** One stock for all marketplaces, or each card its own. */
    'POST /api/master-stock/sync-confirm': { body: { enable: boolean } }
    'POST /api/products/on-order': {
      body: { sku: string | null; marketplace?: string; product_id?: number | null; on: boolean }
    }

    'GET /api/scan/resolve': { query: { code: string }; answer: ScanAnswer }
    'POST /api/scan/link': { body: { code: string; sku: string } }
    'POST /api/scan/intake': { body: { items: (OfSku & { qty: number; unit_cost?: number })[] } }

    'GET /api/master-stock/:sku/ledger': { query: { limit: number }; answer: { items: StockLedgerEntry[] } }
    'GET /api/master-stock/:sku/sales-history': { query: { window_days: string }; answer: SalesHistoryRecord }

    'GET /api/batches': { query: OfSku; answer: BatchRecord[] }
    'POST /api/batches': {
      body: OfSku & { qty: number; unit_cost: number; currency: PurchaseCurrency; notes: string | null }
      answer: StockWriteResult
    }
    /** With the file, in a form. */
    'POST /api/batches/import-csv': {
      query: { dry_run?: string }
      answer: PurchasesCsvPreview | PurchasesCsvResult
    }
    'GET /api/master-stock/:sku/expiry': { answer: ExpirySettings }
    'PATCH /api/master-stock/:sku/expiry': { body: Partial<ExpirySettings> }
    'POST /api/master-stock/batch': { body: OfSku & NewBatch & { incoming?: number[] }; answer: StockWriteResult }
    'POST /api/master-stock/seed-batches': {
      body: OfSku & { batches: SeedBatch[]; replace_existing: true }
      answer: StockWriteResult
    }
    'POST /api/batches/:id/write-off': { body: { qty: number; note: string | null }; answer: StockWriteResult }
    'PATCH /api/batches/:id/expiry': { body: { expires_at: string | null } }
    'DELETE /api/batches/:id': { answer: StockWriteResult }

    'GET /api/incoming': { answer: IncomingGoodsRecord[] }
    'POST /api/incoming': {
      body: OfSku & {
        name?: string
        qty: number
        unit_cost: number | null
        currency: PurchaseCurrency
        supplier_name?: string | null
      }
    }
    'POST /api/incoming/:id/receive': { body: { qty: number }; answer: StockWriteResult }
    'PATCH /api/incoming/:id': { body: { qty_ordered: number } }
    'DELETE /api/incoming/:id': object

    'GET /api/product-dims': { query: OfSku; answer: ProductDimsRecord }
    'PUT /api/product-dims': { body: OfSku & DimsChange; answer: ProductDimsRecord }
    'GET /api/product-dims/names': { answer: { items: Record<string, string> } }

    'GET /api/sku-links': { query: OfSku; answer: { items: SkuLinkRecord[] } }
    'POST /api/sku-links': {
      body: { master_sku: string; cards: CardKey[] }
      answer: { linked: number; skipped: { reason: string }[] }
    }
    'DELETE /api/sku-links/:shop/:marketplace/:product': object
    'POST /api/sku-links/detach': { body: CardKey }
    'POST /api/sku-links/resolve': { body: CardKey & { keep: 'here' | 'there' } }
    'POST /api/stock/card-qty': { body: CardKey & { qty: number } }
    'POST /api/stock/price-all': {
      body: OfSku & { price: number; cards: CardKey[] }
      answer: { results: PriceAllResult[] }
    }
    'POST /api/products/:id/kasta-price': {
      body: Record<'new_price' | 'old_price' | 'promo_new_price', number | null>
    }
    /** What is null stays as it is. */
    'POST /api/products/content': {
      body: {
        shop_id: number
        product_id: number
        language: 'uk' | 'ru'
        name: string | null
        description: string | null
      }
    }
    'POST /api/products/content/ai-draft': { body: { shop_id: number; product_id: number }; answer: ContentDraft }
    'GET /api/products/expired-discounts': { answer: ExpiringDiscounts }
    'POST /api/products/bulk-extend-discount': {
      body: { product_ids: number[]; extend_to_date?: string; extend_days?: number }
      answer: DiscountRenewal
    }

    'GET /api/accounting/suppliers': { answer: SupplierList }
    'GET /api/accounting/suppliers/:id': { answer: SupplierCardRecord }
    'POST /api/accounting/suppliers/:id/payments': { body: { amount: number; paid_at: string; note: string | null } }
    'DELETE /api/accounting/payments/:id': object
    /** With the file, in a form. */
    'POST /api/accounting/suppliers/opening': {
      body: { date: string; preview?: string }
      answer: SupplierOpeningPreview | SupplierOpeningResult
    }
    'GET /api/accounting/receipts': { answer: { items: SupplierReceiptRecord[] } }
    'GET /api/accounting/receipts/:id': { answer: SupplierReceiptRecord }
    'POST /api/accounting/receipts': { body: NewReceipt; answer: PostedReceipt }
    'POST /api/accounting/receipts/:id/cancel': object
    'GET /api/accounting/turnover': { query: TurnoverQuery; answer: TurnoverReport }
    'GET /api/catalog-feed/link': { answer: { url: string } }
    /** With the file, in a form. `dry_run` tells what would come of it. */
    'POST /api/manual/import-file': {
      body: { dry_run: boolean; sku_from_barcode?: boolean; mapping?: string; counts_shelf?: true }
      answer: ProductImportPreview | ProductImportResult
    }
  }
}

const CARD: Gaps<MarketplaceCardRecord> = {
  name: '',
  shop_name: undefined,
  price: null,
  original_price: null,
  qty: null,
  discount: null,
  promo_new_price: null,
}
const ROW: Gaps<MasterStockRecord> = {
  name: '',
  image_url: null,
  qty: null,
  stock_value: undefined,
  days_of_stock: null,
  next_expiry: null,
  expiry_alert_days: USUAL_EXPIRY_ALERT_DAYS,
  discount_days_to_expire: undefined,
  price_list: null,
  own_qty: undefined,
  variations: [CARD],
}
const RESULT: Gaps<StockWriteResult> = { errors: [] }
const RECEIPT: Gaps<SupplierReceiptRecord> = {
  supplier: 'Без постачальника',
  doc_no: null,
  lines: 0,
  items: [{ name: '' }],
}

declareGaps({
  'GET /api/master-stock': {
    items: [ROW],
    total: 0,
    // Without those that lack a cost: whoever sees no costs isn't told of them.
    counts: Object.fromEntries(STOCK_FILTER_KEYS.flatMap((key) => (key === 'no_cost' ? [] : [[key, 0]]))),
    categories: [],
    has_uncategorized: false,
    totals: {
      value_cost: orNamed('value', 0),
      value_retail: 0,
      value_rozetka: 0,
      units: 0,
      dead_value_cost: 0,
      dead_value_retail: 0,
    },
    unknown_qty: 0,
  },
  'GET /api/master-stock/sellable': { items: [{ name: '', image: null, qty: null, price: 0 }] },
  'POST /api/master-stock/set': RESULT,
  'POST /api/master-stock/delta': RESULT,
  'POST /api/master-stock/cost': RESULT,
  'POST /api/master-stock/batch': RESULT,
  'POST /api/batches': RESULT,
  'DELETE /api/batches/:id': RESULT,
  'POST /api/master-stock/seed-batches': RESULT,
  'POST /api/batches/:id/write-off': RESULT,
  'POST /api/incoming/:id/receive': RESULT,
  'POST /api/master-stock/migrate-initial': { created: 0, skipped_existing: 0, unknown_qty: 0 },
  'POST /api/master-stock/costs-file': { updated: 0, not_found: 0, skipped: 0 },
  'GET /api/products/no-sku': { items: [] },
  'POST /api/sync/sku-stocks': { per_shop: {} },
  'GET /api/products/expired-discounts': {
    count: 0,
    sku_count: 0,
    product_ids: [],
    items: [{ image: null, name: '', sku: '', shop_name: '', disc_value: null }],
  },
  'GET /api/master-stock/:sku/ledger': { items: [{ note: null, had_ttn: null }] },
  'GET /api/master-stock/:sku/sales-history': {
    summary: { total_qty: 0, orders_count: 0, by_shop: [{ shop_name: '', orders: 0, qty: 0 }] },
    daily: [{ total_qty: 0, entries: [{ shop_name: '', marketplace: '', orders_count: 0, qty: 0 }] }],
  },
  'GET /api/batches': [{ purchased_at: '', exchange_rate: null, notes: null, expires_at: null, lot_code: null }],
  'GET /api/master-stock/:sku/expiry': { track_expiry: false, shelf_life_days: null, expiry_alert_days: null },
  'GET /api/incoming': [{ name: null, image_url: null, qty_ordered: 0, qty_received: 0, supplier_name: null }],
  'GET /api/product-dims': { ttn_name: null, weight_kg: null, length_cm: null, width_cm: null, height_cm: null },
  'GET /api/product-dims/names': { items: {} },
  'GET /api/sku-links': { items: [{ name: '', orig_sku: '', shop_name: '' }] },
  'POST /api/sku-links': { linked: 0, skipped: [] },
  'POST /api/stock/price-all': { results: [] },
  'POST /api/products/content/ai-draft': { uk: '', ru: '', name_uk: '', name_ru: '', old_len: 0 },
  'POST /api/products/bulk-extend-discount': { background: false, queued: 0, failed: [] },
  'GET /api/accounting/suppliers': { items: [{ receipts: 0, last_receipt: '' }] },
  'GET /api/accounting/suppliers/:id': {
    receipts_list: [RECEIPT],
    payments: [{ paid_at: '', note: null }],
    raw_purchases: 0,
  },
  'GET /api/accounting/receipts': { items: [RECEIPT] },
  'GET /api/accounting/receipts/:id': RECEIPT,
  'POST /api/accounting/receipts': { lines: 0, supplier: '' },
  'GET /api/accounting/turnover': { has_stock: false, rows: [{ name: '' }], totals: undefined, no_cost: 0, note: '' },
  'GET /api/catalog-feed/link': { url: '' },
})
