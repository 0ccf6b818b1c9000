import type { PurchasesCsvPreview, PurchasesCsvResult } from '@/stock/stock'
import { isNoSkuKey } from '@/stock/stock'
import { placeSizes, sizeReader, sizeTitles } from '../catalogue/fileModels'
import { logAction } from '../core/actionLog'
import { dayStart, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { rounded } from '../core/money'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { readTable } from '../core/tables'
import { MOST_PIECES, pushedTo } from './asked'
import { articleReader, pushErrors } from './cardFacts'
import {
  addsUp,
  type Columns,
  currencyIn,
  isEmptySize,
  type Line,
  numberAt,
  priceAt,
  splitTable,
  textAt,
  withMergedCells,
} from './columns'
import { readProducts, withTotalCost } from './productFile'
import { receiveBatch, setCost } from './purchases'
import { NBU_RATES, purchaseCost, type RatedCurrency } from './rates'
import { KIT_QTY_TEXT, kitBehind, rowNow } from './stockFacts'
import { PRODUCT_TITLES, RETAIL_TITLE, SUPPLIER_PRICE_TITLES } from './titles'

const MOST_MB = 5
const PREVIEW_LINES = 5
/** Those of our template come first; a supplier's invoice has its own. */
const TITLES = {
  sku: [/^sku$/, ...PRODUCT_TITLES.sku, ...PRODUCT_TITLES.barcode],
  name: PRODUCT_TITLES.name,
  size: PRODUCT_TITLES.size,
  color: PRODUCT_TITLES.color,
  qty: [/^qty$/, ...PRODUCT_TITLES.qty],
  currency: [/^(currency|валюта)$/],
  purchased_at: [/^purchased_at$/, /^дата/],
  delivery_cost: [/^delivery_cost$/, /^доставк|(варт|сум|ціна|цена|стоим).*достав/],
  retail: [RETAIL_TITLE],
  unit_cost: [/^unit_cost$/, ...SUPPLIER_PRICE_TITLES],
  notes: [/^notes$/, /^(прим[іе]т|прим[іе]ч|ком+ент)/],
}
const isRated = (currency: string): currency is RatedCurrency => Object.hasOwn(NBU_RATES, currency)

/** "YYYY-MM-DD" or "DD.MM.YYYY"; null for a day that no calendar has. */
function dayOf(text: string): string | null {
  const day = text.replace(/^(\d\d)\.(\d\d)\.(\d{4})$/, '$3-$2-$1')
  const time = /^\d{4}-\d\d-\d\d$/.test(day) ? Date.parse(day) : Number.NaN
  return !Number.isNaN(time) && new Date(time).toISOString().startsWith(day) ? day : null
}

interface ReadingAids {
  header: readonly string[]
  today: string
  readArticle: (sku: string) => string
  readSizes: ReturnType<typeof sizeReader>
}
function readPurchase(
  store: Store,
  line: Line,
  columns: Columns<keyof typeof TITLES>,
  { header, today, readArticle, readSizes }: ReadingAids,
) {
  const article = readArticle(textAt(line, columns.sku))
  const told = {
    name: textAt(line, columns.name),
    size: textAt(line, columns.size),
    color: textAt(line, columns.color),
  }
  const sizes = readSizes(article, told)
  const isUnclear = sizes !== undefined && sizes.length !== 1
  const sku = isUnclear ? article : (sizes?.[0]?.sku ?? article)
  const qty = numberAt(line, columns.qty) ?? 0
  const unit_cost = priceAt(line, columns.unit_cost)
  const toldCurrency = textAt(line, columns.currency)
  const currency = toldCurrency
    ? (currencyIn(toldCurrency) ?? toldCurrency.toUpperCase())
    : (currencyIn(textAt(line, columns.unit_cost)) ?? currencyIn(header[columns.unit_cost ?? -1]) ?? 'UAH')
  const day = dayOf(textAt(line, columns.purchased_at) || today)
  const delivery = textAt(line, columns.delivery_cost) ? numberAt(line, columns.delivery_cost) : 0
  const row = rowNow(store, sku)
  const notes = textAt(line, columns.notes).slice(0, 500) || null
  // The delivery is in the line's currency, and every piece carries its share.
  const cost = purchaseCost(unit_cost + (delivery ?? 0) / qty, isRated(currency) ? currency : 'UAH')
  // Who keeps all purchases in one file sends the earlier ones again with each new one.
  const isKnown = row?.batches.some(
    (batch) =>
      batch.qty_total === qty &&
      // Earlier ones have kept their cost to the kopeck alone.
      rounded(batch.unit_cost ?? 0) === rounded(cost.unit_cost ?? 0) &&
      batch.notes === notes &&
      kyivDay(batch.purchased_at) === day,
  )
  const problems = [
    !sku && 'порожній sku',
    isUnclear && 'не зрозуміло, який це розмір товару',
    sku && !row && !isUnclear && 'такого артикулу немає на складі',
    row && kitBehind(store, row.id) && KIT_QTY_TEXT,
    !(Number.isInteger(qty) && qty > 0 && qty <= MOST_PIECES) && 'qty — ціле число більше 0',
    !(unit_cost > 0) && 'unit_cost — число більше 0',
    !isRated(currency) && `невідома валюта ${currency.slice(0, 10)}`,
    !day && 'дата — YYYY-MM-DD або DD.MM.YYYY',
    day && day > today && 'дата закупівлі ще не настала',
    (delivery === null || delivery < 0) && 'delivery_cost — число від 0',
    isKnown && 'така закупівля вже є; якщо це інша, додайте їй notes',
  ].filter((problem): problem is string => Boolean(problem))
  return {
    row: line.row,
    sku: row?.id ?? sku,
    qty,
    unit_cost,
    currency,
    day: day ?? today,
    cost,
    notes,
    problems,
  }
}
type ReadPurchase = ReturnType<typeof readPurchase>

function receivePurchase(store: Store, line: ReadPurchase, at: string) {
  const { sku, qty, day, cost, notes } = line
  const purchased_at = day === kyivDay(at) ? at : dayStart(day)
  return receiveBatch(
    store,
    sku,
    { qty, ...cost, notes, purchased_at },
    { at, source: 'manual_topup', note: 'Імпорт закупок' },
  )
}

export default [
  route(
    'POST /api/batches/import-csv',
    {
      right: 'stock_edit',
      query: { dry_run: field.flag().default(false) },
      prepare: ({ upload }) => {
        const sent = upload.needFile()
        return sent.bytes.length > MOST_MB * 1024 * 1024
          ? refuse(413, `Файл більший за ${MOST_MB} МБ`)
          : readTable(sent)
      },
    },
    (call) => {
      const { store, now, at, query, prepared } = call
      const { header, lines, columns } = splitTable(prepared, TITLES, sizeTitles(call))
      const missing = (['sku', 'qty', 'unit_cost'] as const).filter((key) => columns[key] === undefined)
      if (missing.length > 0) refuse(400, `У файлі немає колонок: ${missing.join(', ')}`)
      const aids = { header, today: kyivDay(now), readArticle: articleReader(store), readSizes: sizeReader(call) }
      const isBought = (line: Line) => !addsUp(line) && !isEmptySize(header, line, columns.qty)
      const bought = withMergedCells(lines, columns).filter(isBought)
      const purchases = bought.map((line) => readPurchase(store, line, columns, aids))
      const valid = purchases.filter(({ problems }) => problems.length === 0)
      const invalid = purchases.filter(({ problems }) => problems.length > 0)
      if (query.dry_run)
        return {
          total_rows: purchases.length,
          valid: valid.length,
          invalid: invalid.length,
          preview: valid
            .slice(0, PREVIEW_LINES)
            .map(({ row, sku, qty, unit_cost, currency }) => ({ row, sku, qty, unit_cost, currency })),
          errors: invalid.map(({ row, sku, problems }) => ({ row, sku, problems })),
        } satisfies PurchasesCsvPreview

      const failed: PurchasesCsvResult['failed'] = invalid.map(({ row, sku, problems }) => ({
        row,
        sku,
        error: problems.join(', '),
      }))
      const pushed = { prom: 0, rozetka: 0 }
      const steering: string[] = []
      for (const line of valid) {
        const moved = receivePurchase(store, line, at)
        if (!moved) continue
        pushed.prom += pushedTo(moved, 'prom')
        pushed.rozetka += pushedTo(moved, 'rozetka')
        steering.push(moved.row.ttn_name ?? '')
        if (moved.failed.length > 0)
          failed.push({ row: line.row, sku: line.sku, warn_push: pushErrors(store, moved).join(', ') })
      }
      logAction(store, 'stock', `Імпорт закупок: створено партій — ${valid.length}`, at)
      const result: PurchasesCsvResult = { created: valid.length, pushed, failed_count: failed.length, failed }
      return playedAnswer(result, steering.join(' '))
    },
  ),

  route(
    'POST /api/master-stock/costs-file',
    { right: 'stock_edit', prepare: ({ upload }) => readTable(upload.needFile()) },
    (call) => {
      const { store, at, prepared } = call
      const table = splitTable(prepared, PRODUCT_TITLES, sizeTitles(call))
      const columns = withTotalCost(table.lines, table.columns)
      // The cost of all pieces tells that of one only beside their number.
      const tellsCost = columns.cost !== undefined || (columns.cost_total !== undefined && columns.qty !== undefined)
      if (columns.sku === undefined || !tellsCost) refuse(400, 'У файлі потрібні колонки «Артикул» і «Собівартість»')
      const readArticle = articleReader(store)
      const counts = { updated: 0, not_found: 0, skipped: 0 }
      for (const { sku, cost } of placeSizes(call, readProducts(table, columns, false).products)) {
        const row = rowNow(store, readArticle(sku))
        if (cost === null) counts.skipped++
        else if (!row || isNoSkuKey(row.id)) counts.not_found++
        else {
          // An export that comes back unchanged must not level the batches to their average.
          if (cost !== row.cost_price) setCost(store, row.id, cost, at)
          counts.updated++
        }
      }
      logAction(store, 'stock', `Собівартість з файлу: оновлено товарів — ${counts.updated}`, at)
      return counts
    },
  ),
]
