import { parseAmount } from '@/core/format'
import { roundedRate } from '@/core/numbers'
import type { BatchRecord, ExpirySettings, PurchaseCurrency } from './stock'
import { parseWhole } from './typed'

export const isActiveBatch = ({ qty_remaining }: BatchRecord) => qty_remaining > 0
export const usedOf = ({ qty_total, qty_remaining }: BatchRecord) => qty_total - qty_remaining
export const isBoughtAbroad = ({ currency, exchange_rate }: BatchRecord) => currency !== 'UAH' && Boolean(exchange_rate)

/** Once any batch has a date: the active ones without a date, then by date, then the exhausted ones. */
export function inHistoryOrder(batches: readonly BatchRecord[]): readonly BatchRecord[] {
  if (!batches.some(({ expires_at }) => expires_at)) return batches
  const keyOf = (batch: BatchRecord) => (!isActiveBatch(batch) ? '9' : batch.expires_at ? `1${batch.expires_at}` : '0')
  return [...batches].sort((a, b) => keyOf(a).localeCompare(keyOf(b)))
}

/** `average` is that of the pieces whose cost is known; null without any. */
export function batchTotals(batches: readonly BatchRecord[]) {
  const active = batches.filter(isActiveBatch)
  const units = active.reduce((sum, batch) => sum + batch.qty_remaining, 0)
  const priced = active.flatMap(({ unit_cost: cost, qty_remaining: qty }) =>
    typeof cost === 'number' ? { cost, qty } : [],
  )
  const value = priced.reduce((sum, { cost, qty }) => sum + cost * qty, 0)
  const pieces = priced.reduce((sum, { qty }) => sum + qty, 0)
  return { count: active.length, units, average: pieces > 0 ? value / pieces : null }
}

export const typedPieces = (rows: readonly { qty: string }[]) =>
  rows.reduce((sum, { qty }) => sum + (parseWhole(qty) ?? 0), 0)

/** Left out while the rate is unknown: the server then takes its own. */
const rateFor = (currency: PurchaseCurrency, rate: number | undefined) => (currency === 'USD' ? rate : null)

export interface SeedRow {
  qty: string
  cost: string
  currency: PurchaseCurrency
}
export interface SeedBatch {
  qty: number
  unit_cost: number
  currency: PurchaseCurrency
  exchange_rate?: number | null
}
/** The batches that the pieces in stock are spread over, or what is wrong with the rows. */
export function readSeedRows(rows: readonly SeedRow[], inStock: number, rate?: number): SeedBatch[] | string {
  const pieces = typedPieces(rows)
  if (pieces !== inStock) return `Сума по рядках ${pieces} ≠ залишок на складі ${inStock}`
  const batches = rows.map(({ qty, cost, currency }) => ({
    qty: parseWhole(qty) ?? 0,
    unit_cost: parseAmount(cost) ?? 0,
    currency,
    exchange_rate: rateFor(currency, rate),
  }))
  for (const { qty, unit_cost } of batches) {
    if (qty <= 0) return 'У кожному рядку qty > 0'
    if (unit_cost <= 0) return 'У кожному рядку ціна > 0'
  }
  return batches
}

export type DateMode = 'expires_at' | 'manufactured_at'
export interface DatedRow {
  qty: string
  date: string
  lot: string
}
export interface BatchForm extends SeedRow {
  note: string
  dateMode: DateMode
  dates: readonly DatedRow[]
}
type ExpiryRow = { qty: number; lot_code: string | null } & Partial<Record<DateMode, string>>
export interface NewBatch {
  qty: number
  /** In `currency`. */
  cost_price: number | null
  currency: PurchaseCurrency
  exchange_rate?: number | null
  note: string | null
  expiry_rows: ExpiryRow[] | null
}

function readDates({ dates, dateMode }: BatchForm, pieces: number, settings: ExpirySettings): ExpiryRow[] | string {
  const isMade = dateMode === 'manufactured_at'
  if (dates.some(({ date }) => !date))
    return isMade ? 'Вкажіть дату виготовлення' : 'Вкажіть, до якої дати придатний товар'
  if (isMade && !settings.shelf_life_days) return 'Для «Виготовлено» вкажіть типовий термін придатності вище'
  const isSingle = dates.length === 1
  if (!isSingle && typedPieces(dates) !== pieces) return `Сума по датах ${typedPieces(dates)} ≠ ${pieces} шт`
  return dates.map(({ qty, date, lot }) => ({
    qty: isSingle ? pieces : (parseWhole(qty) ?? 0),
    [dateMode]: date,
    lot_code: lot.trim() || null,
  }))
}

/**
 * A batch; without a quantity only the article's cost, in hryvnias; or what is wrong with the form. Whoever sees no costs
 * may not know this one: the server then takes the present one.
 */
export function readBatchForm(
  form: BatchForm,
  settings: ExpirySettings | undefined,
  rate?: number,
  seesCosts = true,
): { batch: NewBatch } | { cost: number } | string {
  const qty = parseWhole(form.qty)
  const cost = parseAmount(form.cost) || null
  if (!qty) {
    if (!cost) return 'Введи кількість або собівартість'
    const isOfBatch = form.note.trim() || (settings?.track_expiry && form.dates.some(({ date, lot }) => date || lot))
    // Else the cost of all earlier batches would change, and the rest of the form would go.
    if (isOfBatch) return 'Введи кількість: нотатка й термін зберігаються разом із партією'
    if (form.currency === 'UAH') return { cost: roundedRate(cost) }
    return rate ? { cost: roundedRate(cost * rate) } : 'Курс НБУ ще не відомий — зачекайте або вкажіть суму в гривнях'
  }
  if (qty > 0 && !settings)
    return 'Ще не відомо, чи потрібен термін придатності — зачекайте або оновіть налаштування термінів'
  if (qty > 0 && !cost && !settings?.track_expiry && seesCosts) return 'Для надходження потрібна собівартість'
  const expiry_rows = qty > 0 && settings?.track_expiry ? readDates(form, qty, settings) : null
  if (typeof expiry_rows === 'string') return expiry_rows
  const { currency, note } = form
  const terms = { cost_price: qty > 0 ? cost : null, currency, exchange_rate: rateFor(currency, rate) }
  return { batch: { qty, ...terms, note: note.trim() || null, expiry_rows } }
}

export function writeOffProblem(qty: number | null, { qty_remaining }: BatchRecord): string | null {
  if (qty === null || qty <= 0) return 'Невірна кількість'
  return qty > qty_remaining ? `У партії лише ${qty_remaining} шт` : null
}
