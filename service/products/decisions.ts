/*
 * Works out the figures on which verdicts about products rest: sales, pace, trend, stock,
 * deliveries on their way and prices against competitors. The figuresReader function gathers what
 * is common to a marketplace once and returns a function that reckons one article from its cards.
 * Then productFigures groups the shown cards by article, runs that function on each group and
 * sorts the results. Fields that the user may not see come out empty, so the result depends on who
 * asks.
 */
import { hiddenFieldsOf } from '@/core/access'
import { normKey } from '@/core/format'
import { kyivDay } from '../core/days'
import { field } from '../core/fields'
import { rounded, shownSum, sumOf } from '../core/money'
import { dayCount, lastDays, periodRange, shownLines } from '../finance/reportScope'
import { groupBy, type ProductSales, productSales, type Sums } from '../finance/sums'
import { supplyReader } from '../finance/supply'
import { articleNow, cardPrice, isTold, type ListingFacts } from '../stock/cardFacts'
import { daysOfSelling, daysOfStock } from '../stock/pace'
import { discountDaysLeft, newGoods } from '../stock/rowViews'
import { rowOf } from '../stock/stockFacts'
import { offersOf, suggestedPrice } from './competitorFacts'
import { type Call, isOnOrder, shownListings, shownRevenue, shownSku } from './listings'
import type { Figures } from './verdicts'

/** How many days back a report looks. */
export const WINDOW_QUERY = { window_days: field.whole(1, 100_000).default(30) }
const TREND_SHARE = 0.3
const FEWEST_FOR_TREND = 3
const DOUBTFUL_CHANGE_PCT = 25

/**
 * Null stands both for unknown costs and for a hidden field, so that neither can be taken for a
 * profit of zero.
 */
export const shownProfit = ({ user }: Call, sums: Sums | undefined) =>
  sums?.has_costs && !hiddenFieldsOf(user).has('profit') ? sums.profit : null

export const sellingDays = (call: Call, days: number) => daysOfSelling(days, dayCount(periodRange(call, 'all')))

/**
 * Both rates are per day. Against a usual 1 a day, 1.3 or more is rising and 0.7 or less is
 * declining. Below three sales one order would swing the result, so it stays stable.
 */
function trendOf(lately: number, usually: number, sold: number): Figures['velocity_trend'] {
  if (sold < FEWEST_FOR_TREND) return 'stable'
  return lately >= usually * (1 + TREND_SHARE)
    ? 'rising'
    : lately <= usually * (1 - TREND_SHARE)
      ? 'declining'
      : 'stable'
}

function priceFigures(call: Call, card: ListingFacts) {
  // When nothing is suggested, the difference is 0, so the price is not marked as doubtful and the
  // reason stays empty.
  const { suggested, current, delta_vs_current_pct, min_competitor, floor } = suggestedPrice(call, card)
  const reason = suggested === floor ? 'нижче вже не лишиться маржі' : 'трохи дешевше за нього'
  // At a price of 110 against a cheapest 100, price_vs_min is 10, in per cent. Without competitors
  // it is null and i_am_cheapest is false.
  return {
    recommended_price: suggested,
    recommended_diff_pct: delta_vs_current_pct,
    recommended_reason: suggested ? `Найдешевший конкурент — ${shownSum(min_competitor)}; ${reason}` : '',
    recommended_suspicious: Math.abs(delta_vs_current_pct) > DOUBTFUL_CHANGE_PCT,
    competitors: { count: offersOf(call.store, card).length, min_price: min_competitor },
    i_am_cheapest: min_competitor !== null && current <= min_competitor,
    price_vs_min: min_competitor && Math.round((current / min_competitor - 1) * 100),
  }
}

