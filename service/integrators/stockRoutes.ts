import { z } from 'zod'
import { normKey } from '@/core/format'
import { isNoSkuKey, skuOrName } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field, type Input, problemOf } from '../core/fields'
import { attempt } from '../core/refusal'
import { MOST_PIECES } from '../stock/asked'
import { articleNow, articleReader, asSeen, cardsOf } from '../stock/cardFacts'
import { enterCost } from '../stock/costFacts'
import { isStockShared, qtyOnShelf } from '../stock/places'
import {
  isLeftToMarketplaces,
  KIT_QTY_TEXT,
  kitBehind,
  rowNow,
  rowOf,
  type StockFacts,
  setRowQty,
  visibleRows,
} from '../stock/stockFacts'
import { fail, keyRoute } from './keyRoute'
import { PAGE, pageOf, shownTime, sinceField } from './pages'
import { CHANGED_COST, CHANGED_STOCK, dataRecord, type FailedRow, pageRecord, STOCK_ROW } from './records'

const MOST_ROWS = 500

/** Articles with commas between them, in the form that links the listings of one article. */
export function askedSkus(list: string | undefined, most: number): ReadonlySet<string> | undefined {
  if (list === undefined) return undefined
  const skus = list.split(',').map(normKey).filter(Boolean)
  if (skus.length > most) fail(422, 'validation_error', `Забагато артикулів: до ${most}`)
  return new Set(skus)
}
export const SKUS = field.text(60_000).optional()

const failed = (sku: string, code: string, message: string): FailedRow => ({
  sku: normKey(sku),
  ok: false,
  error: { code, message },
})
const notFound = (sku: string) => failed(sku, 'sku_not_found', 'Артикула немає ні на Складі, ні на картках товарів')
const unfit = (sku: string, message: string) => failed(sku, 'validation_error', message)
/** Else the same pieces would stand in both rows. */
const joined = (sku: string, now: string) => unfit(sku, `${sku} тепер рахується як ${now}: запишіть залишок туди`)

/**
 * An accounting program may write an article with Cyrillic letters that look Latin, and knows the answer by its own
 * spelling. Goods that its list names themselves are not meant by another row.
 */
function forEachMeant<Row extends { sku: string }, Answer>(
  store: Store,
  rows: readonly Row[],
  change: (row: Row) => Answer,
) {
  const readArticle = articleReader(store, asSeen)
  const named = new Set(rows.map(({ sku }) => normKey(sku)))
  return rows.map((row) => {
    const meant = readArticle(row.sku)
    return { ...change(named.has(normKey(meant)) ? row : { ...row, sku: meant }), sku: normKey(row.sku) }
  })
}

/** One row that doesn't fit must not stop the others, so what a number may be is looked at row by row. */
const anyNumber = field.number(-1e15, 1e15).catch(Number.NaN).nullish()
const anySku = field.text().default('')
const STOCK_CHANGE = { sku: anySku, qty: anyNumber, delta: anyNumber, note: field.cut(200) }

function changeRow(store: Store, { sku, qty, delta, note }: Input<typeof STOCK_CHANGE>, at: string) {
  const given = qty ?? delta
  if (typeof given !== 'number' || ((qty ?? null) === null) === ((delta ?? null) === null))
    return unfit(sku, 'Вкажіть або qty, або delta')
  const problem = problemOf(field.whole(typeof qty === 'number' ? 0 : -MOST_PIECES, MOST_PIECES), given)
  if (problem) return unfit(sku, problem)
  const row = rowOf(store, sku)
  const now = articleNow(store, sku)
  if (!row && now !== sku) return joined(sku, now)
  if (!row || isNoSkuKey(row.id)) return notFound(sku)
  if (isLeftToMarketplaces(store, row)) return unfit(sku, 'Товар приховано в Kordyx: його залишок веде майданчик')
  if (kitBehind(store, row.id)) return unfit(sku, `${row.id} — ${KIT_QTY_TEXT}`)
  if (typeof qty !== 'number' && row.qty === null)
    return unfit(sku, 'Склад не веде цей товар — спершу вкажіть кількість через qty')
  const old_qty = qtyOnShelf(store, row)
  const wanted = qty ?? (old_qty ?? 0) + given
  // What is owed to orders already (a quantity below 0) is no reason to add pieces that nobody has.
  const new_qty = Math.max(wanted, Math.min(0, old_qty ?? 0))
  // The row may show a marketplace's number, which is none of the program's.
  const changed = new_qty !== old_qty || new_qty !== row.qty
  if (changed && now !== sku) return joined(row.id, now)
  if (changed) {
    setRowQty(store, row, new_qty, { at, source: 'api', note })
    logAction(store, 'stock', `${skuOrName(row.id, row)}: залишок ${old_qty ?? '—'} → ${new_qty} шт`, at)
  }
  return { sku: normKey(row.id), ok: true as const, changed, old_qty, new_qty, clamped: wanted < new_qty }
}

