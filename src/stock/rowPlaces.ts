import type { MasterStockRecord } from './stock'

/** Whoever works through the rows is at the next one by then. */
const AT_WORK_MS = 60_000
let changedAt = Number.NEGATIVE_INFINITY

/** A row is changed where it stands. The press tells it: what is sent later may come after other rows have been asked for. */
export function holdRows() {
  changedAt = Date.now()
}
/** Other rows are asked for, or another order of them. */
export function releaseRows() {
  changedAt = Number.NEGATIVE_INFINITY
}

/**
 * A new quantity sorts a row elsewhere, or takes it out of the filter. While somebody changes one row after another, all
 * stay in their places: the next press on "−" would take a piece off the goods that came under the pointer.
 */
export function rowsInPlace(before: readonly MasterStockRecord[], now: readonly MasterStockRecord[]) {
  if (Date.now() - changedAt > AT_WORK_MS) return now
  // Of those that have left the list nobody tells the quantity: whichever is typed there is a new one.
  const left = before.map((row) => ({ ...row, qty: null }))
  return [...new Map([...left, ...now].map((row) => [row.sku, row])).values()]
}
