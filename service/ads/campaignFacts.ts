import type { AdCalcResult, AdCurrency, AdTexts, CampaignStatus } from '@/ads/campaign'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import type { OrderFacts } from '../orders/orderFacts'
import { USD_RATE } from './economics'

export interface CampaignFacts {
  id: number
  project_id: number
  shop_id: number
  /** As it was called when the campaign was saved: the project may be deleted. */
  product_name: string
  name: string
  status: CampaignStatus
  currency: AdCurrency
  texts: AdTexts
  per_creative_daily: number
  calc: AdCalcResult
  launched_at: string | null
}

export interface AdSetFacts {
  id: number
  campaign_id: number
  creative_id: number
  slot: 'test' | 'scale'
  status: 'active' | 'paused'
  daily_budget: number
  budget_changed_at: string | null
  /** By Kyiv days, in the campaign's currency. */
  spends: { day: string; amount: number }[]
}

declare module '../core/facts' {
  interface Facts {
    adCampaign: CampaignFacts
    adSet: AdSetFacts
  }
}

export const adSetsOf = (store: Store, { id }: { id: number }) =>
  store.adSet.where('campaign_id', id).toSorted((one, other) => one.id - other.id)

export function replaceAdSets(store: Store, campaign: CampaignFacts, creativeIds: readonly number[]) {
  for (const { id } of adSetsOf(store, campaign)) store.adSet.remove(id)
  return creativeIds.map((creative_id) =>
    store.adSet.put({
      id: store.adSet.nextId(),
      campaign_id: campaign.id,
      creative_id,
      slot: 'test',
      status: 'active',
      daily_budget: campaign.per_creative_daily,
      budget_changed_at: null,
      spends: [],
    }),
  )
}

/** Replaces that day's value. */
export function setSpend(store: Store, set: AdSetFacts, day: string, amount: number) {
  const others = set.spends.filter((spend) => spend.day !== day)
  const spends = amount > 0 ? [...others, { day, amount: rounded(amount) }] : others
  store.adSet.put({ ...set, spends: spends.sort((one, other) => one.day.localeCompare(other.day)) })
}

export const inUah = ({ currency }: CampaignFacts, amount: number) => (currency === 'UAH' ? amount : amount * USD_RATE)

/** What a campaign has cost on the days that count, in hryvnias. */
export const adSpendOf = (store: Store, campaign: CampaignFacts, isCounted: (day: string) => boolean) =>
  sumOf(adSetsOf(store, campaign), ({ spends }) =>
    rounded(
      inUah(
        campaign,
        sumOf(spends, ({ day, amount }) => (isCounted(day) ? amount : 0)),
      ),
    ),
  )

/** One creative may run in several campaigns of a product: its order counts for the last one launched before it. */
export function ordersOfAdSet(store: Store, campaign: CampaignFacts, set: AdSetFacts): OrderFacts[] {
  const launches = store.adSet
    .where('creative_id', set.creative_id)
    .flatMap(({ campaign_id }) => store.adCampaign.get(campaign_id) ?? [])
    .filter(({ project_id, launched_at }) => launched_at && project_id === campaign.project_id)
    .sort((one, other) => String(one.launched_at).localeCompare(String(other.launched_at)))
  const campaignAt = (time: string) =>
    launches.findLast(({ launched_at }) => String(launched_at) <= time) ?? launches[0]
  return store.adOrder
    .where('creative_id', set.creative_id)
    .filter(({ project_id }) => project_id === campaign.project_id)
    .flatMap(({ id }) => store.order.get(id) ?? [])
    .filter(({ date_created }) => campaignAt(date_created)?.id === campaign.id)
}