const currency = field.text(10).optional()
const COST_CHANGE = { sku: anySku, cost: anyNumber, currency }

function changeCost(store: Store, { sku, cost }: Input<typeof COST_CHANGE>, at: string) {
  // A list that still holds the earlier article, without a cost, must not take that of the goods away.
  const row = cost ? rowNow(store, sku) : rowOf(store, sku)
  if (!row || isNoSkuKey(row.id)) return notFound(sku)
  if (cost === undefined) return unfit(sku, 'Вкажіть cost, а щоб прибрати собівартість — null')
  const problem = problemOf(field.amount(), cost ?? 0)
  if (problem) return unfit(sku, problem)
  const { done, refusal } = attempt(() => ({ cost: enterCost(store, row, cost, at) }))
  if (!done) return unfit(sku, refusal ?? '')
  return { sku: normKey(row.id), ok: true as const, cost: done.cost, synced_listings: cardsOf(store, row.id).length }
}

export default [
  keyRoute(
    'GET /api/v1/stock',
    {
      summary: 'Залишки Складу',
      query: { sku: SKUS, updated_since: sinceField(), ...PAGE },
      answers: pageRecord(STOCK_ROW).extend({ shared_stock: z.boolean() }),
    },
    ({ store, query }) => {
      const { updated_since = '' } = query
      const asked = askedSkus(query.sku, MOST_ROWS)
      const changedAt = ({ id }: StockFacts) => store.stock.writtenAt(id)
      const rows = visibleRows(store).filter(
        (row) => !isNoSkuKey(row.id) && (!asked || asked.has(normKey(row.id))) && changedAt(row) >= updated_since,
      )
      const pages = { like: ['', 'stock', ''], positionOf: (row: StockFacts) => [changedAt(row), 'stock', row.id] }
      const { items, next_cursor } = pageOf(rows, query, pages)
      const data = items.map((row) => ({
        sku: normKey(row.id),
        qty: qtyOnShelf(store, row),
        name: row.name,
        cost_price: row.cost_price,
        updated_at: shownTime(changedAt(row)),
      }))
      return { data, shared_stock: isStockShared(store), next_cursor }
    },
  ),

  keyRoute(
    'POST /api/v1/stock',
    {
      summary: 'Записати залишки',
      body: { items: field.list(field.object(STOCK_CHANGE), MOST_ROWS) },
      answers: dataRecord(CHANGED_STOCK.array()).extend({
        shared_stock: z.boolean(),
        marketplaces_pushed: z.boolean(),
        message: z.string(),
      }),
      steeredBy: ({ body }) => body.items.map(({ note }) => note),
    },
    ({ store, body, at }) => {
      const data = forEachMeant(store, body.items, (row) => changeRow(store, row, at))
      const changed = data.filter((row) => row.ok && row.changed).length
      const shared_stock = isStockShared(store)
      const marketplaces_pushed = shared_stock && changed > 0
      const told = changed > 0 ? 'Залишки записано.' : 'Залишки не змінилися.'
      const message = marketplaces_pushed ? `${told} На майданчики йдуть у фоні (${changed} артикулів).` : told
      return { data, shared_stock, marketplaces_pushed, message }
    },
  ),

  keyRoute(
    'POST /api/v1/cost',
    {
      summary: 'Записати собівартість одиниці, у гривнях',
      body: { items: field.list(field.object(COST_CHANGE), MOST_ROWS), currency },
      answers: dataRecord(CHANGED_COST.array()),
    },
    ({ store, body, at }) => {
      const named = [body, ...body.items].flatMap((one) => one.currency || [])
      if (named.some((one) => one.toUpperCase() !== 'UAH'))
        fail(422, 'currency_not_supported', 'Собівартість приймається лише в гривнях (UAH)')
      return { data: forEachMeant(store, body.items, (row) => changeCost(store, row, at)) }
    },
  ),
]
