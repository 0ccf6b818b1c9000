import { maySeeCosts, mayUseShop } from '@/core/access'
import { MARKET_KEYS } from '@/core/vocab/channels'
import {
  DISCOUNT_ENDING_DAYS,
  type MasterStockRecord,
  NO_CATEGORY,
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
import { kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { type RouteCall, route } from '../core/route'
import { scarcestSupply } from '../finance/supply'
import { cardsOf } from './cardFacts'
import { goodsToSell, isInStock, isPresent, rowFinder } from './goodsToSell'
import { dailyPace } from './pace'
import { isStockShared, shelfOf } from './places'
import { rowRecord } from './rowViews'
import { kitBehind, type StockFacts, visibleRows } from './stockFacts'

const hasNoCost = (row: MasterStockRecord) => row.cost_price === null && !row.no_sku
const cardAt = (row: MasterStockRecord, marketplace: string) =>
  row.variations?.find((card) => card.marketplace === marketplace)

const FILTERS: Record<StockFilterKey, (row: MasterStockRecord) => boolean> = {
  all: () => true,
  available: isInStock,
  out_of_stock: (row) => !isInStock(row),
  low: (row) => row.is_low,
  dead: (row) => row.is_dead,
  no_cost: (row) => hasNoCost(row) && isInStock(row),
  no_discount: (row) => isInStock(row) && row.prom_listings > 0 && !row.variations?.some((one) => one.discount_active),
  disc_ending: ({ qty, discount_days_to_expire: days }) =>
    (qty ?? 0) > 0 && typeof days === 'number' && days <= DISCOUNT_ENDING_DAYS,
  expired: (row) => row.expired_qty > 0,
  expiring: (row) => row.expiring_qty > 0,
  unknown_qty: (row) => row.qty === null,
}

const alphabet = new Intl.Collator('uk', { numeric: true })
const bySku = (a: MasterStockRecord, b: MasterStockRecord) =>
  Number(a.no_sku) - Number(b.no_sku) || alphabet.compare(a.sku, b.sku)
const SORTS: Record<StockSortKey, typeof bySku> = {
  sku: bySku,
  name: (a, b) => alphabet.compare(a.name, b.name),
  qty: (a, b) => (a.qty ?? 0) - (b.qty ?? 0),
  stock_value: (a, b) => (a.stock_value ?? 0) - (b.stock_value ?? 0),
}

function recordsOf({ store, user, now }: RouteCall<unknown, unknown>, rows: readonly StockFacts[]) {
  const seesShop = (shop?: number | null) => shop == null || mayUseShop(user, shop)
  const viewer = {
    now,
    paces: dailyPace(store, now),
    supplyOf: scarcestSupply({ store, now, isShopShown: seesShop }),
    seesCosts: maySeeCosts(user),
    seesShop,
  }
  return rows.map((row) => rowRecord(store, row, viewer))
}

function totalsOf(rows: readonly MasterStockRecord[], seesCosts: boolean): StockTotals {
  const held = rows.filter(({ qty }) => (qty ?? 0) > 0)
  const dead = held.filter((row) => row.is_dead)
  const atCost = (row: MasterStockRecord) => row.stock_value ?? 0
  const at = (marketplace: string) => (row: MasterStockRecord) =>
    (row.qty ?? 0) * (cardAt(row, marketplace)?.price ?? 0)
  return {
    units: sumOf(held, ({ qty }) => qty ?? 0),
    value_retail: sumOf(held, at('prom')),
    value_rozetka: sumOf(held, at('rozetka')),
    value_by_channel: MARKET_KEYS.filter((key) => rows.some((row) => row[`${key}_listings`] > 0)).map(
      (marketplace) => ({
        marketplace,
        value: sumOf(held, at(marketplace)),
        dead_value: sumOf(dead, at(marketplace)),
      }),
    ),
    value_own: sumOf(held, at('manual')),
    dead_value_retail: sumOf(dead, at('prom')),
    ...(seesCosts && { value_cost: sumOf(held, atCost), dead_value_cost: sumOf(dead, atCost) }),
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
      const { store, user, query } = call
      const rows = visibleRows(store)
      const records = recordsOf(call, rows)
      // Whoever asks for what is out, for what has to be bought or for one article would miss rows.
      const hidesZero = query.hide_zero && !['out_of_stock', 'low'].includes(query.filter)
      const isHidden = (row: StockFacts) =>
        (hidesZero && !isInStock(row)) || (query.hide_blocked && isWithdrawn(store, row))
      const { isNamed, isFound } = rowFinder(store, query.search)
      const isAsked = (row: StockFacts) =>
        (!query.search || isFound(row)) &&
        (!query.category || (row.category || NO_CATEGORY) === query.category) &&
        (!isHidden(row) || isNamed(row.id))
      const asked = new Set(rows.filter(isAsked).map(({ id }) => id))
      const filter = FILTERS[STOCK_FILTER_KEYS.find((key) => key === query.filter) ?? 'all']
      const way = query.sort_dir === 'asc' ? 1 : -1
      // A scanned code or a whole article is also a part of others, as "VSH-S" of "DIM-VSH-S".
      const rank = (row: MasterStockRecord) => (isNamed(row.sku) ? 0 : 1)
      const found = records
        .filter((row) => asked.has(row.sku) && filter(row))
        .sort((a, b) => rank(a) - rank(b) || way * SORTS[query.sort_key](a, b) || bySku(a, b))
      const { no_cost, ...counts } = Object.fromEntries(
        STOCK_FILTER_KEYS.map((key) => [key, records.filter(FILTERS[key]).length]),
      )
      const lacking = maySeeCosts(user) && { no_cost, no_cost_any: records.filter(hasNoCost).length }
      return {
        items: found.slice((query.page - 1) * query.page_size, query.page * query.page_size),
        total: found.length,
        counts: { ...counts, ...lacking },
        categories: [...new Set(rows.map((row) => row.category))].filter(Boolean).sort(alphabet.compare),
        has_uncategorized: rows.some((row) => !row.category),
        totals: totalsOf(
          records.filter(({ sku }) => !kitBehind(store, sku)),
          maySeeCosts(user),
        ),
        unknown_qty: counts.unknown_qty ?? 0,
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
          ...(!shelfOf(call.store, row) && { is_counted_apart: true }),
        })),
      }
    },
  ),

  route('GET /api/export/stock', { right: 'stock' }, (call) => {
    call.need('bulk_export')
    // Read back as a file of goods, an earlier article would begin a product of its own.
    const rows = visibleRows(call.store).filter((row) => isPresent(call.store, row))
    const lines = recordsOf(call, rows)
      .sort(bySku)
      .map((row) => ({
        Артикул: row.no_sku ? '' : row.sku,
        Назва: row.name,
        Категорія: call.store.stock.get(row.sku)?.category,
        Кількість: row.qty,
        ...(maySeeCosts(call.user) && { Собівартість: row.cost_price, 'Вартість запасу': row.stock_value }),
        Ціна: cardAt(row, 'manual')?.price,
        'Ціна Prom': cardAt(row, 'prom')?.price,
        'Ціна Розетка': cardAt(row, 'rozetka')?.price,
        'Вистачить, днів': row.days_of_stock,
      }))
    return file({ name: `sklad_${kyivDay(call.now)}.csv`, type: 'text/csv; charset=utf-8', bytes: csv(lines) })
  }),
]
