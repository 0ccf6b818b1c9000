import type { Store } from './facts'
import { rounded } from './money'

/** One purchase; it is numbered by the movement that brought it. */
export interface StockBatch {
  id: number
  purchased_at: string
  qty_total: number
  qty_remaining: number
  /** Hryvnias, whatever the currency of the purchase. */
  unit_cost: number
  currency: 'UAH' | 'USD' | 'EUR'
  exchange_rate: number | null
  notes: string | null
  expires_at: string | null
  lot_code: string | null
}
/** One article of the shared stock. */
export interface StockFacts {
  /** The SKU as the seller writes it. */
  id: string
  name: string
  category: string
  image_url: string
  price: number
  /** Null: nobody counts this article. */
  qty: number | null
  /** Weighted average of what lies in stock; null until the seller enters a cost. */
  cost_price: number | null
  weight_kg: number | null
  /** Of one piece as it is packed. */
  length_cm?: number | null
  width_cm?: number | null
  height_cm?: number | null
  /** What waybills call it, in place of the marketplace's name. */
  ttn_name?: string | null
  batches: StockBatch[]
}

export type LedgerSource =
  | 'order_confirmed'
  | 'order_canceled'
  | 'manual_return'
  | 'customer_return'
  | 'manual_topup'
  | 'manual_topup_external'
  | 'manual_edit'
  | 'initial_import'
  | 'incoming_receive'
  | 'api'
  | 'kit_sync'
  | 'scan_intake'
  | 'reconcile'

/** The order behind a movement. */
interface LedgerOrder {
  order: number
  order_id: string
  marketplace: string
  shop_id: number
  customer: string
  had_ttn?: boolean
}
export interface LedgerFacts extends Partial<LedgerOrder> {
  id: number
  sku: string
  source: LedgerSource
  delta: number
  qty_after: number
  created_at: string
  note: string
}

/** One card of goods at a channel. */
export interface ListingFacts {
  /** "<shop>:<marketplace>:<product>". */
  id: string
  shop_id: number
  marketplace: string
  product_id: number
  sku: string
  name: string
  image_url: string
  price: number
  qty: number | null
}

declare module './facts' {
  interface Facts {
    stock: StockFacts
    ledger: LedgerFacts
    listing: ListingFacts
  }
}

interface Movement {
  at: string
  source: LedgerSource
  note?: string
  order?: LedgerOrder
}

function averageCost({ batches, cost_price }: Pick<StockFacts, 'batches' | 'cost_price'>): number | null {
  const left = batches.filter((batch) => batch.qty_remaining > 0)
  const pieces = left.reduce((sum, batch) => sum + batch.qty_remaining, 0)
  return pieces > 0
    ? rounded(left.reduce((sum, batch) => sum + batch.qty_remaining * batch.unit_cost, 0) / pieces)
    : cost_price
}

/** Takes pieces from the oldest batches first, and gives returned ones back to the newest that has room. */
function shiftBatches(batches: readonly StockBatch[], delta: number): StockBatch[] {
  let left = Math.abs(delta)
  const moved = (delta < 0 ? [...batches] : [...batches].reverse()).map((batch) => {
    const part = Math.min(left, delta < 0 ? batch.qty_remaining : batch.qty_total - batch.qty_remaining)
    left -= part
    return part > 0 ? { ...batch, qty_remaining: batch.qty_remaining + Math.sign(delta) * part } : batch
  })
  return delta < 0 ? moved : moved.reverse()
}

/** Every change of a quantity goes through here, so the ledger always explains the stock. Returns the row, if there is one. */
export function moveStock(store: Store, sku: string, delta: number, why: Movement): StockFacts | undefined {
  const row = store.stock.get(sku)
  if (!row || row.qty === null || delta === 0) return row
  const qty = row.qty + delta
  const batches = shiftBatches(row.batches, delta)
  writeLedger(store, sku, delta, qty, why)
  return store.stock.put({ ...row, qty, batches, cost_price: averageCost({ batches, cost_price: row.cost_price }) })
}

/** A purchase arrives. */
export function receiveBatch(
  store: Store,
  sku: string,
  purchase: { qty: number; unit_cost: number | null } & Partial<Omit<StockBatch, 'unit_cost'>>,
  why: Movement,
): StockFacts | undefined {
  const row = store.stock.get(sku)
  if (!row) return undefined
  const { qty, unit_cost, ...more } = purchase
  const total = (row.qty ?? 0) + qty
  const id = writeLedger(store, sku, qty, total, why)
  if (unit_cost === null) return store.stock.put({ ...row, qty: total })
  const batch: StockBatch = {
    currency: 'UAH',
    exchange_rate: null,
    notes: null,
    expires_at: null,
    lot_code: null,
    ...more,
    id,
    purchased_at: why.at,
    qty_total: qty,
    qty_remaining: qty,
    unit_cost,
  }
  // What was bought long ago and is used up tells nothing any more.
  const batches = [...row.batches.filter((one) => one.qty_remaining > 0).slice(-11), batch]
  return store.stock.put({ ...row, qty: total, batches, cost_price: averageCost({ batches, cost_price: unit_cost }) })
}

function writeLedger(
  store: Store,
  sku: string,
  delta: number,
  qty_after: number,
  { at, source, note = '', order }: Movement,
) {
  const id = store.ledger.nextId()
  store.ledger.put({ id, sku, source, delta, qty_after, created_at: at, note, ...order })
  return id
}
