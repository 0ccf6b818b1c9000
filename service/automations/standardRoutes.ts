import type { StandardAutomationsStatus, StandardPresetRecord } from '@/automations/records'
import { NO_PAY_LINK, PAY_LINK } from '@/automations/rule'
import { hasRight, mayUseShop } from '@/core/access'
import { keysOf } from '@/core/collections'
import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { automationsFor, notePause, PRESETS, presetOf } from './automations'
import { checkBuyerText, checkWaybillOptions, FIXED_DELAY, RATING_FILTER, TEXT, WAYBILL_OPTIONS } from './ruleFields'
import { asShown, countSince, type RunFacts, rescheduleSteps, runRecord, SWITCHED_OFF } from './runFacts'
import { followDelay, sendPresent } from './triggers'

const visibleRuns = ({ store, user }: RouteCall) =>
  store.automationRun
    .all()
    .filter(({ shop_id }) => mayUseShop(user, shop_id))
    .map(asShown)

const COUNTERS = {
  auto_delivered_prom_review: 'delivered_prom',
  auto_delivered_rozetka: 'delivered_roz',
  auto_delivered_other: 'delivered_other',
  auto_delivered_manual: 'delivered_manual',
  auto_receipt_paid_ttn: 'paid_ttn',
  auto_accept: 'auto_accept',
  auto_ttn_status: 'ttn_status',
}

function statusOf(call: RouteCall): StandardAutomationsStatus {
  const { store, user } = call
  const since = timeBefore(call.now, 7)
  const runs = visibleRuns(call).filter(({ source }) => !source.startsWith('rule:'))
  const of = (source: string) => runs.filter((run) => run.source === source)
  const presets = keysOf(PRESETS).map((key): [string, StandardPresetRecord] => {
    const { id: _id, ...preset } = presetOf(store, key)
    const own = of(`preset:${key}`)
    const due = own.flatMap(({ status, run_at }) => (status === 'pending' ? run_at : [])).sort()
    const counts = { done_7d: countSince(own, 'done', since), failed_7d: countSince(own, 'failed', since) }
    return [key, { ...preset, ...counts, pending: due.length, next_run_at: due[0] ?? null }]
  })
  const routines = Object.entries(COUNTERS).map(([name, key]) => [
    name,
    countSince(of(`routine:${key}`), 'done', since),
  ])
  const ttn_sms = store.sms
    .all()
    .filter((sms) => sms.ttn && sms.sent_at >= since && mayUseShop(user, sms.shop_id)).length
  return {
    presets: Object.fromEntries(presets),
    builtin_7d: { ...Object.fromEntries(routines), ttn_sms },
    failed_7d: countSince(runs, 'failed', since),
  }
}

const CHANGES = {
  enabled: field.flag().optional(),
  text: TEXT,
  delay: FIXED_DELAY.optional(),
  percent: field.whole(1, 100).optional(),
  filters: field.object(RATING_FILTER).optional(),
  ttn: field.object(WAYBILL_OPTIONS).optional(),
}

/** Each ФОП has his own switches. */
function isOnNow(store: Store, { order: id, source }: RunFacts): boolean {
  const order = store.order.get(id)
  return order !== undefined && automationsFor(store, order).some((one) => one.source === source)
}

const FAILURE_DAYS = 30
const timeOf = (run: RunFacts) => run.finished_at ?? run.run_at

export default [
  route('GET /api/automations/standard', { right: 'automations' }, statusOf),
  route('PATCH /api/automations/standard/:key', { right: 'settings', body: CHANGES }, ({ store, params, body, at }) => {
    const key = keysOf(PRESETS).find((one) => one === params.key) ?? refuse(404, 'Автоматизацію не знайдено')
    const preset = presetOf(store, key)
    const { enabled = preset.on, ...settings } = body
    const { initial, type } = PRESETS[key]
    if (Object.keys(settings).some((name) => !(name in initial)))
      refuse(400, 'Ця автоматизація не має такого налаштування')
    if (settings.text === '') refuse(400, 'Напишіть текст повідомлення')
    if (type === 'pay' && settings.text?.includes(PAY_LINK) === false) refuse(400, NO_PAY_LINK)
    checkBuyerText({ type, text: settings.text })
    checkWaybillOptions(settings.ttn ?? {})
    store.automationPreset.put({ ...preset, ...settings, on: enabled })
    notePause(store, `preset:${key}`, [preset.on, enabled], at)
    if (key === 'auto_ttn' && enabled && !preset.on) sendPresent(store, at)
    followDelay(store, `preset:${key}`, at)
  }),

  route(
    'GET /api/automations/runs',
    { right: 'automations', query: { limit: field.whole(1, 500).default(200) } },
    (call) => {
      const runs = visibleRuns(call).sort((one, other) => timeOf(other).localeCompare(timeOf(one)) || other.id - one.id)
      const maySeeBuyers = hasRight(call.user, 'orders')
      // An order makes about five: after a holiday what has failed, or was missed while it was off, lies further back.
      const since = timeBefore(call.now, FAILURE_DAYS)
      const wasOff = ({ status, steps }: RunFacts) =>
        status === 'skipped' && steps.some(({ note }) => note === SWITCHED_OFF)
      const isOpen = (run: RunFacts) => run.status === 'failed' || wasOff(run)
      const shown = runs.filter((run, place) => place < call.query.limit || (isOpen(run) && timeOf(run) >= since))
      const isMissed = (run: RunFacts) => wasOff(run) && isOnNow(call.store, run)
      return { runs: shown.map((run) => ({ ...runRecord(run, maySeeBuyers), is_missed: isMissed(run) })) }
    },
  ),
  route('POST /api/automations/runs/:id/retry', { right: 'settings' }, ({ store, params, user, at }) => {
    const run = store.automationRun.get(Number(params.id))
    if (!run || !mayUseShop(user, run.shop_id)) return refuse(404, 'Запис не знайдено')
    if (!['failed', 'skipped'].includes(asShown(run).status)) refuse(409, 'Тут немає чого повторювати')
    rescheduleSteps(store, run, ({ status }) => status === 'failed' || status === 'skipped', at)
  }),
]
