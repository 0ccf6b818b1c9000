/*
 * Answers three market questions: which categories match a search, what is trending today, and
 * which niches the seller already sells in. Trends are played from the day and the category
 * catalogue, while niches come from the seller's own sold lines, comparing the last 30 days with
 * the 30 before.
 */
import { changePct } from '@/core/figures'
import {
  type Market,
  type MarketTrendsFeed,
  type Niche,
  type NicheFeed,
  promSearchUrl,
  type TrendCategory,
} from '@/products/marketRun'
import { searchCategories } from '../catalogue/marketCategories'
import { kyivDay } from '../core/days'
import { field } from '../core/fields'
import { route } from '../core/route'
import { lastDays, rangeBefore, shownLines } from '../finance/reportScope'
import type { SoldLine } from '../finance/soldLines'
import { groupBy, sumLines } from '../finance/sums'
import { drift } from './chance'
import { shownRevenue } from './listings'
import { categoryUrl, playedProducts, topicOf } from './playedMarket'

const TRENDS = 6
const TREND_PRODUCTS = 5

function trendsOf(market: Market, day: string): TrendCategory[] {
  // The order comes from the day and the category's id, so the six chosen can change from one day
  // to the next.
  return searchCategories(market, '')
    .toSorted((a, b) => drift(day, 7, a.id) - drift(day, 7, b.id))
    .slice(0, TRENDS)
    .map((category) => {
      const search_term = category.name.toLowerCase()
      // Prom gets a search address and Rozetka a category one. The topic is read back from this
      // same address, so the products shown belong to the link beside them.
      const url = market === 'prom' ? promSearchUrl(search_term) : categoryUrl(market, category)
      const products = playedProducts(topicOf(url), TREND_PRODUCTS, day).map(({ name, url, price }) => ({
        name,
        url,
        price,
      }))
      return { category: category.name, search_term, url, products }
    })
}

function badgeOf(sold: number, soldBefore: number): Pick<Niche, 'badge' | 'badge_type'> {
  // Must come first: with nothing sold before there is no percentage to take.
  if (soldBefore === 0) return { badge: 'нова', badge_type: 'new' }
  // Rounding comes before the limits: 12.4 becomes 12 and gives "+12%" with growth_soft, 30 is the
  // first full growth, and -9.6 becomes -10 and already counts as decline. A change that can't be
  // worked out counts as 0, so as stable.
  const change = Math.round(changePct(sold, soldBefore) ?? 0)
  if (change >= 10) return { badge: `+${change}%`, badge_type: change >= 30 ? 'growth' : 'growth_soft' }
  // The text carries its own typographic minus, so the number is turned positive first.
  return change <= -10
    ? { badge: `−${-change}%`, badge_type: 'decline' }
    : { badge: 'стабільно', badge_type: 'neutral' }
}

export default [
  route(
    'GET /api/market/category-search',
    { right: 'market', query: { mp: field.oneOf(['prom', 'rozetka']).default('prom'), q: field.cut(100) } },
    ({ query }) => ({
      items: searchCategories(query.mp, query.q).map((category) => ({
        name: category.name,
        path: (category.path ?? category.name).replaceAll('›', '>'),
        url: categoryUrl(query.mp, category),
      })),
    }),
  ),
  route(
    'GET /api/market-trends',
    { right: 'market' },
    ({ now }): MarketTrendsFeed => ({
      prom: trendsOf('prom', kyivDay(now)),
      rozetka: trendsOf('rozetka', kyivDay(now)),
    }),
  ),
  route('GET /api/discover-niches', { right: 'market' }, (call): NicheFeed => {
    const month = lastDays(30, call.now)
    // The category is the one the article has in stock now, for both periods, so moving an article
    // to another category moves its past sales too.
    const categoryOf = ({ sku }: SoldLine) => call.store.stock.get(sku)?.category ?? ''
    const before = groupBy(shownLines(call, rangeBefore(month)), categoryOf)
    // Starts from this month's categories, so one that sold only in the earlier period doesn't
    // appear. Lines without a category name are dropped, as are categories whose quantity isn't
    // above zero. Sorting uses the real revenue, before shownRevenue decides what the caller sees;
    // a withheld sum goes out as 0.
    const niches = [...groupBy(shownLines(call, month), categoryOf)]
      .map(([name, lines]) => ({ name, ...sumLines(lines), soldBefore: sumLines(before.get(name) ?? []).quantity }))
      .filter(({ name, quantity }) => name && quantity > 0)
      .sort((a, b) => b.revenue - a.revenue)
      .map(({ name, quantity, revenue, soldBefore }) => ({
        name,
        ...badgeOf(quantity, soldBefore),
        revenue_30d: shownRevenue(call, revenue) ?? 0,
        why_for_user: `За 30 днів ви продали тут ${quantity} шт, за попередні 30 — ${soldBefore} шт.`,
        search_term: name.toLowerCase(),
      }))
    if (niches.length > 0) return { empty: false, niches }
    return { empty: true, niches, hint: 'Ваші категорії зʼявляться тут після перших продажів.' }
  }),
]
