import { actionText, fillVariables, RULE_MARKETPLACE_LABELS, type RuleActionRecord } from '@/automations/rule'
import { formatSum, parseAmount } from '@/core/format'
import { withName } from '@/core/greeting'
import { calledName } from '@/core/personName'
import { orderChannelLabel } from '@/core/vocab/channels'
import { dueOf, paidBefore } from '@/waybills/cashOnDelivery'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { reviewLink } from '../orders/buyerLinks'
import type { OrderFacts } from '../orders/orderFacts'
import type { Action, RunFacts } from './runFacts'

/** What an action is given. One that fails refuses, and all that it has written is taken back. */
export interface Acting {
  store: Store
  order: OrderFacts
  action: Action
  run: Pick<RunFacts, 'id' | 'source' | 'event' | 'rule' | 'reply'>
  origin: string
  at: string
}
export interface Outcome {
  status: 'done' | 'skipped' | 'pending'
  note: string
  /** Of one that waits. Without it, it waits for news of its order. */
  until?: string
}
export const done = (note: string): Outcome => ({ status: 'done', note })
export const skipped = (note: string): Outcome => ({ status: 'skipped', note })
export const waiting = (note: string, until?: string): Outcome => ({ status: 'pending', note, until })

/** Never more than the order still owes, and no part of it that has come in advance already. */
export function sumToAsk({ amount, value }: Action, order: OrderFacts): number {
  const typed = parseAmount(value) ?? 0
  const isShare = amount === 'percent' && typed < 100
  if (!isShare && amount !== 'fixed') return dueOf(order)
  const part = isShare ? Math.round((order.amount_total * typed) / 100) : typed
  return Math.min(dueOf(order), Math.max(0, rounded(part - paidBefore(order))))
}

type Filled = Omit<Acting, 'run'> & { run: Pick<RunFacts, 'reply'> }
/** The action's text for this order. A waybill or a receipt that is not there yet stays in its braces. */
export function filledText({ store, order, action, run, origin }: Filled, more: Record<string, string> = {}): string {
  const typed = action.type === 'alert' ? action.text : actionText(action as RuleActionRecord)
  const receipt = order.fiscal?.fiscal_code
  return fillVariables(withName(typed ?? '', 'імʼя', more.імʼя ?? calledName(order)), {
    номер: order.order_id,
    сума: formatSum(order.amount_total),
    майданчик: RULE_MARKETPLACE_LABELS[order.marketplace] ?? orderChannelLabel(order.marketplace),
    товар: order.lines[0]?.name ?? '',
    відповідь: run.reply?.text ?? '',
    до_оплати: formatSum(sumToAsk(action, order)),
    відгук: typed?.includes('{відгук}') ? reviewLink(store, order) || 'на сторінці замовлення' : '',
    ...(order.ttn && { ТТН: order.ttn }),
    ...(receipt && { чек: `${origin}/api/receipts/${receipt}` }),
    ...more,
  })
}
