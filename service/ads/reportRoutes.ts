/*
 * Computes two reports over a number of days: an overview of the ads hub and the results of each
 * creative. Both start from the launched ad sets, whose figures `summed` adds up; the overview
 * takes its order counts separately, from the orders marked as coming from ads. Arithmetic is done
 * on raw figures, and revenue, profit and targets pass through the `shown…` helpers only on their
 * way into the reply.
 */
import type { AdResultFigures, AdResultRow, AdResultsReport, OrderCounts } from '@/ads/campaign'
import type { AdsHubOverviewRecord } from '@/ads/hubRecords'
import { addDays, kyivDay } from '../core/days'
import { field } from '../core/fields'
import { rounded, sumIfKnown, sumOf } from '../core/money'
import type { RouteCall } from '../core/route'
import { adSettingsOf, isLandingOpen, projectRecord } from './adFacts'
import { adsRoute } from './adsRoute'
import { adSetsOf } from './campaignFacts'
import {
  type AdSetFigures,
  adSetFigures,
  shownCampaigns,
  shownProfit,
  shownRevenue,
  shownTarget,
  standingOf,
  targetOf,
} from './campaignViews'
import { creativeRecord, shownCreatives } from './creativeFacts'
import { tally, USD_RATE } from './economics'
import { judge } from './verdicts'

const PERIOD = { query: { days: field.whole(1, 365).default(30) } }
const MOST_LANDINGS = 5

type PeriodCall = RouteCall<unknown, { days: number }>
/**
 * Today counts as a day of the period: 1 gives today itself, 30 goes back 29 days.
 */
const firstDayOf = ({ now, query }: PeriodCall) => addDays(kyivDay(now), 1 - query.days)

/** Of every ad set that was ever launched, the newest campaign's first. */
const launchedFigures = (call: PeriodCall) =>
  shownCampaigns(call)
    .filter(({ launched_at }) => launched_at)
    .flatMap((campaign) =>
      adSetsOf(call.store, campaign).map((set) => adSetFigures(call, campaign, set, firstDayOf(call))),
    )

/**
 * Ratios are taken from the totals, not averaged over the parts: spending 100 and 300 for a
 * revenue of 400 and 600 gives a ROAS of 2.5, not the mean of 4 and 2.
 */
function summed(call: RouteCall, parts: readonly AdSetFigures[]): AdResultFigures {
  const count = (name: keyof OrderCounts) => sumOf(parts, ({ counts }) => counts[name])
  const spend_uah = sumOf(parts, (part) => part.spend_uah)
  const revenue = sumOf(parts, (part) => part.revenue)
  const orders = count('orders')
  // With no orders the cost per order is null, and with no spend the ROAS is null, so neither
  // divides by zero. The cost per order starts from the hryvnia sum to avoid rounding twice.
  return {
    spend_uah,
    orders,
    spend_usd: rounded(spend_uah / USD_RATE),
    canceled: count('canceled'),
    refused: count('refused'),
    delivered: count('delivered'),
    in_transit: count('in_transit'),
    revenue_uah: shownRevenue(call, revenue),
    profit_uah: shownProfit(
      call,
      sumIfKnown(parts, (part) => part.profit),
    ),
    cpo_usd: orders > 0 ? rounded(spend_uah / USD_RATE / orders) : null,
    roas: shownRevenue(call, spend_uah > 0 ? rounded(revenue / spend_uah) : null),
  }
}

