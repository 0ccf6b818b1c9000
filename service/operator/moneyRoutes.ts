import type { ReferralPayoutRecord, ServiceBalanceRecord } from '@/operator/panelRecords'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { rounded } from '../core/money'
import { type RouteCall, refuse, route } from '../core/route'
import { unseal } from '../core/secrets'
import { audit, newestFirst, OPERATOR, ownersOf } from './operatorFacts'
import { usdOf } from './userFigures'

const PROVIDERS = [
  {
    provider: 'text',
    model: 'local-text',
    title: 'ШІ · тексти й відповіді',
    topup_url: 'https://text-ai.example.com/billing',
  },
  {
    provider: 'image',
    model: 'local-image',
    title: 'ШІ · зображення',
    topup_url: 'https://image-ai.example.com/billing',
  },
]
const USUAL_THRESHOLD = 10
const WARNING_DAYS = 7
const LONGEST_DAYS = 999

function statusOf(remaining: number, threshold: number, daysLeft: number | null) {
  if (remaining <= 0) return { status: 'empty', message: 'Гроші закінчились — поповніть рахунок' }
  if (remaining < threshold) return { status: 'low', message: 'Залишок менший за поріг' }
  return { status: daysLeft !== null && daysLeft < WARNING_DAYS ? 'warn' : 'ok' }
}

function balanceOf(
  { common, storeOf, now }: RouteCall,
  { model, ...known }: (typeof PROVIDERS)[number],
): ServiceBalanceRecord {
  const uses = [
    ...ownersOf(common).flatMap(({ id }) => storeOf(id).aiUse.where('model', model)),
    ...common.pastAiUse.where('model', model),
  ]
  const spentSince = (time: string) => usdOf(uses.filter(({ created_at }) => created_at >= time))
  const spent_7d_usd = spentSince(timeBefore(now, 7))
  const burn_7d_usd = spent_7d_usd / 7
  const spending = {
    ...known,
    mode: 'manual',
    spent_7d_usd,
    burn_7d_usd,
    spent_30d_usd: spentSince(timeBefore(now, 30)),
  }
  const topUp = common.serviceBalance.get(known.provider)
  if (!topUp) return { ...spending, status: 'unknown', note: 'поповнень ще не записано' }
  const { topup_usd, topup_at, threshold_usd } = topUp
  const remaining_usd = rounded(topup_usd - spentSince(topup_at))
  const days = Math.max(0, remaining_usd) / burn_7d_usd
  const days_left = days <= LONGEST_DAYS ? Math.round(days * 10) / 10 : null
  return {
    ...spending,
    topup_usd,
    topup_at,
    threshold_usd,
    remaining_usd,
    days_left,
    ...statusOf(remaining_usd, threshold_usd, days_left),
  }
}

const TOP_UP = {
  topup_usd: field.amount(),
  topup_at: field.time().optional(),
  threshold_usd: field.amount().optional(),
}

const decision = (path: string, status: 'paid' | 'rejected', action: string) =>
  route(`POST /api/admin/referral/payouts/:id/${path}`, OPERATOR, (call) => {
    const payout = call.common.referralPayout.get(Number(call.params.id)) ?? refuse(404, 'Запит не знайдено')
    if (payout.status === status) return
    if (payout.status !== 'pending') refuse(409, 'Цей запит уже розглянуто')
    call.common.referralPayout.put({ ...payout, status })
    audit(call, `${action} ${payout.amount_uah} ₴`, payout.email)
  })

export default [
  route('GET /api/admin/balances', OPERATOR, (call) => PROVIDERS.map((one) => balanceOf(call, one))),

  route('PUT /api/admin/balances/:provider', { ...OPERATOR, body: TOP_UP }, (call) => {
    const { common, body, params, at } = call
    const { provider, title } =
      PROVIDERS.find((one) => one.provider === params.provider) ?? refuse(404, 'Невідомий сервіс')
    const threshold_usd = body.threshold_usd ?? common.serviceBalance.get(provider)?.threshold_usd ?? USUAL_THRESHOLD
    common.serviceBalance.put({ id: provider, topup_usd: body.topup_usd, topup_at: body.topup_at ?? at, threshold_usd })
    audit(call, `записав поповнення «${title}»: $${body.topup_usd}`)
  }),

  route('GET /api/admin/referral/payouts', OPERATOR, ({ common }) => ({
    payouts: newestFirst(common.referralPayout.where('status', 'pending')).map(
      ({ id, email, amount_uah, method, card }): ReferralPayoutRecord => ({
        id,
        email,
        amount_uah,
        method: method === 'cash' ? 'грошима' : method,
        card: unseal(card),
      }),
    ),
  })),
  decision('pay', 'paid', 'виплатив'),
  decision('reject', 'rejected', 'відхилив виплату'),

  route(
    'GET /api/admin/audit-log',
    { ...OPERATOR, query: { limit: field.whole(1, 500).default(30) } },
    ({ common, query }) => ({
      events: common.auditEntry
        .all()
        .toSorted((one, other) => other.id - one.id)
        .slice(0, query.limit),
    }),
  ),
]
