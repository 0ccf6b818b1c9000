import { type MasterStockRecord, withQty } from './stock'

/** Whoever works through the rows is at the next one by then. */
const AT_WORK_MS = 60_000
let changedAt = Number.NEGATIVE_INFINITY
/** What the rows have been given since. */
const saved = new Map<string, number>()

/** A row is changed where it stands. The press tells it: what is sent later may come after other rows have been asked for. */
export function holdRows() {
  changedAt = Date.now()
}
export function noteSavedQty(sku: string, qty: number | undefined) {
  if (qty !== undefined) saved.set(sku, qty)
}
/** Other rows are asked for, or another order of them. */
export function releaseRows() {
  changedAt = Number.NEGATIVE_INFINITY
  saved.clear()
}

/**
 * A new quantity sorts a row elsewhere, or takes it out of the filter. While somebody changes one row after another, all
 * stay in their places: the next press on "−" would take a piece off the goods that came under the pointer.
 */
export function rowsInPlace(before: readonly MasterStockRecord[], now: readonly MasterStockRecord[]) {
  if (Date.now() - changedAt > AT_WORK_MS) return now
  // The list tells no more of those that have left it: whoever counts goods still sees what was typed there, and any slip.
  const left = before.map((row) => withQty(row, saved.get(row.sku) ?? null))
  return [...new Map([...left, ...now].map((row) => [row.sku, row])).values()]
}
