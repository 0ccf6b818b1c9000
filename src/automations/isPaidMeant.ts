import { readOnce } from '@/core/api/requests'
import { askFirst, type Question } from '@/core/askFirst'
import { orderNoLabel } from '@/core/format'
import { canSeePage } from '@/core/rights'
import { paymentKind } from '@/core/vocab/payments'
import { fulfillingShop, type OrderDetail, orderFacts } from '@/orders/order'
import { isSentByItself } from './autoWaybill'
import { failedCondition } from './conditions'
import { type AutomationRuleRecord, RULE_ACTIONS, STILL_EVENTS } from './rule'
import { isRoutineOn } from './shopRoutines'
import './automationsContract'

/** These stay with the seller; all else can't be called back by taking the mark off again. */
const STAYS_HERE: readonly string[] = ['task', 'telegram', 'push']

function sentBy(rule: AutomationRuleRecord, order: OrderDetail): string[] {
  const { event, enabled, conditions, delay, still, actions } = rule
  const isLeftInTime = still && delay !== 'now' && STILL_EVENTS.includes(event)
  if (event !== 'paid' || !enabled || isLeftInTime || failedCondition(conditions, order)) return []
  const leaving = actions.filter(({ type }) => !STAYS_HERE.includes(type) && !(type === 'ttn' && order.ttn))
  return leaving.map(({ type }) => RULE_ACTIONS[type].label)
}

async function whatIsSent(order: OrderDetail): Promise<string[]> {
  const { marketplace, ttn, payment_option_name } = order
  const isReceiptDue =
    ttn &&
    !orderFacts(order).hasReceipt &&
    paymentKind(payment_option_name) === 'online' &&
    (marketplace === 'prom' || marketplace === 'rozetka')
  const [{ rules }, { presets }, { shops }] = await Promise.all([
    readOnce('/api/automations'),
    readOnce('/api/automations/standard'),
    readOnce('/api/shops'),
  ])
  // It waits for nothing but the payment.
  const isSentThen = !isSentByItself(order) && isSentByItself({ ...order, payment_status: 'paid', uncredited: 0 })
  const shop = fulfillingShop(order, shops)
  return [
    ...rules.flatMap((rule) => sentBy(rule, order)),
    ...(isSentThen && presets.auto_ttn?.on ? [RULE_ACTIONS.ttn.label] : []),
    ...(isReceiptDue && shop && isRoutineOn(shop, 'paid_ttn') ? ['Видати чек'] : []),
  ]
}

/** For who is asked anyway: what «Оплачено» sets off that can't be taken back with it. */
export const setOffByPayment = async (order: OrderDetail) => (await questionAbout(order))?.text ?? ''

async function questionAbout(order: OrderDetail): Promise<Question | null> {
  const question = { title: `Гроші за замовлення ${orderNoLabel(order)} уже прийшли?`, verb: 'Так, оплачено' }
  // Who may not see the rules is asked in any case. So is who can't be told them now: he has to note the payment all the same.
  const unknown = { ...question, text: 'Оплата може запустити автоматизації: ТТН, чек чи повідомлення покупцю.' }
  if (!canSeePage('automations')) return unknown
  const sent = await whatIsSent(order).catch(() => null)
  if (!sent) return unknown
  return sent.length > 0
    ? { ...question, text: `Автоматизації зроблять ще й це: ${[...new Set(sent)].join(' · ')}.` }
    : null
}

/** Asks only where «Оплачено» sets off more than can be taken back with it. */
export async function isPaidMeant(order: OrderDetail): Promise<boolean> {
  const question = await questionAbout(order)
  return !question || askFirst(question)
}
