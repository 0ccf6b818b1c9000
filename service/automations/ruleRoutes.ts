import { failedCondition } from '@/automations/conditions'
import { type AutomationRuleRecord, missingText, type RulePreview, ruleName } from '@/automations/rule'
import { hasRight, mayUseShop } from '@/core/access'
import { canWriteToBuyer } from '../conversations/chatFacts'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { type RouteCall, refuse, route } from '../core/route'
import { orderIndex } from '../orders/orderIndex'
import { notePause, type RuleFacts } from './automations'
import { filledText } from './outcome'
import { checkRule, RULE } from './ruleFields'
import { countSince } from './runFacts'
import { followDelay } from './triggers'

const askedRule = ({ store, params }: RouteCall) =>
  store.automationRule.get(Number(params.id)) ?? refuse(404, 'Правило не знайдено')

function saveRule(store: Store, rule: RuleFacts) {
  checkRule(rule)
  return store.automationRule.put({ ...rule, name: ruleName(rule) })
}

const TRIED_ORDERS = 200
const SAMPLE_REPLIES = {
  confirm: 'Так, підтверджую',
  cancel: 'Скасуйте, будь ласка, вже не актуально',
  question: 'Коли відправите?',
}

/** On the latest order that fits, with a chat where the rule writes to the buyer; else on the latest of all. */
function previewOf({ store, user, body: rule, origin, at }: RouteCall<AutomationRuleRecord>): RulePreview {
  const missing = missingText(rule.actions)
  if (missing) refuse(400, missing)
  // The preview tells of a buyer, so it takes only orders that this person could open.
  const known = hasRight(user, 'orders') ? orderIndex(store).newestFirst : []
  const recent = known
    .filter(({ shop_id, marketplace }) => marketplace !== 'pos' && mayUseShop(user, shop_id))
    .slice(0, TRIED_ORDERS)
  const fitting = recent.filter((one) => !failedCondition(rule.conditions, one))
  const isWriting = rule.actions.some(({ type }) => type === 'chat' || type === 'pay')
  const order = (isWriting && fitting.find((one) => canWriteToBuyer(store, one))) || fitting[0] || recent[0]
  if (!order) return { message: 'Замовлень ще немає — показую на прикладі.' }
  const why_not = failedCondition(rule.conditions, order)
  const run = { reply: { id: 0, text: SAMPLE_REPLIES[rule.conditions.reply ?? 'cancel'] } }
  const toCome = { посилання: `${origin}/pay/…`, ТТН: order.ttn || '20450000000000' }
  return {
    order: { marketplace: order.marketplace, id: order.order_id, price: order.amount_total },
    matches: !why_not,
    why_not,
    actions: rule.actions.map((action) => ({
      text: filledText({ store, order, action, run, origin, at }, toCome) || undefined,
    })),
  }
}

export default [
  route('GET /api/automations', { right: 'automations' }, ({ store, now }) => {
    const firedOf = (id: number) =>
      countSince(store.automationRun.where('source', `rule:${id}`), 'done', timeBefore(now, 7))
    const rules = store.automationRule.all().toSorted((one, other) => one.id - other.id)
    return { rules: rules.map((rule): AutomationRuleRecord => ({ ...rule, fired_7d: firedOf(rule.id) })) }
  }),
  route('POST /api/automations', { right: 'settings', body: RULE }, ({ store, body }) =>
    saveRule(store, { ...body, id: store.automationRule.nextId() }),
  ),
  route('PATCH /api/automations/:id', { right: 'settings', body: RULE.partial() }, (call) => {
    const before = askedRule(call)
    const rule = saveRule(call.store, { ...before, ...call.body })
    notePause(call.store, `rule:${rule.id}`, [before.enabled, rule.enabled], call.at)
    followDelay(call.store, `rule:${rule.id}`, call.at)
    return rule
  }),
  route('DELETE /api/automations/:id', { right: 'settings' }, (call) => {
    call.store.automationRule.remove(askedRule(call).id)
  }),
  route('POST /api/automations/preview', { right: 'automations', body: RULE }, previewOf),
]