/** Reckons the figures of an article on this marketplace from its cards there; the first of them stands for all. */
export function figuresReader(call: Call, marketplace: string, days: number) {
  const { store, now } = call
  const supplyOf = supplyReader(call)
  const isNew = newGoods(store, now)
  /** Ordered from suppliers and not here yet. */
  const incoming = groupBy(store.incoming.all(), ({ sku }) => normKey(articleNow(store, sku)))
  // Sales are matched by normalised article, so lines of goods without a shown card on this
  // marketplace do not count.
  const tracked = new Set(shownListings(call, marketplace).map(({ sku }) => normKey(sku)))
  function salesOf(count: number): Map<string, ProductSales> {
    const lines = shownLines(call, lastDays(count, now), marketplace).filter(({ article }) => tracked.has(article))
    return new Map(productSales(lines).map((sales) => [normKey(sales.sku), sales]))
  }
  // A week is compared with a month at least.
  const usualDays = Math.max(days, 30)
  // A window of 7 days is still compared with 30, and one of 90 with 90. Each sum has its own span
  // below, since a rate must be divided by the days of the same period.
  const [inWindow, inWeek, inUsual] = [salesOf(days), salesOf(7), salesOf(usualDays)]
  const [windowSpan, weekSpan, usualSpan] = [
    sellingDays(call, days),
    sellingDays(call, 7),
    sellingDays(call, usualDays),
  ]

  // The type asks for at least one card because the first gives the name, picture and price. Sales
  // and incoming goods are looked up for the article as a whole.
  return (cards: readonly [ListingFacts, ...ListingFacts[]]): Figures => {
    const [card] = cards
    const key = normKey(card.sku)
    const sales = inWindow.get(key)
    // The window is the one asked for: with 90 days, the fields named 30d below cover 90.
    const velocity = (sales?.quantity ?? 0) / windowSpan
    const lately = (inWeek.get(key)?.quantity ?? 0) / weekSpan
    const usuallySold = inUsual.get(key)?.quantity ?? 0
    const { qty, pace } = supplyOf(card.sku, cards)
    const row = rowOf(store, card.sku)
    const daysLeft = discountDaysLeft(store, card, kyivDay(now))
    // One card still on sale is enough to keep the article available, and a quantity of null does
    // not count as sold out. This matters only where the first card has no presence of its own.
    const isOffSale = cards.every((one) => one.status === 'blocked' || (one.qty !== null && one.qty <= 0))
    return {
      product_id: card.product_id,
      marketplace: card.marketplace,
      name: card.name,
      name_uk: card.name,
      name_ru: card.name_ru ?? '',
      sku: shownSku(card.sku),
      main_image_url: card.image_url,
      price: cardPrice(card, now).price,
      abc_zone: sales?.abc ?? 'C',
      velocity_trend: trendOf(lately, usuallySold / usualSpan, usuallySold),
      velocity_30d: rounded(velocity),
      velocity_7d: rounded(lately),
      sold_30d: sales?.quantity ?? 0,
      revenue_30d: shownRevenue(call, sales?.revenue ?? 0),
      profit_30d: shownProfit(call, sales),
      quantity_in_stock: qty ?? 0,
      days_of_stock: daysOfStock(qty, pace),
      stock_pace: pace,
      coming: sumOf(incoming.get(key) ?? [], ({ qty_ordered, qty_received }) => qty_ordered - qty_received),
      is_new: row !== undefined && isNew(row),
      on_order: isOnOrder(store, card),
      presence: card.presence ?? (isOffSale ? 'not_available' : 'available'),
      discount: daysLeft === null ? null : { days_to_expire: daysLeft },
      dup_count: cards.length,
      dup_names: cards.length > 1 ? cards.map(({ name }) => name) : [],
      ...priceFigures(call, card),
    }
  }
}

/** Every tracked article of a marketplace, the best selling first. */
export function productFigures(call: Call, marketplace: string, days: number): Figures[] {
  // The card whose discount ends first stands for its article: that is the one to extend.
  const endOf = (card: ListingFacts) => (isTold(call.store, card) && card.discount?.until) || '9'
  // Dates are compared as text, and "9" comes after any that begins with "2", so cards without a
  // running discount go last. Equal ends are settled by product id, which keeps the choice of the
  // first card steady.
  const cards = shownListings(call, marketplace).sort(
    (a, b) => endOf(a).localeCompare(endOf(b)) || a.product_id - b.product_id,
  )
  // The reader is made once and then used for every group, so sales are not gathered anew for each
  // article. Where revenue is null it counts as 0, and the order falls to the quantity sold, then
  // to the product id.
  return [...groupBy(cards, (card) => `${card.marketplace}:${card.sku}`).values()]
    .map(figuresReader(call, marketplace, days))
    .sort(
      (a, b) => (b.revenue_30d ?? 0) - (a.revenue_30d ?? 0) || b.sold_30d - a.sold_30d || a.product_id - b.product_id,
    )
}