function results(call: PeriodCall): AdResultsReport {
  // Sets with neither spend nor orders in the period are left out, so a creative that has only
  // such sets gets no row.
  const parts = launchedFigures(call).filter(({ spend, orders }) => spend > 0 || orders.length > 0)
  const items = call.store.creative.all().flatMap((creative): AdResultRow[] => {
    const own = parts.filter(({ set }) => set.creative_id === creative.id)
    if (!own[0]) return []
    // The figures add up all sets of the creative, but product, campaign, target and standing come
    // from the first one, which belongs to the newest campaign.
    const { campaign, set } = own[0]
    const figures = summed(call, own)
    // Asked for in dollars because `judge` compares it with `spend_usd`.
    const target = targetOf(campaign, 'USD')
    return [
      {
        ...figures,
        creative: creativeRecord(call.store, creative),
        product: { name: campaign.product_name },
        campaign: { name: campaign.name },
        target_usd: shownTarget(call, target),
        verdict: judge({ spend: figures.spend_usd, orders: figures.orders, target, ...standingOf(call, set) }),
      },
    ]
  })
  items.sort((one, other) => other.spend_usd - one.spend_usd)
  // The totals come from the parts and not from the rows, so a set whose creative is no longer
  // stored still counts in them.
  return { items, totals: summed(call, parts), usd_rate: USD_RATE, updated_at: call.at }
}

function overview(call: PeriodCall): AdsHubOverviewRecord {
  const { store, isShopShown } = call
  const firstDay = firstDayOf(call)
  // A mark shares its id with the order. Marks whose order is not found are skipped, as are orders
  // of hidden shops and those from before the period.
  const ordersOf = (marks: readonly { id: number }[]) =>
    marks
      .flatMap(({ id }) => store.order.get(id) ?? [])
      .filter(({ shop_id, date_created }) => isShopShown(shop_id) && kyivDay(date_created) >= firstDay)
  // Counts every marked order; the landings below count only those marked with their project.
  const { counts, revenue, cost } = tally(store, ordersOf(store.adOrder.all()))
  // Sets without spend or orders stay in, unlike in the results, because the number of launched
  // sets decides the campaign step.
  const launched = launchedFigures(call)
  const { spend_usd, spend_uah } = summed(call, launched)
  // Only orders with an outcome enter the buyout: 8 delivered, 2 refused and 5 in transit give 80
  // %. Before the first outcome it is null, not 0.
  const finished = counts.delivered + counts.refused
  const projects = store.adProject.all().filter(({ shop_id }) => isShopShown(shop_id))
  const landings = projects.map((project) => {
    const { product, landing } = projectRecord(call, project)
    const own = tally(store, ordersOf(store.adOrder.where('project_id', project.id)))
    const { image, name, sku } = product
    const { orders, delivered } = own.counts
    return {
      landing_id: project.id,
      image,
      name,
      sku,
      slug: landing?.slug ?? '',
      orders,
      delivered,
      revenue: shownRevenue(call, own.revenue),
    }
  })
  const pixel_id = adSettingsOf(store).meta_pixel_id
  const landings_published = projects.filter(({ id }) => isLandingOpen(store.landing.get(id))).length
  const creatives = shownCreatives(call).filter(({ archived }) => !archived).length
  // Each value is read as a yes or no later: an empty string or a zero means that the step is not
  // done. The order of the keys is the order in the reply.
  const steps = {
    pixel: pixel_id,
    landing_published: landings_published,
    creatives,
    campaign: launched.length,
    domain: false,
  }
  // An unknown cost makes the profit null instead of passing revenue off as profit. Landings
  // without orders are dropped before the list is sorted and cut to five.
  return {
    spend_usd,
    pixel_id,
    landings_published,
    creatives,
    spend_manual: spend_uah,
    orders: counts.orders,
    in_progress: counts.in_transit,
    delivered: counts.delivered,
    refused_returned: counts.refused,
    buyout_pct: finished > 0 ? rounded((counts.delivered / finished) * 100) : null,
    profit: shownProfit(call, cost === null ? null : revenue - cost - spend_uah),
    cost_per_order_usd: spend_usd > 0 && counts.orders > 0 ? rounded(spend_usd / counts.orders) : null,
    roas: shownRevenue(call, spend_uah > 0 ? rounded(revenue / spend_uah) : null),
    next_steps: Object.entries(steps).map(([key, reached]) => ({ key, done: Boolean(reached) })),
    top_landings: landings
      .filter(({ orders }) => orders > 0)
      .sort((one, other) => other.orders - one.orders)
      .slice(0, MOST_LANDINGS),
  }
}

export default [
  adsRoute('GET /api/adshub/overview', PERIOD, overview),
  adsRoute('GET /api/adshub/results', PERIOD, results),
]
