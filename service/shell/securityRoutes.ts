import { sessionUser } from '../core/accounts'
import { Attempts } from '../core/attempts'
import { field } from '../core/fields'
import { hashPassword, isPassword, PASSWORD } from '../core/password'
import { type PublicCall, refuse, route } from '../core/route'
import { isSecondFactor, spareCodes } from '../core/secondFactor'
import { seal, unseal } from '../core/secrets'
import { endSessions, type Session } from '../core/sessions'
import { newTotpSecret, totpStep } from '../core/totp'

const attempts = new Attempts()

/** An operator who acts as somebody sees their account, but never holds its keys. */
function needOwnSession({ acting_operator }: Session) {
  if (acting_operator) refuse(403, 'Пароль і двофакторний вхід може змінити лише сам користувач')
}

/** Switches the second factor on: the person has typed a code of the secret that they were shown. */
export function switchOnSecondFactor({ common, user, session, now }: PublicCall, code: string) {
  if (!user || !session) return refuse(401, 'Сесія завершилась — увійдіть знову')
  needOwnSession(session)
  const pending = user.totp_pending
  if (!pending) return refuse(400, 'Почніть налаштування спочатку')
  const step = totpStep(unseal(pending), code, now.getTime())
  if (step === null) return refuse(400, 'Невірний код')
  const changed = { ...user, totp_secret: pending, totp_pending: null, totp_last_step: step, used_spare_codes: [] }
  const spare_codes = spareCodes(unseal(pending))
  return { ok: true, user: sessionUser(common, common.account.put(changed)), spare_codes }
}

const BROWSERS = [
  [/Edg\//, 'Edge'],
  [/OPR\//, 'Opera'],
  [/Firefox\//, 'Firefox'],
  [/Chrome\//, 'Chrome'],
  [/Safari\//, 'Safari'],
] as const
const SYSTEMS = [
  [/iPad/, 'iPadOS', 'tablet'],
  [/iPhone/, 'iOS', 'mobile'],
  [/Android.*Mobile/, 'Android', 'mobile'],
  [/Android/, 'Android', 'tablet'],
  [/Windows/, 'Windows', 'desktop'],
  [/Mac OS X/, 'macOS', 'desktop'],
  [/Linux/, 'Linux', 'desktop'],
] as const

function deviceOf(sessions: Session[], asking: string) {
  const [first] = sessions
  const last = sessions.at(-1)
  if (!first || !last) return []
  const [, os = '', device = 'desktop'] = SYSTEMS.find(([sign]) => sign.test(last.user_agent)) ?? []
  const [, browser = ''] = BROWSERS.find(([sign]) => sign.test(last.user_agent)) ?? []
  return {
    id: last.id,
    device,
    browser,
    os,
    user_agent: last.user_agent,
    ip: last.ip,
    ip_count: new Set(sessions.map(({ ip }) => ip)).size,
    started_at: first.created_at,
    last_seen_at: last.seen_at,
    is_current: last.id === asking,
  }
}

export default [
  route(
    'POST /api/auth/change-password',
    { right: 'member', body: { current_password: PASSWORD, new_password: PASSWORD } },
    ({ body, common, user, session, now }) => {
      needOwnSession(session)
      const password = body.new_password
      if (password.length < 6) refuse(400, 'Новий пароль ≥6 символів')
      const key = String(user.id)
      attempts.check(key, now)
      if (user.password && !isPassword(body.current_password, user.password)) {
        attempts.failed(key, now)
        refuse(400, 'Поточний пароль невірний')
      }
      attempts.succeeded(key)
      common.account.put({ ...user, password: hashPassword(password) })
      endSessions(common, user.id, session.id)
    },
  ),

  route('POST /api/auth/2fa/setup-init', { right: 'member' }, ({ common, user, session }) => {
    needOwnSession(session)
    if (user.totp_secret) return refuse(409, 'Двофакторний вхід уже увімкнено')
    const secret = newTotpSecret()
    common.account.put({ ...user, totp_pending: seal(secret) })
    const label = encodeURIComponent(`Kordyx:${user.email}`)
    return { secret, otpauth_url: `otpauth://totp/${label}?secret=${secret}&issuer=Kordyx` }
  }),

  route(
    'POST /api/auth/2fa/disable',
    { right: 'member', body: { password: PASSWORD, code: field.text(40).default('') } },
    ({ body, common, user, session, now }) => {
      needOwnSession(session)
      const key = String(user.id)
      attempts.check(key, now)
      const isOwner = !user.password || isPassword(body.password, user.password)
      if (!isOwner || !isSecondFactor(common, user, body.code, now)) {
        attempts.failed(key, now)
        refuse(400, 'Невірний пароль або код')
      }
      attempts.succeeded(key)
      common.account.put({ ...user, totp_secret: null })
    },
  ),

  route('GET /api/me/sessions', { right: 'member' }, ({ common, user, session: { id: asking } }) => {
    // A lost laptop may have just the browser that asks here.
    const devices = new Map<string, Session[]>()
    const own = common.session.all().filter((session) => session.user === user.id && !session.acting_operator)
    for (const session of [...own].sort((one, two) => one.seen_at.localeCompare(two.seen_at))) {
      const device = session.id === asking ? asking : session.user_agent
      devices.set(device, [...(devices.get(device) ?? []), session])
    }
    return { sessions: [...devices.values()].reverse().flatMap((sessions) => deviceOf(sessions, asking)) }
  }),

  route('DELETE /api/me/sessions/:id', { right: 'member' }, ({ params, common, user, session }) => {
    const chosen = common.session.get(params.id ?? '')
    if (chosen?.user !== user.id) return refuse(404, 'Пристрій не знайдено')
    for (const one of common.session.all())
      if (one.user === user.id && one.user_agent === chosen.user_agent && one.id !== session.id)
        common.session.remove(one.id)
  }),
]
