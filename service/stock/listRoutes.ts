import { maySeeCosts, mayUseShop } from '@/core/access'
import { MARKET_KEYS } from '@/core/vocab/channels'
import {
  DISCOUNT_ENDING_DAYS,
  isNoSkuKey,
  NO_CATEGORY,
  ownSku,
  type SellableItem,
  STOCK_FILTER_KEYS,
  STOCK_SORT_KEYS,
  type StockFilterKey,
  type StockListResponse,
  type StockSortKey,
  type StockTotals,
} from '@/stock/stock'
import { file } from '../core/answers'
import { csv } from '../core/csv'
import { kyivDay, MINUTE } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { rememberingLast } from '../core/remembered'
import { type RouteCall, route } from '../core/route'
import { scarcestSupply } from '../finance/supply'
import { cardPrice, cardsOf, isOnOrder } from './cardFacts'
import { goodsToSell, isInStock, isPresent, rowFinder } from './goodsToSell'
import { dailyPace } from './pace'
import { isStockShared, shelfOf } from './places'
import { newGoods, type RowFigures, rowFigures, rowRecord } from './rowViews'
import { kitBehind, type StockFacts, visibleRows } from './stockFacts'

const hasNoCost = ({ row, costs }: RowFigures) => costs?.cost_price === null && !isNoSkuKey(row.id)
const cardAt = ({ cards }: RowFigures, marketplace: string) => cards.find((card) => card.marketplace === marketplace)
/** 0: it has none there. */
function priceAt(one: RowFigures, marketplace: string, now: Date): number {
  const card = cardAt(one, marketplace)
  return card ? cardPrice(card, now).price : 0
}

const FILTERS: Record<StockFilterKey, (one: RowFigures) => boolean> = {
  all: () => true,
  available: isInStock,
  out_of_stock: (one) => !isInStock(one),
  low: (one) => one.is_low,
  dead: (one) => one.is_dead,
  no_cost: (one) => hasNoCost(one) && isInStock(one),
  no_discount: (one) => isInStock(one) && one.lacks_discount,
  disc_ending: ({ qty, discount_days_to_expire: days }) =>
    (qty ?? 0) > 0 && days !== null && days <= DISCOUNT_ENDING_DAYS,
  expired: ({ expiry }) => expiry.expired_qty > 0,
  expiring: ({ expiry }) => expiry.expiring_qty > 0,
  unknown_qty: ({ row }) => row.qty === null,
}

const alphabet = new Intl.Collator('uk', { numeric: true })
const bySku = ({ row: a }: RowFigures, { row: b }: RowFigures) =>
  Number(isNoSkuKey(a.id)) - Number(isNoSkuKey(b.id)) || alphabet.compare(a.id, b.id)
const SORTS: Record<StockSortKey, typeof bySku> = {
  sku: bySku,
  name: (a, b) => alphabet.compare(a.row.name, b.row.name),
  qty: (a, b) => (a.qty ?? 0) - (b.qty ?? 0),
  stock_value: (a, b) => (a.costs?.stock_value ?? 0) - (b.costs?.stock_value ?? 0),
}

const rememberedStock = rememberingLast((store, user: RouteCall['user'], minute: number) => {
  const now = new Date(minute * MINUTE)
  const seesShop = (shop?: number | null) => shop == null || mayUseShop(user, shop)
  const viewer = {
    now,
    paces: dailyPace(store, now),
    supplyOf: scarcestSupply({ store, now, isShopShown: seesShop }),
    isNew: newGoods(store, now),
    seesCosts: maySeeCosts(user),
    seesShop,
  }
  const figures = visibleRows(store).map((row) => rowFigures(store, row, viewer))
  return { figures, overview: overviewOf(store, figures, { user, now }) }
})
/** Of the whole stock, as this person may see it at the beginning of this minute: each letter of a search asks for them. */
const stockOf = ({ store, user, now }: RouteCall<unknown, unknown>) =>
  rememberedStock(store, user, Math.floor(now.getTime() / MINUTE))

type Viewer = Pick<RouteCall, 'user' | 'now'>
function totalsOf(rows: readonly RowFigures[], { user, now }: Viewer): StockTotals {
  const held = rows.filter(({ row }) => (row.qty ?? 0) > 0)
  const dead = held.filter((one) => one.is_dead)
  const atCost = ({ costs }: RowFigures) => costs?.stock_value ?? 0
  const at = (marketplace: string) => (one: RowFigures) => (one.row.qty ?? 0) * priceAt(one, marketplace, now)
  return {
    units: sumOf(held, ({ row }) => row.qty ?? 0),
    value_retail: sumOf(held, at('prom')),
    value_rozetka: sumOf(held, at('rozetka')),
    value_by_channel: MARKET_KEYS.filter((key) => rows.some((one) => cardAt(one, key))).map((marketplace) => ({
      marketplace,
      value: sumOf(held, at(marketplace)),
      dead_value: sumOf(dead, at(marketplace)),
    })),
    value_own: sumOf(held, at('manual')),
    dead_value_retail: sumOf(dead, at('prom')),
    ...(maySeeCosts(user) && { value_cost: sumOf(held, atCost), dead_value_cost: sumOf(dead, atCost) }),
  }
}

