/*
 * Builds the sales reports: one card's timeline, top products by shop, an article's split over
 * shops and cards, month-by-month sales, and the CSV of listings. The reports start from sold
 * lines already narrowed to what the caller may see, group them by shop, order, day or article,
 * and add them up. Money and article codes pass through the shown… helpers on the way out, so a
 * figure can be missing from an answer; code that compares revenues has to allow for that.
 */
import { maySeeCosts, mayUseShop } from '@/core/access'
import { fullName, normKey } from '@/core/format'
import { orderPhase } from '@/core/vocab/orderPhases'
import type {
  MarketSales,
  ProductTimelineRecord,
  SkuBreakdown,
  TopProductsReport,
  YearOverYearReport,
} from '@/products/sales'
import { file } from '../core/answers'
import { csv } from '../core/csv'
import { kyivClock, kyivDay } from '../core/days'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { route } from '../core/route'
import {
  analyticsSince,
  type DayRange,
  daysOf,
  isInRange,
  lastDays,
  permittedLines,
  shownLines,
} from '../finance/reportScope'
import type { SoldLine } from '../finance/soldLines'
import { groupBy, productSales, sumLines } from '../finance/sums'
import { articleNow, cardPrice, cardsOf, isAt, type ListingFacts, shopNameOf } from '../stock/cardFacts'
import { offeredQty } from '../stock/rowViews'
import { sellingDays, shownProfit, WINDOW_QUERY } from './decisions'
import { askedListing, CARD_RIGHTS, type Call, shownCost, shownListings, shownRevenue, shownSku } from './listings'

const LAST_ORDERS = 50
const piecesOf = (lines: readonly SoldLine[]) => sumOf(lines, ({ quantity }) => quantity)
/**
 * Leaves out refusals and goods hidden in stock. A line whose article has no stock row still
 * counts.
 */
const isTrackedSale =
  ({ store }: Call) =>
  (line: SoldLine) =>
    !line.is_refusal && !store.stock.get(line.sku)?.is_hidden

/**
 * Each shop's lines travel beside its totals, so that callers can split them further and leave
 * them out of the answer. The order, most pieces first, matters: the breakdown takes the first
 * shop as the best one.
 */
const byShop = (call: Call, lines: readonly SoldLine[]) =>
  [...groupBy(lines, ({ shop_id }) => shop_id)]
    .map(([shop_id, own]) => ({
      own,
      totals: {
        shop_id,
        shop_name: shopNameOf(call.store, { shop_id }),
        total_sold: piecesOf(own),
        total_revenue: shownRevenue(call, sumLines(own).revenue),
      },
    }))
    .sort((a, b) => b.totals.total_sold - a.totals.total_sold)

function marketSales(call: Call, lines: readonly SoldLine[], market: string, most: number): MarketSales {
  const own = lines.filter(({ marketplace }) => marketplace === market)
  // The cut to `most` touches the product list alone; the sold and revenue totals below still
  // cover each line of this market.
  const products = productSales(own)
    .slice(0, most)
    .map(({ product_id, name, sku, quantity, revenue }) => ({
      product_id,
      name,
      sku: shownSku(sku),
      image: call.store.stock.get(sku)?.image_url ?? '',
      sold: quantity,
      revenue: shownRevenue(call, revenue),
    }))
  return { sold: piecesOf(own), revenue: shownRevenue(call, sumLines(own).revenue), products }
}

/**
 * Counts orders, not pieces: an order with the article on two lines counts once. It reads the
 * orders themselves, so it has to apply both the reporting start and the asked range on its own.
 */
function canceledOrders(call: Call, card: ListingFacts, range: DayRange) {
  const since = analyticsSince(call)
  return call.store.order.all().filter((order) => {
    // Order lines keep the article they were sold under, so articleNow translates it before it is
    // compared with the card's.
    if (
      !isAt(card, order) ||
      orderPhase(order) !== 'canceled' ||
      !order.lines.some(({ sku }) => articleNow(call.store, sku) === card.sku)
    )
      return false
    const day = kyivDay(order.date_created)
    return day >= since && isInRange(day, range)
  }).length
}

