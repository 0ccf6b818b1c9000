/*
 * Lets outside programs read and write a seller's stock with an API key. The routes are public to
 * the session check, so each method first calls openedByKey, which finds the account's store and
 * makes the key the acting party in the log. Reading gives pages in SKU order, with a cursor that
 * names the last SKU given. Writing takes a batch and answers for each row separately, so one bad
 * row does not stop the others. The same list of methods feeds both the router and the API
 * description.
 */
import { detailText } from '@/core/api/failures'
import { normKey } from '@/core/format'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field, type Input } from '../core/fields'
import { type PublicCall, refuse, route } from '../core/route'
import { MOST_PIECES } from '../stock/asked'
import { isStockShared, KIT_QTY_TEXT, kitBehind, rowOf, setRowQty, visibleRows } from '../stock/stockFacts'
import { actAsProgram, sentKey } from './keyFacts'
import { openApiRoute } from './openApi'

/**
 * One limit serves three places: SKUs in a filter, rows on a page and rows in a written batch.
 */
const MOST_ROWS = 500

/** Integrators get every error as `{error: {code, message}}`. */
function errorBody(status: number, detail: unknown) {
  // A refusal that already carries a code passes through as it is. Others get a code from their
  // status, so the plain text about too many SKUs, sent with 422, becomes `validation_error`.
  if (typeof detail === 'object' && detail !== null && 'code' in detail) return { error: detail }
  return { error: { code: status < 500 ? 'validation_error' : 'internal_error', message: detailText({ detail }) } }
}
const BY_KEY = { right: 'public', errorBody } as const

/**
 * The store comes out of the key, so no method can reach data before this has run. A code that
 * opens but whose key record is gone gets the same 401 as an unknown one.
 */
function openedByKey({ headers, openCode, at }: PublicCall) {
  const sent = sentKey(headers)
  if (!sent) refuse(401, { code: 'unauthorized', message: 'Передайте ключ у заголовку Authorization: Bearer' })
  const opened = openCode('apiKey', sent)
  const key = opened?.store.apiKey.get(opened.target)
  if (!opened || !key) return refuse(401, { code: 'invalid_key', message: 'Ключ невірний або відкликаний' })
  opened.store.apiKey.put({ ...key, last_used_at: at })
  actAsProgram(opened.store, `API «${key.name}»`)
  return { ...opened, key }
}

const CURSOR_MARK = 'after:'
const cursorAfter = (sku: string) => Buffer.from(CURSOR_MARK + sku).toString('base64url')
/**
 * No cursor gives an empty string, which sorts before every SKU, so reading starts at the first
 * row. Otherwise the mark must be there: `after:AB1` in base64url gives back `AB1`, and text
 * without the mark is refused.
 */
function skuOfCursor(cursor: string | undefined): string {
  if (!cursor) return ''
  const text = Buffer.from(cursor, 'base64url').toString()
  if (!text.startsWith(CURSOR_MARK)) refuse(422, { code: 'invalid_cursor', message: 'Некоректний cursor' })
  return text.slice(CURSOR_MARK.length)
}

const STOCK_ROW = {
  sku: field.text(),
  qty: field.whole(0, MOST_PIECES).nullish(),
  delta: field.whole(-MOST_PIECES, MOST_PIECES).nullish(),
  note: field.cut(200),
}

/**
 * Failures are returned as the row's result and not thrown, so the rest of the batch goes on.
 */
