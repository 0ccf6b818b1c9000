/*
 * Answers three stock questions: which goods are running low, what the stock is worth, and how the
 * articles listed on Prom and Rozetka compare. The first two hand their counting to lowStock and
 * stockWorth. The comparison is worked out here, from visible cards grouped by article down to
 * price gaps and sales totals. Stock value and comparison go through withoutHidden on their way
 * out.
 */
import { normKey } from '@/core/format'
import type { CrossMarketplaceOverview, PriceGap, StockValueRecord } from '@/finance/feeds'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { route } from '../core/route'
import { cardPrice, type ListingFacts } from '../stock/cardFacts'
import { withoutHidden } from './hiddenFigures'
import { lowStock, stockWorth } from './lowStock'
import { lastDays, MARKETPLACE_QUERY, type ReportCall, shownLines } from './reportScope'
import { groupBy } from './sums'

const NOTABLE_GAP_PCT = 5
const MOST_GAPS = 10

/**
 * A card with any non-empty status is out. A null quantity passes as in stock, so only zero or
 * less fails.
 */
const isInStock = ({ qty, status }: ListingFacts) => !status && (qty === null || qty > 0)
/**
 * Measured against the lower price, so 100 and 120 give 20 whichever side is dearer. The floor of
 * 1 keeps a zero price from dividing by zero.
 */
const gapPct = ({ prom_price, rozetka_price }: PriceGap) =>
  (Math.abs(prom_price - rozetka_price) / Math.max(1, Math.min(prom_price, rozetka_price))) * 100

/** The two prices of one article, where it can be bought on both marketplaces. */
function pricesOf(cards: readonly ListingFacts[], now: Date): PriceGap[] {
  const [prom, rozetka] = ['prom', 'rozetka'].map((code) =>
    cards.find((card) => card.marketplace === code && isInStock(card)),
  )
  // The empty list vanishes in overlap's flatMap, so such an article has no part in the average.
  if (!prom || !rozetka) return []
  const [onProm, onRozetka] = [cardPrice(prom, now), cardPrice(rozetka, now)]
  const notes = onProm.discount_active ? ['на Prom діє знижка'] : []
  if (prom.shop_id !== rozetka.shop_id) notes.push('різні ФОПи')
  return [{ name: prom.name, prom_price: onProm.price, rozetka_price: onRozetka.price, notes }]
}

function overlap(call: ReportCall, days: number): CrossMarketplaceOverview {
  // Cards out of stock stay in, so an article may count as on both marketplaces and still yield no
  // price pair.
  const cards = call.store.listing
    .all()
    .filter(({ marketplace }) => marketplace === 'prom' || marketplace === 'rozetka')
    .filter(({ shop_id, status }) => call.isShopShown(shop_id) && status !== 'archived')
  const articles = [...groupBy(cards, ({ sku }) => normKey(sku)).values()]
  // Just two codes are left after the filter, so whatever is on neither "only" list is on both: 10
  // articles, 3 and 2 alone, leave 5.
  const onlyOn = (code: string) => articles.filter((own) => own.every(({ marketplace }) => marketplace === code)).length
  const [on_prom_only, on_rozetka_only] = [onlyOn('prom'), onlyOn('rozetka')]

  // Sorted widest gap first before the split by side, so that each slice below keeps the largest
  // gaps.
  const prices = articles.flatMap((own) => pricesOf(own, call.now)).sort((one, other) => gapPct(other) - gapPct(one))
  const gaps = prices.filter((item) => gapPct(item) >= NOTABLE_GAP_PCT)
  const sold = (code: string, figure: 'quantity' | 'revenue') =>
    sumOf(shownLines(call, lastDays(days, call.now), code), (line) => line[figure])
  // With no articles at all, 0 === 0 makes the answer empty. The average covers all price pairs,
  // small gaps included, and keeps one decimal: 12.34 becomes 12.3.
  return {
    empty: on_prom_only === articles.length || on_rozetka_only === articles.length,
    total_unique_skus: articles.length,
    on_both: articles.length - on_prom_only - on_rozetka_only,
    on_prom_only,
    on_rozetka_only,
    avg_price_diff_pct: Math.round((sumOf(prices, gapPct) / Math.max(1, prices.length)) * 10) / 10,
    overpriced_on_prom: gaps.filter((item) => item.prom_price > item.rozetka_price).slice(0, MOST_GAPS),
    overpriced_on_rozetka: gaps.filter((item) => item.prom_price < item.rozetka_price).slice(0, MOST_GAPS),
    sales_period: {
      prom_qty: sold('prom', 'quantity'),
      rozetka_qty: sold('rozetka', 'quantity'),
      prom_revenue: sold('prom', 'revenue'),
      rozetka_revenue: sold('rozetka', 'revenue'),
    },
  }
}

const DAYS = field.whole(1, 3_650).default(30)
const LOW_QUERY = { ...MARKETPLACE_QUERY, window_days: DAYS, days_threshold: DAYS }

export default [
  route('GET /api/stock/low', { right: ['overview', 'stock'], query: LOW_QUERY }, (call) => lowStock(call, call.query)),

  route('GET /api/stock/value', { right: ['overview', 'stock'], query: MARKETPLACE_QUERY }, (call) => {
    // Without a single known cost the sum would read as worthless stock, so null goes out instead.
    const { hasCosts, atCost, atRetail } = stockWorth(call, call.query.marketplace)
    return withoutHidden<StockValueRecord>(call.user, {
      stock_value_by_cost: hasCosts ? atCost : null,
      stock_value_by_price: atRetail,
    })
  }),

  route('GET /api/cross-marketplace/overview', { right: 'overview', query: { days: DAYS } }, (call) =>
    withoutHidden(call.user, overlap(call, call.query.days)),
  ),
]