/** What a list tells of the whole stock, whatever it is asked for. */
function overviewOf(store: Store, figures: readonly RowFigures[], viewer: Viewer) {
  const rows = figures.map(({ row }) => row)
  const { no_cost, ...counts } = Object.fromEntries(
    STOCK_FILTER_KEYS.map((key) => [key, figures.filter(FILTERS[key]).length]),
  )
  const lacking = maySeeCosts(viewer.user) && { no_cost, no_cost_any: figures.filter(hasNoCost).length }
  return {
    counts: { ...counts, ...lacking },
    categories: [...new Set(rows.map((row) => row.category))].filter(Boolean).sort(alphabet.compare),
    has_uncategorized: rows.some((row) => !row.category),
    totals: totalsOf(
      figures.filter(({ row }) => !kitBehind(store, row.id)),
      viewer,
    ),
    unknown_qty: counts.unknown_qty ?? 0,
  }
}

function isWithdrawn(store: Store, row: StockFacts): boolean {
  const cards = cardsOf(store, row.id)
  return cards.length > 0 && cards.every(({ status }) => status)
}
export default [
  /** The counts and sums are those of the whole stock; `total` follows the query. */
  route(
    'GET /api/master-stock',
    {
      right: 'stock',
      query: {
        filter: field.text(40).default('all'),
        search: field.text().default(''),
        category: field.text().default(''),
        hide_zero: field.flag().default(false),
        hide_blocked: field.flag().default(false),
        page: field.whole(1, 100_000).default(1),
        page_size: field.whole(1, 500).default(100),
        sort_key: field.oneOf(STOCK_SORT_KEYS).default('sku'),
        sort_dir: field.oneOf(['asc', 'desc']).default('asc'),
      },
    },
    (call): StockListResponse => {
      const { store, query } = call
      const { figures, overview } = stockOf(call)
      // Whoever asks for what is out, for what has to be bought or for one article would miss rows.
      const hidesZero = query.hide_zero && !['out_of_stock', 'low'].includes(query.filter)
      const isHidden = (one: RowFigures) =>
        (hidesZero && !isInStock(one)) || (query.hide_blocked && isWithdrawn(store, one.row))
      const { isNamed, isFound } = rowFinder(store, query.search)
      const isAsked = (one: RowFigures) =>
        isNamed(one.row.id) ||
        ((!query.search || isFound(one.row)) &&
          (!query.category || (one.row.category || NO_CATEGORY) === query.category) &&
          !isHidden(one))
      const filter = FILTERS[STOCK_FILTER_KEYS.find((key) => key === query.filter) ?? 'all']
      const way = query.sort_dir === 'asc' ? 1 : -1
      // A scanned code or a whole article is also a part of others, as "VSH-S" of "DIM-VSH-S".
      const rank = ({ row }: RowFigures) => (isNamed(row.id) ? 0 : 1)
      const found = figures
        .filter((one) => filter(one) && isAsked(one))
        .sort((a, b) => rank(a) - rank(b) || way * SORTS[query.sort_key](a, b) || bySku(a, b))
      return {
        items: found
          .slice((query.page - 1) * query.page_size, query.page * query.page_size)
          .map((one) => rowRecord(store, one, call.now)),
        total: found.length,
        ...overview,
        stock_sync_enabled: isStockShared(store),
      }
    },
  ),

  route(
    'GET /api/master-stock/sellable',
    {
      right: ['stock', 'pos', 'chats', 'calls', 'orders', 'catalog', 'products', 'suppliers', 'production', 'invoices'],
      query: { q: field.text().default(''), limit: field.whole(1, 200).default(30) },
    },
    (call): { items: SellableItem[] } => {
      const found = goodsToSell(call, call.query.q, call.query.limit)
      return {
        items: found.map(({ row, qty, name, image_url, price }) => ({
          sku: row.id,
          name,
          image: image_url || null,
          qty,
          price,
          ...(maySeeCosts(call.user) && { cost_price: row.cost_price }),
          ...(isOnOrder(call.store, row) && { on_order: true }),
          ...(!shelfOf(call.store, row) && { is_counted_apart: true }),
        })),
      }
    },
  ),

  route('GET /api/export/stock', { right: 'stock' }, (call) => {
    call.need('bulk_export')
    // Read back as a file of goods, an earlier article would begin a product of its own.
    const rows = stockOf(call).figures.filter(({ row }) => isPresent(call.store, row))
    const isListed = rows.some(({ row }) => row.listed_qty !== undefined)
    const lines = rows.sort(bySku).map((one) => ({
      Артикул: ownSku(one.row.id),
      Назва: one.row.name,
      Категорія: one.row.category,
      Кількість: one.row.qty,
      ...(isListed && { 'У постачальника': one.row.listed_qty }),
      ...(one.costs && { Собівартість: one.costs.cost_price, 'Вартість запасу': one.costs.stock_value }),
      Ціна: priceAt(one, 'manual', call.now) || null,
      'Ціна Prom': priceAt(one, 'prom', call.now) || null,
      'Ціна Розетка': priceAt(one, 'rozetka', call.now) || null,
      'Вистачить, днів': one.days_of_stock,
    }))
    return file({ name: `sklad_${kyivDay(call.now)}.csv`, type: 'text/csv; charset=utf-8', bytes: csv(lines) })
  }),
]