function timelineOf(call: Call, card: ListingFacts, days: number): ProductTimelineRecord {
  const { store, user, now } = call
  const range = lastDays(days, now)
  const siblings = cardsOf(store, card.sku).filter(({ shop_id }) => mayUseShop(user, shop_id))
  // Tells whether a line belongs to another card of the same article, by place and product id
  // together.
  const isOfSibling = (line: SoldLine) =>
    siblings.some((one) => one.id !== card.id && isAt(one, line) && one.product_id === line.product_id)
  const ofArticle = permittedLines(call, range).filter(({ article }) => article === normKey(card.sku))
  // A line is this card's unless a sibling at the same place claims it. Testing for the card's own
  // product_id instead would lose lines whose id matches no card.
  const own = ofArticle.filter((line) => isAt(card, line) && !isOfSibling(line))
  const byDay = groupBy(own, ({ day }) => day)
  // One entry for each order, refusals left out. The order object itself is the key, so lines come
  // together when they share that object.
  const sales = [
    ...groupBy(
      own.filter(({ is_refusal }) => !is_refusal),
      ({ order }) => order,
    ),
  ]
  // Only a card from another marketplace gets a Prom twin, preferably in its own shop and
  // otherwise the first one found.
  const twins = siblings.filter(({ marketplace }) => marketplace === 'prom' && card.marketplace !== 'prom')
  const twin = twins.find(({ shop_id }) => shop_id === card.shop_id) ?? twins[0]
  function figuresOf(lines: readonly SoldLine[]) {
    const sums = sumLines(lines)
    return {
      total_qty_sold: sums.quantity,
      total_revenue: shownRevenue(call, sums.revenue),
      profit: shownProfit(call, sums),
    }
  }
  // The kpi block covers this card, while sku_aggregate covers the article over its permitted
  // cards and appears when there are at least two. The chart has one point for each day of the
  // range, with 0 on days without lines, but is empty when there were no orders. For sale_orders
  // the list is reversed in place, so the last orders come first; that changes `sales` itself, and
  // anything relying on its old order must come before.
  return {
    product: {
      id: card.product_id,
      name: card.name,
      sku: shownSku(card.sku),
      marketplace: card.marketplace,
      price: cardPrice(card, now).price,
      quantity_in_stock: offeredQty(store, card.sku, [card]) ?? 0,
      cost_price: shownCost(call, card),
      main_image_url: card.image_url,
    },
    kpi: {
      ...figuresOf(own),
      velocity_per_day: rounded(piecesOf(own) / sellingDays(call, days)),
      total_orders: sales.length,
      total_canceled: canceledOrders(call, card, range),
    },
    sku_aggregate: siblings.length > 1 ? { ...figuresOf(ofArticle), listings_count: siblings.length } : undefined,
    sales_chart: sales.length > 0 ? daysOf(range).map((date) => ({ date, qty: piecesOf(byDay.get(date) ?? []) })) : [],
    prom_twin: twin && { id: twin.product_id },
    sale_orders: sales
      .reverse()
      .slice(0, LAST_ORDERS)
      .map(([order, lines]) => ({
        order_id: order.order_id,
        date: `${kyivDay(order.date_created)} ${kyivClock(order.date_created)}`,
        client: fullName(order.client_first_name, order.client_last_name),
        qty: piecesOf(lines),
        total: shownRevenue(call, sumLines(lines).revenue),
      })),
  }
}

/** "YYYY-MM", the present one last. */
function lastMonths(count: number, now: Date): string[] {
  // The month read here counts from 1 and Date.UTC counts from 0, so the last place, month - 1, is
  // the present month. Values below 0 roll back into the previous year: for March 2025 and five
  // months, the first is 3 - 5 = -2, which is 2024-11.
  const [year = 0, month = 0] = kyivDay(now).split('-').map(Number)
  return Array.from({ length: count }, (_, place) =>
    new Date(Date.UTC(year, month - count + place)).toISOString().slice(0, 7),
  )
}

