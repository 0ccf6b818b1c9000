import { hiddenFieldsOf, mayUseShop } from '@/core/access'
import { normKey } from '@/core/format'
import type { SalesHistoryRecord, StockLedgerEntry } from '@/stock/stock'
import { isWithin, kyivDay, spanOf } from '../core/days'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { route } from '../core/route'
import { isSale } from '../orders/orderEconomics'
import { askedRow } from './asked'
import { articleNow, shopNameOf } from './cardFacts'

/** What one order bought of an article. */
interface Sale {
  date: string
  shop_id: number
  marketplace: string
  qty: number
  revenue: number
}

function groupsOf<Key>(sales: readonly Sale[], keyOf: (sale: Sale) => Key): [first: Sale, all: Sale[]][] {
  const groups = new Map<Key, [Sale, Sale[]]>()
  for (const sale of sales) {
    const group = groups.get(keyOf(sale)) ?? [sale, []]
    group[1].push(sale)
    groups.set(keyOf(sale), group)
  }
  return [...groups.values()]
}
const piecesOf = (sales: readonly Sale[]) => sales.reduce((sum, { qty }) => sum + qty, 0)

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
    ({ store, user, now, params, query }): SalesHistoryRecord => {
      const key = normKey(askedRow(store, params.sku).id)
      const span = spanOf(undefined, query.window_days, now)
      const isMeant = ({ sku }: { sku: string }) => [sku, articleNow(store, sku)].some((one) => normKey(one) === key)
      const sales = store.order.all().flatMap((order): Sale[] => {
        const { date_created, shop_id, marketplace } = order
        const lines = isWithin(date_created, span) ? order.lines.filter(isMeant) : []
        if (lines.length === 0 || !isSale(order) || !mayUseShop(user, shop_id)) return []
        const qty = lines.reduce((sum, line) => sum + line.quantity, 0)
        const revenue = lines.reduce((sum, line) => sum + line.price * line.quantity, 0)
        return [{ date: kyivDay(date_created), shop_id, marketplace, qty, revenue }]
      })
      const revenueOf = (some: readonly Sale[]) =>
        hiddenFieldsOf(user).has('revenue') ? undefined : sumOf(some, ({ revenue }) => revenue)
      const figuresOf = (first: Sale, some: readonly Sale[]) => ({
        shop_name: shopNameOf(store, first),
        qty: piecesOf(some),
        revenue: revenueOf(some),
      })
      const by_shop = groupsOf(sales, (sale) => sale.shop_id)
        .map(([first, all]) => ({ shop_id: first.shop_id, orders: all.length, ...figuresOf(first, all) }))
        .sort((a, b) => b.qty - a.qty)
      const daily = groupsOf(sales, (sale) => sale.date).map(([{ date }, ofDay]) => ({
        date,
        total_qty: piecesOf(ofDay),
        total_revenue: revenueOf(ofDay),
        entries: groupsOf(ofDay, (sale) => `${sale.shop_id} ${sale.marketplace}`).map(([first, all]) => ({
          marketplace: first.marketplace,
          orders_count: all.length,
          ...figuresOf(first, all),
        })),
      }))
      return {
        summary: { total_qty: piecesOf(sales), total_revenue: revenueOf(sales), orders_count: sales.length, by_shop },
        daily: daily.sort((a, b) => b.date.localeCompare(a.date)),
      }
    },
  ),
]
