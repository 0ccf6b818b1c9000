/*
 * Turns the goods that a market run has found into the numbers and the words of its report.
 * figuresOfRun settles on one measure of demand for the marketplace and uses it for the price
 * bands, the seller ranking and the totals, so that their shares can be compared. conclusionOn
 * writes its text from those finished figures and recounts nothing. sellerSnapshots stands apart:
 * it asks for the goods of the run once for each weekly date and groups them by seller.
 */
import {
  demandWords,
  type MarketKpi,
  type MarketReportRecord,
  marketVerdict,
  type PriceSegment,
  type SellerSnapshot,
} from '@/products/marketReport'
import { addDays, kyivDay } from '../core/days'
import { splitSum, sumOf } from '../core/money'
import { groupBy, percentOf } from '../finance/sums'
import { type PlayedProduct, sellerUrl, topicOf } from './playedMarket'
import { productsOfRun, type RunFacts } from './runFacts'

type Products = readonly PlayedProduct[]
type DemandOf = (products: Products) => number
type Figures = Required<Omit<MarketReportRecord, 'run' | 'category'>>

const MOST_BANDS = 6
const BAND_WIDTHS = [50, 100, 200, 250, 500, 1_000, 2_000, 5_000]

/**
 * An empty list is divided by 1, so its mean doesn't become NaN.
 */
const meanOf = (products: Products, figureOf: (product: PlayedProduct) => number) =>
  sumOf(products, figureOf) / (products.length || 1)
const meanPrice = (products: Products) => Math.round(meanOf(products, ({ price }) => price))
const sellersOf = (products: Products) => groupBy(products, ({ seller_id }) => seller_id)

function medianPrice(products: Products): number {
  const prices = products.map(({ price }) => price).sort((a, b) => a - b)
  // Four prices give 1.5, so the second and the third are averaged; three give 1, and both reads
  // hit the same price. An empty list ends at 0.
  const middle = (prices.length - 1) / 2
  return Math.round(((prices[Math.floor(middle)] ?? 0) + (prices[Math.ceil(middle)] ?? 0)) / 2)
}

function priceBands(products: Products, spread: number, demandOf: DemandOf): PriceSegment[] {
  // Takes the narrowest width that fits fewer than six times into the spread: 700 passes over 50
  // and 100 (14 and 7 times) and stops at 200 (3.5 times). From a spread of 30,000 up no listed
  // width will do, and 10,000 steps in.
  const width = BAND_WIDTHS.find((one) => spread / one < MOST_BANDS) ?? 10_000
  // A price is rounded down to the start of its band, so 437 at a width of 200 falls under 400. A
  // band without goods doesn't appear at all.
  const bands = [...groupBy(products, ({ price }) => Math.floor(price / width) * width)].sort(([a], [b]) => a - b)
  // Hundredths that add up to 1 are whole percents that add up to 100.
  const shares = splitSum(
    1,
    bands.map(([, own]) => demandOf(own)),
  )
  return bands.map(([from, own], place) => ({
    from,
    label: `${from}–${from + width} ₴`,
    demand_pct: Math.round((shares[place] ?? 0) * 100),
    products_count: own.length,
    sellers_count: sellersOf(own).size,
    median_price: medianPrice(own),
  }))
}

