import { keysOf } from '@/core/collections'
import { signed } from '@/core/figures'
import { formatNumber, formatOwnSum, formatUah, normKey } from '@/core/format'
import { queryOf } from '@/core/query'
import { canSeeCosts } from '@/core/rights'
import { storedUser } from '@/core/session'
import { CHANNELS } from '@/core/vocab/channels'
import {
  DISCOUNT_ENDING_DAYS,
  type IncomingGoodsRecord,
  isFilterOffered,
  type ListingPlace,
  type MarketplaceCardRecord,
  type MasterStockRecord,
  type StockCounts,
  type StockFilterKey,
  type StockListResponse,
  type StockSortKey,
  type StockWriteResult,
  shownSku,
  stillOnTheWay,
} from './stock'

/** What the list of the stock is asked for, and what is made of its answer. */

export const STOCK_PAGE_SIZE = 100
export type NamesLanguage = 'uk' | 'ru'

export interface StockQuery {
  filter: string
  search: string
  category: string
  hideZero: boolean
  hideBlocked: boolean
  page: number
  sortKey: StockSortKey
  sortDir: 'asc' | 'desc'
}
export function stockListQuery(query: StockQuery): string {
  const { filter, search, category, hideZero, hideBlocked, page, sortKey, sortDir } = query
  return queryOf({
    filter: filter !== 'all' && filter,
    search,
    category,
    // Who searches for goods wants to see them, whatever he has hidden long ago.
    hide_zero: hideZero && !search && 1,
    hide_blocked: hideBlocked && !search && 1,
    page,
    page_size: STOCK_PAGE_SIZE,
    sort_key: sortKey,
    sort_dir: sortDir,
  })
}

export interface StockFilter {
  key: StockFilterKey
  label: string
  tone: 'info' | 'warning' | 'negative'
  /** "needed": in the row while it counts something or is chosen. */
  place: 'main' | 'sheet' | 'needed'
  /** Not offered while it counts nothing. */
  isRare?: boolean
}
export const STOCK_FILTERS: readonly StockFilter[] = [
  { key: 'all', label: 'Усі', tone: 'info', place: 'main' },
  { key: 'available', label: 'В наявності', tone: 'info', place: 'main' },
  { key: 'out_of_stock', label: 'Немає в наявності', tone: 'negative', place: 'main' },
  { key: 'low', label: 'Закінчується', tone: 'warning', place: 'main' },
  { key: 'dead', label: 'Мертвий стік 30+', tone: 'negative', place: 'sheet' },
  { key: 'no_cost', label: 'Без собівартості', tone: 'warning', place: 'sheet' },
  { key: 'no_discount', label: 'Prom без знижки', tone: 'warning', place: 'needed' },
  { key: 'disc_ending', label: 'Знижки ≤3 дні', tone: 'warning', place: 'sheet', isRare: true },
  { key: 'expired', label: 'Прострочено', tone: 'negative', place: 'main', isRare: true },
  { key: 'expiring', label: 'Спливає термін', tone: 'warning', place: 'main', isRare: true },
  { key: 'unknown_qty', label: 'Без кількості', tone: 'info', place: 'main', isRare: true },
]

/** A filter chosen in the sheet leads the row too, and counts on the sheet's button. */
export function placeFilters(counts: StockCounts, { filter, category }: Pick<StockQuery, 'filter' | 'category'>) {
  const shown = STOCK_FILTERS.filter(({ key, isRare }) =>
    isRare ? counts[key] : isFilterOffered(key, counts, canSeeCosts()),
  )
  const isMain = ({ key, place }: StockFilter) =>
    place === 'main' || (place === 'needed' && (Boolean(counts[key]) || key === filter))
  const sheet = shown.filter((one) => !isMain(one))
  const chosen = sheet.filter(({ key }) => key === filter)
  return { main: [...chosen, ...shown.filter(isMain)], sheet, badge: chosen.length + (category ? 1 : 0) }
}

/** «Приховати …» is remembered for good: what it keeps away of the rows that the chosen filter has counted. */
export function hiddenText(
  { counts, total }: Pick<StockListResponse, 'counts' | 'total'>,
  { filter, search, category, hideZero, hideBlocked }: Omit<StockQuery, 'page' | 'sortKey' | 'sortDir'>,
): string {
  const counted: Record<string, number | undefined> = counts
  const hidden = (counted[filter] ?? 0) - total
  return (hideZero || hideBlocked) && !search && !category && hidden > 0 ? `приховано ${formatNumber(hidden)}` : ''
}

