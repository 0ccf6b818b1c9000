import type { ModerationIssue } from './adProject'
import type { CreativeRecord } from './creative'

export type AdCurrency = 'USD' | 'UAH'
export type CampaignStatus = 'draft' | 'live' | 'paused' | 'archived'

export const AD_TEXT_KINDS = ['primary', 'headlines', 'descriptions'] as const
export type AdTextKind = (typeof AD_TEXT_KINDS)[number]
/** A box that was never filled is null. */
export type AdTexts = Record<AdTextKind, (string | null)[]>
export const EMPTY_AD_TEXTS: AdTexts = { primary: [], headlines: [], descriptions: [] }
export const AD_TEXT_COUNTS = { primary: 5, headlines: 5, descriptions: 3 }
export const AD_TEXT_LIMITS = { primary: 125, headlines: 40, descriptions: 27 }
export const filledTexts = (texts: AdTexts[AdTextKind]) => texts.filter((text): text is string => Boolean(text?.trim()))

export interface WrittenTexts {
  texts: AdTexts
  issues?: ModerationIssue[]
  ai?: { used_ai: boolean; error?: string }
}

export const CALC_FIELDS = [
  'price_uah',
  'cost_uah',
  'delivery_uah',
  'refund_cost_uah',
  'buyout_pct',
  'usd_rate',
] as const
export type CalcField = (typeof CALC_FIELDS)[number]
/** As typed. */
export type CalcInput = Partial<Record<CalcField, string>>

export interface CampaignBody {
  project_id: number
  creative_ids: number[]
  texts: AdTexts
  currency: AdCampaignRecord['currency']
  per_creative_daily: number
  calc: CalcInput
  /** Without one the server names the campaign. */
  name: string | undefined
}
export type AdSetChange = Partial<Pick<AdCampaignItemRecord, 'status' | 'slot' | 'daily_budget'>>

export interface AdCalcResult {
  price_uah: number
  cost_uah: number | null
  delivery_uah: number
  refund_cost_uah: number
  buyout_pct: number
  usd_rate: number
  cost_source: string
  buyout_source: string
  buyout_finished: number
  max_cpa_uah: number | null
  max_cpa_usd: number | null
  per_creative_daily_usd: number
  formula: string
  warning?: string
}

export interface AdVerdict {
  key: string
  label: string
  hint: string
  action?: 'up' | 'pause' | 'scale'
}

export interface OrderCounts {
  /** Without the cancelled ones. */
  orders: number
  delivered: number
  refused: number
  in_transit: number
  canceled: number
}

/** One ad set, which carries one creative. Sums are in the campaign's currency unless their name says otherwise. */
export interface AdCampaignItemRecord extends OrderCounts {
  id: number
  slot: 'test' | 'scale'
  status: 'active' | 'paused'
  creative?: CreativeRecord
  daily_budget: number
  spend: number
  spend_uah: number
  spend_today: number
  first_spend: string
  cpo: number | null
  target?: number | null
  profit_uah: number | null
  series: [spend: number, orders: number][]
  verdict: AdVerdict
  url: string
}

export interface AdCampaignRecord {
  id: number
  name: string
  slug: string
  status: CampaignStatus
  currency: AdCurrency
  project?: { id: number; name: string; landing_preview: boolean }
  items: AdCampaignItemRecord[]
  totals?: { target?: number | null }
  texts: AdTexts
  per_creative_daily: number
  calc?: Partial<AdCalcResult>
  pixel_id: string
}

export interface AdResultFigures extends OrderCounts {
  spend_usd: number
  spend_uah: number
  revenue_uah: number | null
  profit_uah: number | null
  cpo_usd: number | null
  roas: number | null
}
export interface AdResultRow extends AdResultFigures {
  creative: CreativeRecord
  product?: { name: string }
  campaign?: { name: string }
  target_usd?: number | null
  verdict: AdVerdict
}
export interface AdResultsReport {
  items: AdResultRow[]
  totals?: AdResultFigures
  usd_rate: number
  updated_at: string
}

export const WINNER_ORDERS = 3
export const VERDICT_TONES: Record<string, string> = { good: 'good', winner: 'good', expensive: 'bad', weak: 'warn' }

export function costPerOrderTone(cost: number | null, target: number | null | undefined) {
  if (cost === null) return 'dim'
  if (!target) return undefined
  if (cost <= target) return 'good'
  return cost > 2 * target ? 'bad' : undefined
}
export const profitTone = (profit: number | null) => (profit ? (profit > 0 ? 'good' : 'bad') : undefined)

/** By a fifth: more makes Meta learn anew. */
export const raisedBudget = (daily: number) => Math.round(daily * 120) / 100
