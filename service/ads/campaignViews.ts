import type { AdCampaignItemRecord, AdCampaignRecord } from '@/ads/campaign'
import { hiddenFieldsOf, maySeeCosts } from '@/core/access'
import { addDays, kyivDay, timeBefore } from '../core/days'
import { rounded, sumOf } from '../core/money'
import type { RouteCall } from '../core/route'
import { adSettingsOf, landingUrl, productOfProject } from './adFacts'
import { isInStock } from './adProducts'
import { type AdSetFacts, adSetsOf, type CampaignFacts, inUah, ordersOfAdSet } from './campaignFacts'
import { creativeCode, creativeRecord } from './creativeFacts'
import { outcomeOf, shownCalc, tally } from './economics'
import { slugOf } from './slugs'
import { judge } from './verdicts'

const SERIES_DAYS = 14
const BUDGET_REST_DAYS = 2

export const shownRevenue = <T>({ user }: RouteCall, figure: T) => (hiddenFieldsOf(user).has('revenue') ? null : figure)
export const shownProfit = ({ user }: RouteCall, profit: number | null) =>
  profit !== null && maySeeCosts(user) ? rounded(profit) : null

export const shownCampaigns = ({ store, isShopShown }: RouteCall) =>
  store.adCampaign
    .all()
    .filter(({ shop_id }) => isShopShown(shop_id))
    .sort((one, other) => other.id - one.id)

/** Ads are judged by it for everybody: whoever may not see costs runs them too, and is only not told the figure. */
export function targetOf({ calc: { max_cpa_uah, max_cpa_usd } }: CampaignFacts, currency: string): number | null {
  const target = currency === 'UAH' ? max_cpa_uah : max_cpa_usd
  return target && target > 0 ? target : null
}

export const shownTarget = ({ user }: RouteCall, target: number | null) => (maySeeCosts(user) ? target : null)

/** What an ad set has spent and brought from that day on. */
export function adSetFigures({ store }: RouteCall, campaign: CampaignFacts, set: AdSetFacts, firstDay = '') {
  const orders = ordersOfAdSet(store, campaign, set).filter((order) => kyivDay(order.date_created) >= firstDay)
  const { counts, revenue, cost } = tally(store, orders)
  const spend = sumOf(set.spends, ({ day, amount }) => (day >= firstDay ? amount : 0))
  const spend_uah = rounded(inUah(campaign, spend))
  const carriage = counts.delivered * campaign.calc.delivery_uah + counts.refused * campaign.calc.refund_cost_uah
  const profit = cost === null ? null : revenue - cost - carriage - spend_uah
  return { campaign, set, orders, counts, spend, spend_uah, revenue, profit }
}
export type AdSetFigures = ReturnType<typeof adSetFigures>

export function standingOf({ store, now }: RouteCall, { campaign_id, slot, budget_changed_at }: AdSetFacts) {
  const project = store.adProject.get(store.adCampaign.get(campaign_id)?.project_id ?? 0)
  const product = project && productOfProject(store, project, now)
  return {
    isSoldOut: product !== undefined && !isInStock(product),
    isScaled: slot === 'scale',
    mayRaise: (budget_changed_at ?? '') <= timeBefore(now, BUDGET_REST_DAYS),
  }
}

function itemRecord(call: RouteCall, campaign: CampaignFacts, set: AdSetFacts): AdCampaignItemRecord {
  const { store, now, origin } = call
  const { orders, counts, spend, spend_uah, profit } = adSetFigures(call, campaign, set)
  const today = kyivDay(now)
  const spendOn = (day: string) => set.spends.find((one) => one.day === day)?.amount ?? 0
  const orderDays = orders
    .filter((order) => outcomeOf(order) !== 'canceled')
    .map((order) => kyivDay(order.date_created))
  const days = Array.from({ length: SERIES_DAYS }, (_, place) => addDays(today, place + 1 - SERIES_DAYS))
  const target = targetOf(campaign, campaign.currency)
  const creative = store.creative.get(set.creative_id)
  const landing = store.landing.get(campaign.project_id)
  const marks = `utm_source=meta&utm_medium=paid&utm_campaign=${slugOf(campaign.name)}&utm_content=${creativeCode(set.creative_id)}`
  return {
    id: set.id,
    slot: set.slot,
    status: set.status,
    daily_budget: set.daily_budget,
    creative: creative && creativeRecord(store, creative),
    ...counts,
    spend,
    spend_uah,
    target: shownTarget(call, target),
    spend_today: spendOn(today),
    first_spend: set.spends[0]?.day ?? '',
    cpo: counts.orders > 0 ? rounded(spend / counts.orders) : null,
    profit_uah: shownProfit(call, profit),
    series: days.map((day) => [spendOn(day), orderDays.filter((one) => one === day).length]),
    verdict: judge({ spend, orders: counts.orders, target, ...standingOf(call, set) }),
    url: landing ? `${landingUrl(origin, landing)}?${marks}` : '',
  }
}

export function campaignRecord(call: RouteCall, campaign: CampaignFacts): AdCampaignRecord {
  const { id, name, status, currency, texts, per_creative_daily } = campaign
  return {
    id,
    name,
    status,
    currency,
    texts,
    per_creative_daily,
    slug: slugOf(name),
    project: { id: campaign.project_id, name: campaign.product_name, landing_preview: true },
    items: adSetsOf(call.store, campaign).map((set) => itemRecord(call, campaign, set)),
    totals: { target: shownTarget(call, targetOf(campaign, currency)) },
    calc: shownCalc(call.user, campaign.calc),
    pixel_id: adSettingsOf(call.store).meta_pixel_id,
  }
}