function writeRow(store: Store, { sku, qty = null, delta = null, note }: Input<typeof STOCK_ROW>, at: string) {
  const failed = (code: string, message: string) => ({ sku, ok: false, changed: false, error: { code, message } })
  // Exactly one of the two must be given. A `qty` of 0 counts as given, since only null means
  // absent.
  if ((qty === null) === (delta === null)) return failed('validation_error', 'Вкажіть або qty, або delta')
  const row = rowOf(store, sku)
  if (!row) return failed('sku_not_found', 'Артикула немає ні на Складі, ні на картках товарів')
  if (kitBehind(store, row.id)) return failed('validation_error', `${row.id} — ${KIT_QTY_TEXT}`)
  // With 3 in stock, a `delta` of -5 wants -2, so 0 is stored and `clamped` is true. An unset
  // quantity counts as 0 for a `delta`.
  const wanted = qty ?? (row.qty ?? 0) + (delta ?? 0)
  const new_qty = Math.max(0, wanted)
  // The comparison is with the stored value, so setting 0 where no quantity was set is still a
  // change and is logged.
  const changed = new_qty !== row.qty
  if (changed) {
    setRowQty(store, row, new_qty, { at, source: 'api', note })
    logAction(store, 'stock', `${row.id}: залишок ${row.qty ?? '—'} → ${new_qty} шт`, at)
  }
  return { sku: normKey(row.id), ok: true, changed, old_qty: row.qty, new_qty, clamped: wanted < 0 }
}

const METHODS = [
  route('GET /api/v1/me', BY_KEY, (call) => {
    const { store, account, key } = openedByKey(call)
    const owner = call.common.account.get(account)
    return {
      account: { id: account, email: owner?.email, name: owner?.full_name },
      key: { id: key.id, name: key.name, scopes: key.scopes === 'write' ? ['read', 'write'] : ['read'] },
      shared_stock: isStockShared(store),
      shops_count: store.shop.all().length,
    }
  }),

  route(
    'GET /api/v1/stock',
    {
      ...BY_KEY,
      query: {
        sku: field.text(16_000).optional(),
        updated_since: field.time().optional(),
        limit: field.whole(1, MOST_ROWS).default(50),
        cursor: field.text(1_000).optional(),
      },
    },
    (call) => {
      const { store } = openedByKey(call)
      const { sku, updated_since, limit, cursor } = call.query
      const asked = sku?.split(',').map(normKey)
      if (asked && asked.length > MOST_ROWS) refuse(422, `Забагато артикулів: до ${MOST_ROWS}`)
      const after = skuOfCursor(cursor)
      // Times are compared as text here and in the `updated_since` filter. A SKU without moves has
      // null, read as an empty string, so it drops out once `updated_since` is given.
      const lastMove = (id: string) =>
        store.ledger
          .where('sku', id)
          .map(({ created_at }) => created_at)
          .sort()
          .at(-1)
      const rows = visibleRows(store)
        .map(({ id, qty, name, cost_price }) => ({
          sku: normKey(id),
          qty,
          name,
          cost_price,
          updated_at: lastMove(id) ?? null,
        }))
        .filter((row) => row.sku > after && (!asked || asked.includes(row.sku)))
        .filter((row) => (row.updated_at ?? '') >= (updated_since ?? ''))
        .sort((one, other) => (one.sku < other.sku ? -1 : 1))
      const data = rows.slice(0, limit)
      // A cursor is given only if rows remain: with a limit of 50, 51 rows give the SKU of the
      // 50th, while exactly 50 give null. The sort must come before the cut, or the next page
      // would skip rows.
      const last = rows.length > limit ? data.at(-1) : undefined
      return { data, shared_stock: isStockShared(store), next_cursor: last ? cursorAfter(last.sku) : null }
    },
  ),

  route(
    'POST /api/v1/stock',
    { ...BY_KEY, body: { items: field.list(field.object(STOCK_ROW), MOST_ROWS) } },
    (call) => {
      const { store, key } = openedByKey(call)
      if (key.scopes !== 'write') refuse(403, { code: 'read_only_key', message: 'Цей ключ лише для читання' })
      // Rows are written in the order sent, and each looks its SKU up anew.
      const data = call.body.items.map((row) => writeRow(store, row, call.at))
      const changed = data.filter((row) => row.changed).length
      const shared_stock = isStockShared(store)
      // This follows from the sharing switch and the number of changed rows, not from any
      // marketplace's reply.
      const marketplaces_pushed = shared_stock && changed > 0
      const told = changed > 0 ? 'Залишки записано.' : 'Залишки не змінилися.'
      const message = marketplaces_pushed ? `${told} На майданчики йдуть у фоні (${changed} артикулів).` : told
      return { data, shared_stock, marketplaces_pushed, message }
    },
  ),
]

export default [...METHODS, openApiRoute(METHODS)]