/** Every figure of a report, from the goods that the run has found. */
export function figuresOfRun(run: RunFacts, own = run.own): Figures {
  const { market } = topicOf(run.category_url)
  const products = productsOfRun(run)
  // Rozetka doesn't tell when a review was written.
  const demand_basis = market === 'rozetka' ? 'reviews_total' : 'reviews_30d'
  const demandOf: DemandOf = (some) => sumOf(some, (product) => product[demand_basis])
  const total_demand = demandOf(products)
  const prices = products.map(({ price }) => price)
  const price_stats = { median: medianPrice(products), min: Math.min(...prices), max: Math.max(...prices) }
  // The order matters twice: the top three are cut from the front, and top_sellers keeps it.
  const sellers = [...sellersOf(products).values()].sort((a, b) => demandOf(b) - demandOf(a))
  const top3 = percentOf(demandOf(sellers.slice(0, 3).flat()), total_demand)
  const price_segments = priceBands(products, price_stats.max - price_stats.min, demandOf)
  const ads_count = products.filter(({ is_promoted }) => is_promoted).length
  // A missing top3 share stays missing here instead of being rounded to a number; conclusionOn
  // reads it as 0.
  const kpi: MarketKpi = {
    marketplace: market,
    demand_basis,
    products_total: products.length,
    sellers_count: sellers.length,
    top3_pct: top3 && Math.round(top3),
    total_demand,
    avg_rating: Math.round(meanOf(products, ({ rating }) => rating ?? 0) * 10) / 10,
    ads_count,
    ads_pct: Math.round(percentOf(ads_count, products.length) ?? 0),
    price_segments,
    top_price_segment: price_segments.toSorted((a, b) => b.demand_pct - a.demand_pct)[0],
  }
  // `own` feeds nothing but the overlap, so a caller that passes a narrower list changes no other
  // figure. A price of 900 against a median of 750 gives 20.
  return {
    kpi,
    price_stats,
    top_sellers: sellers.map((own) => ({
      seller_id: own[0].seller_id,
      name: own[0].seller_name,
      url: sellerUrl(market, own[0].seller_id),
      products_count: own.length,
      demand_pct: percentOf(demandOf(own), total_demand),
      avg_price: meanPrice(own),
    })),
    top_products: products.toSorted((a, b) => b[demand_basis] - a[demand_basis]).slice(0, 30),
    overlap: own.map((goods) => ({
      ...goods,
      vs_median_pct: Math.round((goods.price / price_stats.median - 1) * 100),
    })),
  }
}

/** Each seller week by week, up to the day of the run. */
export function sellerSnapshots(run: RunFacts, days: number): Map<number, SellerSnapshot[]> {
  // A run that hasn't finished is dated by the moment it was queued.
  const last = kyivDay(run.finished_at ?? run.queued_at)
  const timelines = new Map<number, SellerSnapshot[]>()
  // Counting down puts the oldest day first in each timeline. 30 days hold 4 whole weeks, which
  // makes five dates, from 28 days back to the last day itself.
  for (let weeks = Math.floor(days / 7); weeks >= 0; weeks--) {
    const date = addDays(last, -7 * weeks)
    // A seller without goods on a date gets no snapshot for it, so timelines can have gaps and
    // differ in length.
    for (const [seller, own] of sellersOf(productsOfRun(run, date))) {
      const snapshot = {
        date,
        products_count: own.length,
        reviews_30d_total: sumOf(own, ({ reviews_30d }) => reviews_30d),
        avg_position: Math.round(meanOf(own, ({ position }) => position)),
        avg_price: meanPrice(own),
      }
      timelines.set(seller, [...(timelines.get(seller) ?? []), snapshot])
    }
  }
  return timelines
}

/**
 * The keys are the tones that marketVerdict returns; a new tone needs its sentence here.
 */
const VERDICTS = {
  success: 'Заходити варто: ринок відкритий, місце для нового продавця є.',
  warning: 'Заходити можна, але з виваженою ціною: конкуренція щільна.',
  danger: 'Заходити ризиковано: попит тримають кілька продавців.',
}

/** The played AI's words on a report. All who may open it read them, so they speak of no ФОП's own goods. */
export function conclusionOn({ kpi, price_stats }: Figures): string {
  const { top3_pct, sellers_count, total_demand, ads_pct, top_price_segment: band } = kpi
  // A share of exactly 30 still counts as a market where ads aren't needed.
  const ads = ads_pct > 30 ? 'без реклами нагору не потрапити' : 'нагору можна вийти й без реклами'
  // The second paragraph opens with its own "Усього", so that word is cut out of what demandWords
  // gives.
  return [
    `ВИСНОВОК: ${VERDICTS[marketVerdict(top3_pct ?? 0).tone]}`,
    `**Попит.** Усього ${demandWords(kpi).replace(' усього', '')}: ${total_demand}. Продавців — ${sellers_count}, троє найбільших мають ${top3_pct ?? 0}% попиту.`,
    `**Ціна.** Медіана — ${price_stats.median} ₴. Найбільше купують у діапазоні ${band?.label}: орієнтуйтеся на ${band?.median_price} ₴.`,
    `**Ризики.** Платні місця займають ${ads_pct}% видачі: ${ads}.`,
  ]
    .join('\n\n')
    .trim()
}