export const lacksManyCosts = ({ no_cost_any = 0, all = 0 }: StockCounts) => no_cost_any >= 10 && 2 * no_cost_any >= all

export const displayNameOf = (row: MasterStockRecord, language: NamesLanguage) =>
  (language === 'ru' ? row.name_ru : row.name_uk) || row.name || ''

/** Oversold rows take nothing away. `value` is null for somebody who sees no costs. */
export function pageSums(rows: readonly MasterStockRecord[]) {
  const sum = (of: 'qty' | 'stock_value') => rows.reduce((total, row) => total + Math.max(0, row[of] ?? 0), 0)
  const isKnown = rows.some(({ stock_value }) => stock_value !== undefined)
  return { qty: sum('qty'), value: isKnown ? Math.round(sum('stock_value')) : null }
}

/** Pieces on the way, by `normKey` of the article. */
export function inTransitByKey(records: readonly IncomingGoodsRecord[]): ReadonlyMap<string, number> {
  const pieces = new Map<string, number>()
  for (const record of records)
    pieces.set(normKey(record.sku), (pieces.get(normKey(record.sku)) ?? 0) + stillOnTheWay(record))
  return pieces
}

const LISTED = {
  prom: CHANNELS.prom,
  rozetka: CHANNELS.rozetka,
  kasta: CHANNELS.kasta,
  epicentr: CHANNELS.epicentr,
  allo: { label: 'Allo', color: 'rgb(0 144 255)' },
} satisfies Record<ListingPlace, unknown>
export const LISTING_CHANNELS = keysOf(LISTED).map(
  (key) => ({ counter: `${key}_listings`, label: LISTED[key].label, color: LISTED[key].color }) as const,
)
export const listedChannels = (row: MasterStockRecord) => LISTING_CHANNELS.filter(({ counter }) => row[counter] > 0)

export const shopNamesOf = ({ variations }: MasterStockRecord) => [
  ...new Set(variations.flatMap(({ shop_name }) => shop_name || [])),
]

export function qtyTone(qty: number | null) {
  if (qty === null) return 'positive'
  return qty <= 0 ? 'negative' : qty <= 5 ? 'warning' : undefined
}

export function priceRange(cards: readonly MarketplaceCardRecord[]): string {
  const prices = cards.flatMap(({ price }) => price ?? [])
  if (prices.length === 0) return 'Ціна'
  const ends = new Set([Math.min(...prices), Math.max(...prices)].map(formatOwnSum))
  return `${[...ends].join('–')}\u00a0грн`
}

/** In stock, with a discount that is over or about to be. */
export const hasEndingDiscount = ({ qty, discount_days_to_expire: days }: MasterStockRecord): boolean =>
  (qty ?? 0) > 0 && (days ?? Infinity) <= DISCOUNT_ENDING_DAYS

/** Prom's cards of each such row. */
export const endingDiscountCards = (rows: readonly MasterStockRecord[]): number[][] =>
  rows
    .filter(hasEndingDiscount)
    .map(({ variations }) =>
      variations.flatMap(({ marketplace, product_id }) => (marketplace === 'prom' && product_id ? product_id : [])),
    )

/** How a write went, for the screen's message. */
export interface Outcome {
  ok: boolean
  msg: string
}
const ALIGNMENT = 'Вирівняти: Склад → ⋯ → «Перевірити синхронізацію»'
/** A card that did not take the new quantity turns the news into a warning: it goes on selling by the old one. */
export function outcomeOf(text: string, { errors = [] }: Pick<StockWriteResult, 'errors'>): Outcome {
  if (errors.length === 0) return { ok: true, msg: text }
  // Cards that count by themselves differ from their row, and rightly.
  const advice = storedUser()?.stock_sync_enabled === false ? [] : [ALIGNMENT]
  return { ok: false, msg: [text, ...errors, ...advice].join('. ') }
}

export function batchOutcome(result: StockWriteResult): Outcome {
  const { delta, new_qty, cost_price } = result
  const sku = shownSku(result.sku)
  if (!delta && cost_price)
    return outcomeOf(
      `${sku}: собівартість ${formatUah(cost_price, { unit: 'грн', digits: 'rate' })} в усіх партіях; уже продане лишається з попередньою`,
      result,
    )
  const isTold = typeof new_qty === 'number'
  return outcomeOf(`${sku}: ${isTold ? `партія ${signed(delta ?? 0)} → ${new_qty} шт` : 'партію збережено'}`, result)
}
