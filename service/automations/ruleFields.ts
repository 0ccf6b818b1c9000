import {
  type AutomationRuleRecord,
  CARRIER_OPTIONS,
  eventLabel,
  isActionAllowed,
  LOW_RATING_OPTIONS,
  MOST_ACTIONS,
  missingText,
  PAY_AMOUNTS,
  PAY_METHODS,
  PAYMENT_CONDITIONS,
  RATING_OPTIONS,
  REPLY_KINDS,
  RULE_ACTIONS,
  RULE_DELAYS,
  RULE_EVENTS,
  type RuleActionRecord,
  SMS_CHANNELS,
  unfillable,
  WAYBILL_DECLARED_MODES,
  WAYBILL_PAYERS,
  WAYBILL_WEIGHT_MODES,
  type WaybillOptions,
  WORK_HOURS,
} from '@/automations/rule'
import { keysOf } from '@/core/collections'
import { field } from '../core/fields'
import { refuse } from '../core/refusal'

const keyOf = <Key extends string>(table: Record<Key, unknown>) => field.oneOf(keysOf(table))
const SUM = field.maybe(field.amount())
export const TEXT = field.text(1_000).optional()
export const FIXED_DELAY = keyOf(RULE_DELAYS)

export const RATING_FILTER = {
  rating: field.maybe(keyOf(RATING_OPTIONS)),
  no_rating: field.maybe(field.oneOf(['skip'])),
  carriers: field.maybe(field.list(keyOf(CARRIER_OPTIONS), 10)),
}
export const WAYBILL_OPTIONS = {
  payer: keyOf(WAYBILL_PAYERS).optional(),
  payer_from: SUM,
  weight_mode: keyOf(WAYBILL_WEIGHT_MODES).optional(),
  weight: field.maybe(field.number(0, 1_000)),
  places: field.maybe(field.whole(0, 100)),
  declared: keyOf(WAYBILL_DECLARED_MODES).optional(),
  declared_value: SUM,
  description: field.text(100).optional(),
}
const CONDITIONS = field.object({
  ...RATING_FILTER,
  buyer: field.maybe(keyOf(LOW_RATING_OPTIONS)),
  marketplaces: field.maybe(field.list(field.text(40), 20)),
  shop_ids: field.maybe(field.list(field.id(), 200)),
  min_sum: SUM,
  max_sum: SUM,
  payment: field.maybe(keyOf(PAYMENT_CONDITIONS)),
  no_ttn: field.flag().optional(),
  reply: field.maybe(keyOf(REPLY_KINDS)),
})
const ACTION = field.object({
  ...WAYBILL_OPTIONS,
  type: keyOf(RULE_ACTIONS),
  text: TEXT,
  title: TEXT,
  priority: field.oneOf(['low', 'normal', 'high']).optional(),
  amount: keyOf(PAY_AMOUNTS).optional(),
  value: SUM,
  method: keyOf(PAY_METHODS).optional(),
  channel: keyOf(SMS_CHANNELS).optional(),
})
export const RULE = field.object({
  name: field.text(120),
  event: keyOf(RULE_EVENTS),
  enabled: field.flag(),
  conditions: CONDITIONS,
  actions: field.list(ACTION, 50),
  delay: field.oneOf([...keysOf(RULE_DELAYS), 'custom']),
  delay_hours: field.maybe(field.id()),
  still: field.flag().optional(),
  work_hours: field.flag().optional(),
  work_from: field.maybe(field.whole(0, 23)),
  work_to: field.maybe(field.whole(1, 24)),
})

export function checkWaybillOptions({
  payer,
  payer_from,
  weight_mode,
  weight,
  declared,
  declared_value,
}: WaybillOptions) {
  if (payer === 'sender_from' && !payer_from) refuse(400, 'Вкажіть суму, від якої доставку оплачуєте ви')
  if (weight_mode === 'fixed' && !weight) refuse(400, 'Вкажіть вагу посилки')
  if (declared === 'fixed' && !declared_value) refuse(400, 'Вкажіть оголошену вартість')
}
function checkPayment({ amount, value }: RuleActionRecord) {
  if (amount === 'percent' && (!value || Number(value) > 100)) refuse(400, 'Відсоток — від 1 до 100')
  if (amount === 'fixed' && !value) refuse(400, 'Вкажіть суму рахунку')
}

export function checkBuyerText(action: { type: string; text?: string }) {
  const gap = unfillable(action)
  if (gap) refuse(400, `У тексті покупцю лишилося ${gap} — впишіть потрібне замість нього або приберіть`)
}

export function checkRule(rule: AutomationRuleRecord) {
  const { actions, delay, delay_hours, work_from, work_to } = rule
  if (actions.length < 1 || actions.length > MOST_ACTIONS) refuse(400, `У правилі — від 1 до ${MOST_ACTIONS} дій`)
  if (delay === 'custom' && (!delay_hours || delay_hours > 720)) refuse(400, 'Затримка — від 1 години до 30 днів')
  if ((work_to ?? WORK_HOURS.to) <= (work_from ?? WORK_HOURS.from))
    refuse(400, 'Кінець робочих годин — після їх початку')
  for (const action of actions) {
    if (!isActionAllowed(action.type, rule))
      refuse(400, `Дія «${RULE_ACTIONS[action.type].label}» недоступна для події «${eventLabel(rule.event)}»`)
    if (action.type === 'ttn') checkWaybillOptions(action)
    if (action.type === 'pay') checkPayment(action)
    if (rule.enabled) checkBuyerText(action)
  }
  const missing = missingText(actions)
  if (missing) refuse(400, missing)
}
