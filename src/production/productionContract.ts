/*
 * Tells the typed API client what each production request takes and answers. The body types
 * describe what is sent, the `Contract` entries tie them to a method and an address, and
 * `declareGaps` registers values for fields that an answer may leave out. The types work at
 * compile time alone, but the gaps are registered when the module runs, so it has to be loaded
 * before answers are read.
 */
import { declareGaps, type Gaps, orNull } from '@/core/api/contract'
import type { DocumentItemSuggestion, DocumentKind, ProductionDocumentRecord, VchasnoStatusRecord } from './documents'
import type {
  BoardStage,
  BomRecord,
  ExpiringBatches,
  InventoryCountRecord,
  MaterialList,
  MaterialMovement,
  MaterialRecord,
  ProductionAssignee,
  ProductionCompletion,
  ProductionExpensesRecord,
  ProductionOrderRecord,
  ProductionStageRecord,
  ProductionSupplierDetails,
  ProductionSupplierRecord,
  PurchaseOrderRecord,
  SupplierContacts,
  ToProduceRecord,
  WorkerOutputRecord,
} from './records'

/**
 * The object around the array leaves room for figures beside it, as with the suppliers, whose
 * answer adds `total_debt`.
 */
export interface Items<T> {
  items: T[]
}
/** What is made is on the list then, also where the answer doesn't say under which number. */
export interface Made {
  /**
   * Whoever opens the new record afterwards has to cope with undefined.
   */
  id?: number
}
/**
 * Both ends are required, so neither report that uses it can be asked for without a range.
 */
interface Period {
  from: string
  to: string
}

/**
 * Serves both creating and changing. No field is optional, so a change sends them all and a form
 * has to start from the stored values. Quantity and average cost are added for creation alone;
 * later the stock moves through `adjust`.
 */
export interface MaterialBody {
  code: string
  name: string
  unit: string
  reorder_point: number
  shelf_life_days: number
  note: string | null
}
export interface CountBody {
  note: string | null
  /**
   * The type keeps null apart from 0, so an empty input must not be folded into a count of zero.
   */
  lines: { material_id: number; actual_qty: number | null }[]
}
/**
 * There is no id: the PUT goes to the address of the whole list, and the product's `finished_sku`
 * tells which recipe is meant. The unit cost is part of the answer and isn't sent.
 */
export interface RecipeBody extends Omit<BomRecord, 'id' | 'unit_cost' | 'items'> {
  /**
   * A line names a raw material by its id or a component by its SKU. In answers both fields may be
   * null, with `is_component` beside them.
   */
  items: (({ material_id: number } | { component_sku: string }) & { qty_per: number })[]
}
/**
 * Picked from the record so that the field types can't drift apart. Stage, assignee and costs are
 * not part of it; the first two are set through a `Placement`.
 */
export type OrderBody = Pick<
  ProductionOrderRecord,
  'finished_sku' | 'finished_name' | 'qty' | 'bom_id' | 'specs' | 'note'
>
/**
 * Moves an order to a stage or hands it to a person, one at a time. Null is not allowed for the
 * assignee: 0 stands for nobody, and `placeOrder` compares a stored null as 0.
 */
export type Placement = { stage_id: number } | { assignee_id: number }
/**
 * `extra_cost` counts once for the whole purchase, while `unit_price` counts per unit ordered. A
 * null supplier is a purchase without one.
 */
export interface PurchaseBody {
  supplier_id: number | null
  extra_cost: number
  note: string | null
  items: { material_id: number; qty_ordered: number; unit_price: number }[]
}
/**
 * These fields have the same name and type in the record and in the body. Subtotal, VAT sum, total
 * and the total in words are left out, so a form can't send its own figures for them.
 */
type DocumentHead = 'doc_type' | 'doc_date' | 'buyer_name' | 'buyer_edrpou' | 'buyer_address' | 'vat_percent' | 'note'
export interface DocumentBody extends Pick<ProductionDocumentRecord, DocumentHead> {
  /**
   * The body names the seller by id, whereas the record carries a `seller` object. A form that
   * edits a document has to translate between the two.
   */
  shop_id: number | null
  /**
   * May be null here, while a record without a number gets an empty string from `DOCUMENT`.
   */
  number: string | null
  items: { name: string; qty: number; unit: string; price: number }[]
}

/**
 * Merges into the interface of the client's own module, so a key such as 'GET
 * /api/production/orders/:id' fixes the types of a call wherever it is made. The key must match
 * the address pattern given to `at`, including `:id`. An entry of plain `object` declares no
 * query, body or answer.
 */
declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/production/expiring': { answer: ExpiringBatches }

    'GET /api/production/materials': { query: { q?: string }; answer: MaterialList }
    'POST /api/production/materials': { body: MaterialBody & { qty: number | null; avg_cost: number | null } }
    'PATCH /api/production/materials/:id': { body: MaterialBody }
    'DELETE /api/production/materials/:id': object
    'POST /api/production/materials/:id/adjust': { body: MaterialMovement }
    'GET /api/production/inventory/counts': { answer: Items<InventoryCountRecord> }
    'POST /api/production/inventory/count': { body: CountBody }

    'GET /api/production/boms': { answer: Items<BomRecord> }
    'PUT /api/production/boms': { body: RecipeBody }
    'DELETE /api/production/boms/:id': object

    'GET /api/production/orders': { query: { status?: string }; answer: Items<ProductionOrderRecord> }
    'POST /api/production/orders': { body: OrderBody; answer: Made }
    'GET /api/production/orders/:id': { answer: ProductionOrderRecord }
    'PATCH /api/production/orders/:id/stage': { body: Placement }
    'POST /api/production/orders/:id/complete': { body: ProductionCompletion }
    'POST /api/production/orders/:id/cancel': object
    'GET /api/production/to-produce': { answer: Items<ToProduceRecord> }
    'GET /api/production/team-members': { answer: Items<ProductionAssignee> }
    'GET /api/production/board': { answer: { stages: BoardStage[] } }
    'GET /api/production/stages': { answer: { items: readonly ProductionStageRecord[] } }
    'POST /api/production/stages': { body: { name: string } }
    'PATCH /api/production/stages/:id': { body: { name: string } }
    'DELETE /api/production/stages/:id': object

    'GET /api/production/purchase-orders': { query: { status?: string }; answer: Items<PurchaseOrderRecord> }
    'POST /api/production/purchase-orders': { body: PurchaseBody; answer: Made }
    'GET /api/production/purchase-orders/:id': { answer: PurchaseOrderRecord }
    'POST /api/production/purchase-orders/:id/pay': { body: object }
    /** Without lines, all that remains. */
    'POST /api/production/purchase-orders/:id/receive': { body: { lines?: { item_id: number; qty: number }[] } }
    'POST /api/production/purchase-orders/:id/cancel': object

    'GET /api/production/suppliers': { answer: Items<ProductionSupplierRecord> & { total_debt: number } }
    'POST /api/production/suppliers': { body: SupplierContacts }
    'GET /api/production/suppliers/:id': { answer: ProductionSupplierDetails }
    'PATCH /api/production/suppliers/:id': { body: SupplierContacts }
    'DELETE /api/production/suppliers/:id': object
    'POST /api/production/suppliers/:id/payments': { body: { amount: number; po_id: number | null } }
    'DELETE /api/production/payments/:id': object

    'GET /api/production/documents': { query: { doc_type?: string }; answer: Items<ProductionDocumentRecord> }
    'GET /api/production/documents/next-number': {
      /**
       * The shop is a string in this query, but a number or null in `DocumentBody`.
       */
      query: { doc_type: DocumentKind; shop_id?: string }
      /**
       * A string, as in the record: it is text to show and send back, not a figure to add one to.
       */
      answer: { number: string }
    }
    'GET /api/production/documents/item-search': { query: { q: string }; answer: Items<DocumentItemSuggestion> }
    'POST /api/production/documents': { body: DocumentBody; answer: Made }
    'GET /api/production/documents/:id': { answer: ProductionDocumentRecord }
    'PATCH /api/production/documents/:id': { body: DocumentBody; answer: Made }
    'DELETE /api/production/documents/:id': object
    'GET /api/production/documents/:id/pdf': { answer: Blob }
    'POST /api/production/documents/:id/send-vchasno': object
    'GET /api/production/documents/:id/vchasno-status': { answer: VchasnoStatusRecord }

    'GET /api/production/expenses': { query: Period; answer: ProductionExpensesRecord }
    'GET /api/production/worker-output': { query: Period; answer: { workers: WorkerOutputRecord[] } }
  }
}

/**
 * The id and the code have no entry, so nothing stands in for them. The figures fall back to 0,
 * which lets sums and comparisons work without checks for undefined.
 */
const MATERIAL: Gaps<MaterialRecord> = {
  unit: 'шт',
  qty: 0,
  avg_cost: 0,
  stock_value: 0,
  reorder_point: 0,
  low_stock: false,
  shelf_life_days: 0,
  note: null,
}
/**
 * Shared by the order list, the single order and the board, so an order reads the same in all
 * three. `consumption` falls back to an empty list and can be looped over at once.
 */
