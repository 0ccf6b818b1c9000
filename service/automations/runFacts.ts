import type { AutomationRunRecord, RunStatus } from '@/automations/records'
import type { RuleActionRecord, RuleEvent } from '@/automations/rule'
import { addDays, kyivDay, kyivHour } from '../core/days'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'

/** What a rule can do, and what only the standard automations do. `alert` goes to Telegram and as a push. */
export type Action = Omit<RuleActionRecord, 'type'> & {
  type: RuleActionRecord['type'] | 'alert' | 'accept' | 'take' | 'complete' | 'receipt' | 'sms_ttn'
}
export interface WorkHours {
  from: number
  to: number
}
export interface Step {
  action: Action
  /** When it may be done, in Kyiv; null: at any hour. */
  hours: WorkHours | null
  status: RunStatus
  due_at: string
  note: string
  /** Of one that was tried and has to wait: only for news of its order (a payment, a waybill, a receipt), or for a time. */
  awaits_news?: boolean
  /** Of one that has failed: when it is tried again, and how often it has been. */
  again_at?: string
  retries?: number
}

/** Why a step was left out whose automation was off, or gone, when its time came. */
export const SWITCHED_OFF = 'Автоматизацію вимкнено або видалено'

/** What one automation does about one event of one order. */
export interface RunFacts extends Omit<AutomationRunRecord, 'detail'> {
  /** "rule:7", "preset:thanks", "routine:auto_accept". */
  source: string
  event: RuleEvent
  order: number
  shop_id: number
  /** Of an event of its parcel: which one it was. */
  ttn?: string
  /** The buyer's message that began it. */
  reply?: { id: number; text: string }
  steps: Step[]
}
declare module '../core/facts' {
  interface Facts {
    automationRun: RunFacts
  }
}

/** That moment, or the next one within these hours. */
export function withinHours(at: string, hours: WorkHours | null): string {
  if (!hours) return at
  const day = kyivDay(at)
  const opens = kyivHour(day, hours.from)
  if (at < opens) return opens
  return hours.to === 24 || at < kyivHour(day, hours.to) ? at : kyivHour(addDays(day, 1), hours.from)
}

/** It waits for its first time, not for what it lacked then. */
export const isUntried = ({ status, awaits_news }: Step) => status === 'pending' && awaits_news === undefined

export const nextTime = ({ status, due_at, again_at }: Step) => (status === 'pending' ? due_at : again_at)

const BY_WEIGHT: readonly RunStatus[] = ['failed', 'done']

/** A run's status and times follow from its steps. */
export function saveRun(store: Store, run: RunFacts, steps: Step[], at: string): RunFacts {
  const [run_at] = steps.flatMap((step) => nextTime(step) ?? []).sort()
  if (run_at) return store.automationRun.put({ ...run, steps, status: 'pending', run_at, finished_at: null })
  const status = BY_WEIGHT.find((one) => steps.some((step) => step.status === one)) ?? 'skipped'
  return store.automationRun.put({ ...run, steps, status, finished_at: at })
}

type NewRun = Pick<RunFacts, 'source' | 'rule' | 'event' | 'ttn' | 'reply' | 'steps'>

export function addRun(store: Store, order: OrderFacts, known: NewRun, at: string): RunFacts {
  const { order_id, marketplace, shop_id } = order
  const times = { created_at: at, run_at: at, finished_at: null }
  const about = { order: order.id, order_id, marketplace, shop_id }
  return saveRun(
    store,
    { id: store.automationRun.nextId(), status: 'pending', ...known, ...about, ...times },
    known.steps,
    at,
  )
}

/** Brings these steps forward to now, as far as their hours allow. */
export function rescheduleSteps(store: Store, run: RunFacts, isWanted: (step: Step) => boolean, at: string) {
  if (!run.steps.some(isWanted)) return
  const again = (step: Step): Step => ({
    ...step,
    status: 'pending',
    note: '',
    again_at: undefined,
    due_at: withinHours(at, step.hours),
  })
  saveRun(
    store,
    run,
    run.steps.map((step) => (isWanted(step) ? again(step) : step)),
    at,
  )
}

const MARKS: Partial<Record<RunStatus, string>> = { done: '✓ ', failed: '✗ ' }

/** A failed step shows at once: a refused receipt must not read «Чекає» for the day that the next message waits. */
export function asShown(run: RunFacts): RunFacts {
  const failed = run.status === 'pending' && run.steps.find(({ status }) => status === 'failed')
  return failed ? { ...run, status: 'failed', finished_at: failed.due_at } : run
}

/** What was done, or refused, tells the buyer's phone, address and messages; why something was left out doesn't. */
export function runRecord(run: RunFacts, maySeeBuyers: boolean): AutomationRunRecord {
  const { source: _source, order: _order, shop_id: _shop, ttn: _ttn, reply: _reply, steps, ...known } = asShown(run)
  const told = steps.filter(
    ({ status, note }) => note && (maySeeBuyers || status === 'skipped' || status === 'pending'),
  )
  const lines = told.map(({ status, note }) => `${MARKS[status] ?? ''}${note}`)
  return { ...known, detail: [...new Set(lines)].join('\n') }
}

export const countSince = (runs: readonly RunFacts[], status: RunStatus, since: string) =>
  runs.filter((run) => run.status === status && (run.finished_at ?? '') >= since).length
