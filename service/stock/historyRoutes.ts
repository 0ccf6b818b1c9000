import { hiddenFieldsOf, mayUseShop } from '@/core/access'
import { normKey } from '@/core/format'
import type { SalesHistoryRecord, StockLedgerEntry } from '@/stock/stock'
import { field } from '../core/fields'
import { route } from '../core/route'
import { lastDays, permittedLines } from '../finance/reportScope'
import type { SoldLine } from '../finance/soldLines'
import { groupBy, sumLines } from '../finance/sums'
import { askedRow } from './asked'
import { articleNow, shopNameOf } from './cardFacts'

export default [
  /** The newest first. An order of a ФОП that is closed to this person shows its movement and nothing more. */
  route(
    'GET /api/master-stock/:sku/ledger',
    { right: 'stock', query: { limit: field.whole(1, 1_000).default(200) } },
    ({ store, user, params, query }): { items: StockLedgerEntry[] } => ({
      items: [...store.ledger.where('sku', askedRow(store, params.sku).id)]
        .sort((a, b) => b.id - a.id)
        .slice(0, query.limit)
        .map(
          ({ id, source, delta, qty_after, created_at, note, shop_id, marketplace, order_id, customer, had_ttn }) => ({
            id,
            source,
            delta,
            qty_after,
            created_at,
            note: note || null,
            marketplace,
            had_ttn,
            ...(shop_id &&
              mayUseShop(user, shop_id) && { order_id, customer, shop_name: shopNameOf(store, { shop_id }) }),
          }),
        ),
    }),
  ),
  route(
    'GET /api/master-stock/:sku/sales-history',
    { right: 'stock', query: { window_days: field.whole(1, 3_650).default(30) } },
    (call): SalesHistoryRecord => {
      const { store } = call
      const key = normKey(articleNow(store, askedRow(store, call.params.sku).id))
      const sales = permittedLines(call, lastDays(call.query.window_days, call.now)).filter(
        ({ article, is_refusal }) => !is_refusal && article === key,
      )
      const isRevenueHidden = hiddenFieldsOf(call.user).has('revenue')
      const figuresOf = (some: readonly SoldLine[]) => {
        const { orders, quantity, revenue } = sumLines(some)
        return { orders, qty: quantity, revenue: isRevenueHidden ? undefined : revenue }
      }
      const by_shop = [...groupBy(sales, ({ shop_id }) => shop_id)]
        .map(([shop_id, some]) => ({ shop_id, shop_name: shopNameOf(store, { shop_id }), ...figuresOf(some) }))
        .sort((a, b) => b.qty - a.qty)
      const daily = [...groupBy(sales, ({ day }) => day)].map(([date, ofDay]) => {
        const { qty, revenue } = figuresOf(ofDay)
        const entries = [...groupBy(ofDay, (line) => `${line.shop_id} ${line.marketplace}`).values()].map((some) => {
          const { orders: orders_count, ...figures } = figuresOf(some)
          return { marketplace: some[0].marketplace, shop_name: shopNameOf(store, some[0]), orders_count, ...figures }
        })
        return { date, total_qty: qty, total_revenue: revenue, entries }
      })
      const { orders, qty, revenue } = figuresOf(sales)
      return {
        summary: { total_qty: qty, total_revenue: revenue, orders_count: orders, by_shop },
        daily: daily.sort((a, b) => b.date.localeCompare(a.date)),
      }
    },
  ),
]
