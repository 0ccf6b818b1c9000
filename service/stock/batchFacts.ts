import { roundedRate, sumOf } from '../core/money'

/** One purchase of one article. */
export interface StockBatch {
  id: number
  purchased_at: string
  qty_total: number
  qty_remaining: number
  /** Hryvnias, whatever the currency of the purchase; null while nobody knows it. */
  unit_cost: number | null
  currency: string
  exchange_rate: number | null
  notes: string | null
  expires_at: string | null
  lot_code: string | null
  /** The row's cost when it came. */
  cost_before?: number | null
  /** The supplier's receipt that brought it. */
  receipt_id?: number
  /** No purchase: it tells of pieces that lay there already. One that never held any tells what sold ones have cost. */
  was_there?: boolean
  /** Pieces that it still had when the stock was spread over new batches. */
  superseded?: number
}

/** Pieces that left a batch; below 0, that came back to it. */
export interface BatchPart {
  batch: number
  qty: number
}

export const neverHeld = ({ qty_total }: StockBatch) => qty_total === 0
export const activeBatches = (batches: readonly StockBatch[]) => batches.filter((batch) => batch.qty_remaining > 0)
export const piecesIn = (batches: readonly StockBatch[]) => batches.reduce((sum, one) => sum + one.qty_remaining, 0)
export const pricedBatches = (batches: readonly StockBatch[]) =>
  activeBatches(batches).filter((batch) => batch.unit_cost !== null)
export const valueIn = (batches: readonly StockBatch[]) =>
  batches.reduce((sum, batch) => sum + batch.qty_remaining * (batch.unit_cost ?? 0), 0)

/** Of the pieces that are left; null when no batch with a cost has any. */
export function averageCost(batches: readonly StockBatch[]): number | null {
  const priced = pricedBatches(batches)
  return priced.length > 0 ? roundedRate(valueIn(priced) / piecesIn(priced)) : null
}

export const isExpired = ({ expires_at }: StockBatch, today: string) => expires_at !== null && expires_at < today

/** Given where dates count: what has expired is sold last, and thrown away first. */
interface ByExpiry {
  today: string
  isSold: boolean
}
/** The oldest first. With dates: what has none, then what expires first. */
function inOrderOfLeaving(batches: readonly StockBatch[], byExpiry?: ByExpiry): StockBatch[] {
  const oldestFirst = activeBatches(batches).sort((a, b) => a.purchased_at.localeCompare(b.purchased_at) || a.id - b.id)
  if (!byExpiry) return oldestFirst
  const { today, isSold } = byExpiry
  const rank = (batch: StockBatch) => `${isExpired(batch, today) === isSold ? 1 : 0}${batch.expires_at ?? ''}`
  return oldestFirst.sort((a, b) => rank(a).localeCompare(rank(b)))
}

export const piecesOf = (parts: readonly BatchPart[]) => sumOf(parts, ({ qty }) => qty)

/** Where so many pieces come from; fewer when the batches don't hold them all. */
export function partsToTake(batches: readonly StockBatch[], qty: number, byExpiry?: ByExpiry) {
  const parts: BatchPart[] = []
  let left = qty
  for (const batch of inOrderOfLeaving(batches, byExpiry)) {
    if (left <= 0) break
    const taken = Math.min(left, batch.qty_remaining)
    parts.push({ batch: batch.id, qty: taken })
    left -= taken
  }
  return parts
}

/** Where so many of the `held` pieces go back to: those taken last return first. */
export function partsToGiveBack(held: readonly BatchPart[], qty: number): BatchPart[] {
  const parts: BatchPart[] = []
  let left = qty
  for (const part of [...held].reverse()) {
    if (left <= 0) break
    const given = Math.min(left, part.qty)
    parts.push({ batch: part.batch, qty: -given })
    left -= given
  }
  return parts
}

/** One part for each batch that is still owed pieces. */
export function netParts(parts: readonly BatchPart[]): BatchPart[] {
  const byBatch = new Map<number, number>()
  for (const { batch, qty } of parts) byBatch.set(batch, (byBatch.get(batch) ?? 0) + qty)
  return [...byBatch].map(([batch, qty]) => ({ batch, qty })).filter(({ qty }) => qty > 0)
}

/** Of one of these pieces; null as soon as one batch has no cost. */
export function costOfParts(batches: readonly StockBatch[], parts: readonly BatchPart[]): number | null {
  let [sum, pieces] = [0, 0]
  for (const { batch, qty } of parts) {
    const cost = batches.find(({ id }) => id === batch)?.unit_cost ?? null
    if (cost === null) return null
    sum += cost * qty
    pieces += qty
  }
  return pieces > 0 ? roundedRate(sum / pieces) : null
}

export const withParts = (batches: readonly StockBatch[], parts: readonly BatchPart[]): StockBatch[] =>
  batches.map((batch) => {
    const part = parts.find((one) => one.batch === batch.id)
    if (!part) return batch
    const qty_remaining = batch.qty_remaining - part.qty
    return { ...batch, qty_remaining, qty_total: Math.max(batch.qty_total, qty_remaining) }
  })