const ORDER: Gaps<ProductionOrderRecord> = {
  finished_name: null,
  bom_id: null,
  specs: null,
  note: null,
  stage_id: null,
  assignee_id: null,
  assignee_name: null,
  total_cost: 0,
  material_cost: 0,
  labor_cost: 0,
  overhead_cost: 0,
  unit_cost: 0,
  scrap_qty: 0,
  completed_at: null,
  consumption: [],
}
/**
 * An absent debt reads as 0, which looks the same as a paid purchase. The empty `items` matters to
 * `receivePurchase`, which filters the lines to tell what has come in.
 */
const PURCHASE: Gaps<PurchaseOrderRecord> = {
  supplier_name: null,
  goods_total: 0,
  extra_cost: 0,
  total_cost: 0,
  paid: 0,
  debt: 0,
  note: null,
  items: [],
}
/**
 * Also spread into the answer for a single supplier, which adds purchases and payments. In the
 * list the note ends up null although one may be stored, so a form must not start from there.
 */
const SUPPLIER: Gaps<ProductionSupplierRecord> = {
  phone: null,
  email: null,
  note: null,
  po_count: 0,
  billed: 0,
  paid: 0,
  debt: 0,
}
/**
 * Dates and numbers become empty strings, not null, so code that formats them has to expect ''.
 * The seller as a whole may be null, and within one the shop and the name may be.
 */
const DOCUMENT: Gaps<ProductionDocumentRecord> = {
  number: '',
  doc_date: '',
  seller: orNull({ shop_id: null, name: null }),
  buyer_name: null,
  buyer_edrpou: null,
  buyer_address: null,
  vat_percent: 0,
  note: null,
  items: [],
  subtotal: 0,
  vat: 0,
  discount: 0,
  total: 0,
  vat_note: null,
  total_words: null,
}
/**
 * A stage counts as not final unless the answer says otherwise. The board spreads these values and
 * adds its orders.
 */
const STAGE: Gaps<ProductionStageRecord> = { color: null, is_final: false }

// Lists GET answers alone. A list with one object in it describes the entries of that list; it is
// not a row to show. A type import leaves nothing at run time, so `productionData` also imports
// this module by its bare path to make this call happen.
declareGaps({
  'GET /api/production/expiring': { expired_count: 0, soon_count: 0, items: [] },
  'GET /api/production/materials': { items: [MATERIAL], total: 0, total_value: 0 },
  'GET /api/production/inventory/counts': { items: [{ note: null, lines_count: 0, diff_value: 0 }] },
  'GET /api/production/boms': {
    items: [
      {
        name: null,
        labor_cost: 0,
        overhead_cost: 0,
        shelf_life_days: 0,
        min_stock: 0,
        unit_cost: 0,
        items: [{ is_component: false, material_id: null, component_sku: null }],
      },
    ],
  },
  'GET /api/production/orders': { items: [ORDER] },
  'GET /api/production/orders/:id': ORDER,
  'GET /api/production/to-produce': { items: [{ name: null }] },
  'GET /api/production/team-members': { items: [] },
  'GET /api/production/board': { stages: [{ ...STAGE, orders: [ORDER] }] },
  'GET /api/production/stages': { items: [STAGE] },
  'GET /api/production/purchase-orders': { items: [PURCHASE] },
  'GET /api/production/purchase-orders/:id': PURCHASE,
  'GET /api/production/suppliers': { items: [SUPPLIER], total_debt: 0 },
  'GET /api/production/suppliers/:id': {
    ...SUPPLIER,
    purchase_orders: [PURCHASE],
    payments: [{ paid_at: '', po_id: null }],
  },
  'GET /api/production/documents': { items: [DOCUMENT] },
  'GET /api/production/documents/next-number': { number: '' },
  'GET /api/production/documents/item-search': { items: [{ sku: '', qty: 0, price: 0 }] },
  'GET /api/production/documents/:id': DOCUMENT,
  'GET /api/production/expenses': {
    purchases_total: 0,
    production: { total: 0, orders_count: 0, material_cost: 0, labor_cost: 0, overhead_cost: 0 },
    months: [{ purchases: 0, output: 0 }],
  },
  'GET /api/production/worker-output': {
    workers: [{ assignee_id: null, good_qty: 0, scrap_qty: 0, cost: 0 }],
  },
})
