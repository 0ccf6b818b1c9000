import type { AdProjectRecord } from '../adProject'
import { adsParseNumber } from '../adsFormat'
import {
  type AdCalcResult,
  type AdCampaignRecord,
  type AdCurrency,
  type AdTexts,
  type CalcInput,
  type CampaignBody,
  EMPTY_AD_TEXTS,
} from '../campaign'
import { loadStoredJson, saveStoredJson } from '../hub/storedJson'

export interface CampaignWizardState {
  step: number
  projectId: string
  /** The chosen creatives, in the order chosen. */
  sel: number[]
  texts: AdTexts
  /** The texts as the AI wrote them last: what differs is the seller's own. */
  written?: AdTexts
  calcIn: CalcInput
  /** The daily budget of one creative, as typed. */
  per: string
  currency: AdCurrency
  name: string
  campaignId: number | null
  /** The campaign as it was saved when these edits began: what has changed since is a colleague's work. */
  opened?: CampaignBody
  /** A first save that nobody has seen answered: it may have made the campaign. */
  sent?: CampaignBody
  /** The launch steps that are ticked. */
  done: number[]
}

export const STEP = { product: 0, creatives: 1, texts: 2, budget: 3, launch: 4 }

export const newWizardState: CampaignWizardState = {
  step: STEP.product,
  projectId: '',
  sel: [],
  texts: EMPTY_AD_TEXTS,
  calcIn: { delivery_uah: '0', refund_cost_uah: '0' },
  per: '',
  currency: 'USD',
  name: '',
  campaignId: null,
  done: [],
}

export function wizardStateFromCampaign({
  id,
  name,
  project,
  items,
  texts,
  currency,
  calc = {},
  per_creative_daily,
}: AdCampaignRecord): CampaignWizardState & { opened: CampaignBody } {
  const typedOnly = (source: string | undefined, figure: number | null | undefined) =>
    source === 'manual' && figure != null ? String(figure) : undefined
  const state: CampaignWizardState = {
    ...newWizardState,
    name,
    currency,
    step: STEP.launch,
    campaignId: id,
    projectId: String(project?.id ?? ''),
    sel: items.flatMap(({ creative }) => creative?.id ?? []),
    texts: { ...EMPTY_AD_TEXTS, ...texts },
    per: String(per_creative_daily),
    calcIn: {
      delivery_uah: String(calc.delivery_uah ?? 0),
      refund_cost_uah: String(calc.refund_cost_uah ?? 0),
      cost_uah: typedOnly(calc.cost_source, calc.cost_uah),
      buyout_pct: typedOnly(calc.buyout_source, calc.buyout_pct),
    },
  }
  return { ...state, opened: campaignBody(state, per_creative_daily) }
}

/** What is saved of a campaign. */
export const campaignBody = (state: CampaignWizardState, daily: number): CampaignBody => ({
  project_id: Number(state.projectId),
  creative_ids: state.sel,
  texts: state.texts,
  currency: state.currency,
  per_creative_daily: daily,
  calc: state.calcIn,
  name: state.name || undefined,
})
export const BODY_NAMES = {
  project_id: 'Товар',
  creative_ids: 'Креативи',
  texts: 'Тексти',
  currency: 'Валюта',
  per_creative_daily: 'Бюджет креативу на день',
  calc: 'Розрахунок',
  name: 'Назва',
}

/** A draft's later edits have a place of their own: another campaign may be unfinished too. */
const keyOf = (draftId?: number) => (draftId ? (`adshub_wizard_${draftId}` as const) : 'adshub_wizard')

/** The launch step is reached only through a new save. */
export function restoredWizardState(draftId?: number): CampaignWizardState | null {
  const stored = loadStoredJson<CampaignWizardState>(keyOf(draftId))
  return stored?.projectId ? { ...newWizardState, ...stored, step: Math.min(stored.step ?? 0, STEP.budget) } : null
}

/** Without where somebody is in it. */
const contentOf = (state: CampaignWizardState) => JSON.stringify({ ...state, step: 0, done: [] })

/**
 * Stores one wizard's state, and answers whether it is kept. There is one place for a new campaign: another one that lies
 * there unfinished, begun before this draft was opened or in another tab since, stays.
 */
export function wizardStore(draft?: AdCampaignRecord) {
  const contentThere = () => {
    const stored = restoredWizardState()
    return stored && contentOf(stored)
  }
  let own = draft ? null : contentThere()
  return (state: CampaignWizardState): boolean => {
    const { campaignId, step } = state
    const isFree = [null, own].includes(contentThere())
    // For another product it is no longer the draft that was opened, but a new campaign.
    if (isFree && campaignId !== draft?.id) {
      saveStoredJson(keyOf(), state)
      own = contentThere()
    }
    // At the launch step the server has all of it, also where the campaign was not opened as a draft.
    if (campaignId && step === STEP.launch) saveStoredJson(keyOf(campaignId), null)
    else if (draft && campaignId) {
      // One that was only looked at is read anew: a colleague may change it.
      const isUntouched = contentOf(state) === contentOf(wizardStateFromCampaign(draft))
      saveStoredJson(keyOf(campaignId), isUntouched ? null : state)
    }
    return isFree || campaignId !== null
  }
}

/** What is stored of a new campaign may be another, unfinished one: that stays. */
export function forgetStoredWizard(campaignId: number) {
  saveStoredJson(keyOf(campaignId), null)
  if (loadStoredJson<CampaignWizardState>(keyOf())?.campaignId === campaignId) saveStoredJson(keyOf(), null)
}

export const isEligible = ({ landing, moderation }: AdProjectRecord) =>
  Boolean(landing) && moderation?.verdict !== 'prohibited'

export function budgetOf({ per, currency }: CampaignWizardState, calc: AdCalcResult | undefined) {
  const usd = calc?.per_creative_daily_usd
  const advised = calc && currency === 'UAH' ? Math.round(calc.per_creative_daily_usd * calc.usd_rate) : usd
  return { advised, daily: adsParseNumber(per) ?? advised ?? 0 }
}