export default [
  route(
    'GET /api/products/:id/timeline',
    { right: CARD_RIGHTS, query: { window_days: field.whole(1, 3_650).default(90) } },
    (call) => timelineOf(call, askedListing(call), call.query.window_days),
  ),
  route(
    'GET /api/shops/top-products',
    { right: 'products', query: { ...WINDOW_QUERY, top_n: field.whole(1, 100).default(15) } },
    (call): TopProductsReport => {
      const { window_days, top_n } = call.query
      const lines = permittedLines(call, lastDays(window_days, call.now)).filter(isTrackedSale(call))
      const shops = byShop(call, lines).map(({ own, totals }) => {
        const [prom, rozetka] = [marketSales(call, own, 'prom', top_n), marketSales(call, own, 'rozetka', top_n)]
        // Markets are compared by revenue, or by pieces when revenue isn't shown. Revenues of 1200
        // and 900 give 300, so Prom leads; with revenue withheld, 4 and 6 pieces give -2 and
        // Rozetka leads. A tie has no leader.
        const lead = (prom.revenue ?? prom.sold) - (rozetka.revenue ?? rozetka.sold)
        return { ...totals, prom, rozetka, leader_marketplace: lead === 0 ? null : lead > 0 ? 'prom' : 'rozetka' }
      })
      return { shops, totals: { revenue: shownRevenue(call, sumLines(lines).revenue) } }
    },
  ),
  route(
    'GET /api/products/by-sku/:sku/breakdown',
    { right: CARD_RIGHTS, query: WINDOW_QUERY },
    (call): SkuBreakdown => {
      // Here goods hidden in stock still count, unlike in the top products; refusals don't. The
      // article from the address is normalised the same way as the lines' own.
      const lines = permittedLines(call, lastDays(call.query.window_days, call.now)).filter(
        ({ article, is_refusal }) => !is_refusal && article === normKey(call.params.sku),
      )
      // The key joins marketplace and product id, because an id alone could repeat on another
      // marketplace. Groups are never empty, so sold[0] is there to read.
      const shops = byShop(call, lines).map(({ own, totals }) => ({
        ...totals,
        cards: [...groupBy(own, (line) => `${line.marketplace}:${line.product_id}`).values()].map((sold) => ({
          product_id: sold[0].product_id,
          marketplace: sold[0].marketplace,
          sold: piecesOf(sold),
        })),
      }))
      return { shops, totals: { sold: piecesOf(lines) }, best_shop_id: shops[0]?.shop_id ?? null }
    },
  ),
  route(
    'GET /api/analytics/yoy',
    { right: 'products', query: { months: field.whole(1, 36).default(12), top_n: field.whole(1, 50).default(8) } },
    (call): YearOverYearReport => {
      const asked = lastMonths(call.query.months, call.now)
      // Starts on the first day of the earliest month, so that month is whole; the present one
      // runs up to today.
      const lines = shownLines(call, { from: `${asked[0]}-01`, to: kyivDay(call.now) })
        .filter(isTrackedSale(call))
        .filter(({ sku }) => shownSku(sku))
      // Drops months before the first sale, so missing history doesn't read as zero sales. It
      // takes lines[0] as the earliest, so the lines must come in date order. With twelve months
      // asked up to 2025-03 and a first line on 2024-11-10, five remain.
      const months = asked.filter((month) => lines[0] && month >= lines[0].day.slice(0, 7))
      // Every series has the same months, with 0 where nothing was sold, so the series can be laid
      // side by side.
      const top = [...groupBy(lines, ({ sku }) => sku)]
        .map(([sku, own]) => ({
          sku,
          name: own[0].name,
          total_qty: piecesOf(own),
          series: months.map((month) => ({ month, qty: piecesOf(own.filter(({ day }) => day.startsWith(month))) })),
        }))
        .sort((a, b) => b.total_qty - a.total_qty)
        .slice(0, call.query.top_n)
      // On equal quantities the earlier month is the peak, because the sort is stable and the
      // series runs forward in time.
      return {
        data_months: months.length,
        top_skus: top.map(({ series, ...goods }) => ({
          ...goods,
          peak_month: series.toSorted((a, b) => b.qty - a.qty)[0]?.month ?? '',
        })),
        monthly: Object.fromEntries(top.map(({ sku, series }) => [sku, series])),
      }
    },
  ),
  route(
    'GET /api/export/products',
    { right: 'products', query: { marketplace: field.text(40).default('all') } },
    (call) => {
      // Export needs this permission on top of the route's right, and it is asked for before any
      // listing is read.
      call.need('bulk_export')
      // The object keys become the column headings. The cost column is left out altogether for
      // those who may not see costs, not merely blank.
      const rows = shownListings(call, call.query.marketplace).map((card) => {
        const { price, original_price } = cardPrice(card, call.now)
        return {
          ID: card.product_id,
          Маркетплейс: card.marketplace,
          ФОП: shopNameOf(call.store, card),
          Артикул: shownSku(card.sku),
          Назва: card.name,
          Ціна: price,
          'Ціна до знижки': original_price,
          Залишок: card.qty,
          ...(maySeeCosts(call.user) && { Собівартість: shownCost(call, card) }),
        }
      })
      // Without a chosen shop the middle part falls away, leaving "tovary" and the day.
      const name = ['tovary', call.store.shop.get(call.shopId ?? 0)?.name, kyivDay(call.now)].filter(Boolean).join('_')
      return file({ name: `${name}.csv`, type: 'text/csv; charset=utf-8', bytes: csv(rows) })
    },
  ),
]
