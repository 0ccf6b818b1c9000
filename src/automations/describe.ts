import { formatUah } from '@/core/format'
import { SITE_ORIGIN } from '@/core/ownPages'
import {
  type AutomationRuleRecord,
  actionText,
  CARRIER_OPTIONS,
  eventLabel,
  fillVariables,
  PAYMENT_CONDITIONS,
  type RatingFilter,
  REPLY_KINDS,
  RULE_ACTIONS,
  RULE_DELAYS,
  RULE_MARKETPLACE_LABELS,
  type RuleActionRecord,
  type RuleConditions,
  type WaybillOptions,
  WORK_HOURS,
} from './rule'

const SAMPLE_VALUES = {
  відповідь: 'Скасуйте, будь ласка, вже не актуально',
  імʼя: 'Олена',
  номер: '384512907',
  ТТН: '20451234567890',
  сума: '1 299',
  майданчик: 'Prom',
  до_оплати: '390',
  посилання: `${SITE_ORIGIN}/pay/…`,
}
export const fillSampleValues = (text: string | undefined) => fillVariables(text, SAMPLE_VALUES)

const phrases = (...all: unknown[]) => all.filter((one): one is string => typeof one === 'string' && one !== '')
const lowerFirst = (text: string) => text.charAt(0).toLowerCase() + text.slice(1)

export function formatDelayHours(hours: number | null | undefined): string {
  if (!hours) return ''
  return hours % 24 === 0 ? `${hours / 24} дн.` : `${hours} год`
}

export function describeTiming({ delay, delay_hours, still }: AutomationRuleRecord): string {
  if (delay !== 'custom') return RULE_DELAYS[delay]?.phrase ?? 'одразу'
  return `через ${formatDelayHours(delay_hours)}${still ? ', якщо досі в цьому статусі' : ''}`
}

export const hasRatingFilter = ({ rating, no_rating, carriers }: RatingFilter = {}) =>
  Boolean(rating || no_rating === 'skip' || carriers?.length)

export const describeRatingFilter = ({ rating, no_rating, carriers }: RatingFilter = {}) =>
  phrases(
    rating === 'high' && 'лише покупці з високим викупом на Розетці',
    rating === 'mid_high' && 'покупці із середнім і високим викупом на Розетці',
    no_rating === 'skip' && 'без рейтингу на Розетці — пропускати',
    phrases(...(carriers ?? []).map((key) => CARRIER_OPTIONS[key])).join(' / '),
  )

const uah = (sum: number | string) => formatUah(sum, { unit: 'грн', digits: 'plain' })

const describeConditions = (conditions: RuleConditions) =>
  phrases(
    ...(conditions.marketplaces ?? []).map((key) => RULE_MARKETPLACE_LABELS[key]),
    conditions.min_sum && `від ${uah(conditions.min_sum)}`,
    conditions.max_sum && `до ${uah(conditions.max_sum)}`,
    conditions.payment && PAYMENT_CONDITIONS[conditions.payment]?.toLowerCase(),
    conditions.buyer === 'low' && 'покупець з низьким викупом',
    conditions.buyer === 'mid_low' && 'покупець із середнім чи низьким викупом',
    ...describeRatingFilter(conditions),
    conditions.no_ttn && 'ще без ТТН',
    conditions.reply && REPLY_KINDS[conditions.reply]?.phrase,
  ).join(', ')

export function describeRule(rule: AutomationRuleRecord): string {
  const conditions = describeConditions(rule.conditions ?? {})
  const actions = phrases(...rule.actions.map(({ type }) => RULE_ACTIONS[type]?.label)).map(lowerFirst)
  const hours = rule.work_hours ? `, ${rule.work_from ?? WORK_HOURS.from}–${rule.work_to ?? WORK_HOURS.to}` : ''
  const when = `Коли ${eventLabel(rule.event)}${conditions && ` (${conditions})`}`
  return `${when} → ${actions.join(' + ')}, ${describeTiming(rule)}${hours}`
}

function describePayer({ payer, payer_from }: WaybillOptions) {
  if (payer === 'sender_from') return `від ${uah(payer_from || '…')} доставку оплачуєте ви, менше — покупець`
  return payer === 'sender' ? 'доставку оплачуєте ви' : 'доставку оплачує покупець'
}

export function describeWaybillOptions(options: WaybillOptions = {}): string {
  const { weight_mode, weight, places, declared, declared_value, description } = options
  return phrases(
    describePayer(options),
    weight_mode === 'fixed' ? `${String(weight || '…').replace('.', ',')} кг` : 'вага з налаштувань ФОПа',
    Number(places) > 1 && `місць: ${places}`,
    declared === 'fixed' ? `оголошена вартість ${uah(declared_value || '…')}` : 'оголошена вартість — сума замовлення',
    description?.trim() && `опис «${description.trim()}»`,
  ).join(' · ')
}

/** With its own words, by which two alike can be told apart. */
export const describeAction = (action: RuleActionRecord) =>
  phrases(
    RULE_ACTIONS[action.type]?.label,
    action.type === 'ttn' ? describeWaybillOptions(action) : actionText(action),
  ).join(': ')

export const hasCustomWaybillOptions = (options: WaybillOptions = {}) =>
  describeWaybillOptions(options) !== describeWaybillOptions({})
