/*
 * Holds the routes by which people sign up, sign in, confirm an address and recover a password. A
 * proved first factor leads to letIn, which gives a session or, for an account with a second
 * factor, a short-lived challenge that showSecondFactor later exchanges for the session.
 * Confirming an address skips letIn and so refuses accounts with a second factor itself. One-time
 * codes are kept by purpose, so a code for one step does not serve another. Sign-up leads are
 * stored apart from accounts and linked to one later.
 */
import { randomInt } from 'node:crypto'
import type { SellerKind, SessionUser } from '@/core/session'
import {
  type AccountFacts,
  accountByEmail,
  addAccount,
  isEmail,
  LONGEST_EMAIL,
  plainEmail,
  sessionUser,
} from '../core/accounts'
import { Attempts } from '../core/attempts'
import { dropOneTimeCodes, newOneTimeCode, ownerOfCode } from '../core/codes'
import { hasEntryKey, needEntryKey } from '../core/entryKey'
import type { Common } from '../core/facts'
import { field } from '../core/fields'
import { sendOut } from '../core/outbox'
import { hashPassword, isPassword, PASSWORD } from '../core/password'
import { type PublicCall, refuse, route } from '../core/route'
import { isSecondFactor } from '../core/secondFactor'
import { endSessions, newSession } from '../core/sessions'
import { DEMO_PASSWORD, isDemoPasswordKnown } from '../core/settings'
import { type Attribution, attributionOf } from './attribution'
import { switchOnSecondFactor } from './securityRoutes'

/**
 * Three separate counts: passwords and letters go by IP and email together, second-factor codes by
 * account id.
 */
const passwords = new Attempts()
const codes = new Attempts()
const letters = new Attempts()

/**
 * Holds for sign-up and for a reset; the login route does not check length, so older, shorter
 * passwords go on working.
 */
const SHORTEST_PASSWORD = 8
const SHORT_PASSWORD = `Пароль має бути щонайменше ${SHORTEST_PASSWORD} символів`

/**
 * A missing email becomes an empty string, so the handlers answer it in their own words.
 */
const EMAIL = field.text(LONGEST_EMAIL).default('')
const NAME = field.cut(120)
const PHONE = field.cut(30)
/**
 * An unknown kind of seller becomes null instead of failing the whole form.
 */
const SELLER = field.oneOf<SellerKind>(['mp', 'own', 'no']).nullable().catch(null)

/** The form in which the real server names a wrong field. */
const refuseField = (name: string, message: string) =>
  refuse(422, [{ loc: ['body', name], msg: message, type: 'value_error' }])

/**
 * Opens the session without any check of its own: callers must have settled the second factor
 * first.
 */
function signedIn({ common, now, device }: PublicCall, user: Readonly<AccountFacts>) {
  return { token: newSession(common, user.id, now, device), user: sessionUser(common, user) }
}

/** Whoever has a second factor shows it too, however they have proved the first: by a password, a letter or Google. */
export function letIn(call: PublicCall, user: Readonly<AccountFacts>) {
  if (!user.totp_secret) return signedIn(call, user)
  // The last argument is in minutes: the challenge lives for ten, and signs nobody in by itself.
  const challenge_token = newOneTimeCode(call.common, 'second-factor', user.id, call.now, 10)
  return { need_2fa: true as const, challenge_token }
}
/**
 * Finishes a sign-in that letIn left open: the challenge names the account, the code proves the
 * second factor.
 */
export function showSecondFactor(call: PublicCall, challenge: string, code: string) {
  const { common, now } = call
  const account = ownerOfCode(common, 'second-factor', challenge, now)
  if (!account) return refuse(401, 'Час вийшов. Увійдіть ще раз')
  // Counted by account and not by challenge, so starting the sign-in again does not bring a fresh
  // set of tries.
  const key = String(account.id)
  codes.check(key, now)
  if (!isSecondFactor(common, account, code, now)) {
    // The failure must be noted before refuse, which ends the request.
    codes.failed(key, now)
    refuse(401, 'Невірний код')
  }
  codes.succeeded(key)
  // The challenge is used up with the first success, and other open ones of this account go with
  // it.
  dropOneTimeCodes(common, 'second-factor', account.id, now)
  return signedIn(call, account)
}

function sendConfirmation(common: Common, now: Date, { id, email }: Readonly<AccountFacts>) {
  // 7 * 24 * 60 = 10080 minutes, so the link works for a week.
  const code = newOneTimeCode(common, 'verify-email', id, now, 7 * 24 * 60)
  sendOut(common, now, {
    kind: 'mail',
    to: email,
    subject: 'Підтвердіть email',
    text: 'Вітаємо в Kordyx! Підтвердіть свою адресу, і можна починати.',
    link: { label: 'Підтвердити email', address: `/verify-email?token=${code}` },
  })
}

/** A hash that no password has: an unknown address takes as long to refuse as a known one. */
const NOBODY = hashPassword(String(Math.random()))

/** Somebody who began to sign up. */
interface SignupLead extends Attribution {
  id: number
  name: string | null
  phone: string | null
  seller: SellerKind | null
  referrer: string | null
  created_at: string
  /**
   * Stays null until a signed-in user links the lead.
   */
  user_id: number | null
  called_at: string | null
  admin_note: string | null
}
/**
 * Adds the table to the shared type, so that common.signupLead is typed wherever the common facts
 * are used.
 */
declare module '../core/facts' {
  interface CommonFacts {
    signupLead: SignupLead
  }
}

export default [
  route(
    'GET /api/auth/me',
    { right: 'member' },
    ({ common, user, session }): SessionUser => sessionUser(common, user, session),
  ),

  route('POST /api/auth/login', { right: 'public', body: { email: EMAIL, password: PASSWORD } }, (call) => {
    const { body, common, now, ip, headers } = call
    // The same plain form is used for the count and for the lookup, so both speak of one address.
    const email = plainEmail(body.email)
    const key = `${ip} ${email}`
    passwords.check(key, now)
    const account = accountByEmail(common, email)
    // The password is compared before the account is tested. The other way round, an unknown
    // address would skip the slow hash and answer sooner.
    if (!isPassword(body.password, account?.password ?? NOBODY) || !account) {
      passwords.failed(key, now)
      return refuse(401, 'Невірний email або пароль')
    }
    // The password was right, so the count is cleared even if one of the checks below still
    // refuses.
    passwords.succeeded(key)
    // A whole team may know the demo accounts' password, and the operator can enter every account.
    if (body.password === DEMO_PASSWORD && (isDemoPasswordKnown || account.is_superadmin)) needEntryKey(headers)
    // Stands after the password check, so only someone who knows the password learns that the
    // address is unconfirmed.
    if (!account.is_email_confirmed)
      refuse(
        403,
        'Спершу підтвердіть email: посилання є в листі, який ми надіслали. Листа немає? Попросіть новий пароль: він теж підтвердить адресу',
      )
    return letIn(call, account)
  }),

  route(
    'POST /api/auth/signup',
    {
      right: 'public',
      body: { email: EMAIL, password: PASSWORD, name: NAME, phone: PHONE, seller: SELLER, ref_code: field.cut(32) },
    },
    ({ body, common, now, headers }) => {
      const email = plainEmail(body.email)
      const { password } = body
      if (!isEmail(email)) refuseField('email', 'Некоректний email')
      if (password.length < SHORTEST_PASSWORD) refuseField('password', SHORT_PASSWORD)
      const known = accountByEmail(common, email)
      // Only a confirmed account blocks the address. An unconfirmed one is overwritten below with
      // the new answers.
      if (known?.is_email_confirmed) refuse(409, 'Акаунт з таким email уже є. Увійдіть або відновіть пароль')
      // Empty answers are stored as null, and the campaign fields are added only where the cookie
      // has them.
      const answers = {
        password: hashPassword(password),
        full_name: body.name || null,
        phone: body.phone || null,
        signup_seller: body.seller,
        ref_code: body.ref_code || null,
        ...attributionOf(headers.cookie),
      }
      // Nobody has shown yet that the address is theirs: an earlier sign-up, and its password, count no more.
      const account = known
        ? common.account.put({ ...known, ...answers })
        : // Where no letter can be read, none is waited for.
          addAccount(common, { email, is_email_confirmed: !hasEntryKey(headers), ...answers }, now)
      // A repeated sign-up keeps its unconfirmed state and so gets a new letter. No session is
      // opened here; that waits for the link or a login.
      if (!account.is_email_confirmed) sendConfirmation(common, now, account)
      return { ok: true }
    },
  ),

  route('GET /api/auth/verify-email', { right: 'public', query: { token: field.text().default('') } }, (call) => {
    const { common, query, now } = call
    const account = ownerOfCode(common, 'verify-email', query.token, now)
    // An old letter is no way around the second factor.
    if (!account || account.totp_secret)
      return refuse(400, 'Посилання застаріло або вже використане. Увійдіть з паролем')
    // Dropped before the session opens, so the link works once.
    dropOneTimeCodes(common, 'verify-email', account.id, now)
    return signedIn(call, common.account.put({ ...account, is_email_confirmed: true }))
  }),

  route('POST /api/auth/forgot-password', { right: 'public', body: { email: EMAIL } }, ({ body, common, now, ip }) => {
    const email = plainEmail(body.email)
    letters.check(`${ip} ${email}`, now)
    // Every request counts as a failure, whether or not the account exists, and nothing here
    // clears the count: it limits how many letters can be asked for.
    letters.failed(`${ip} ${email}`, now)
    const account = accountByEmail(common, email)
    if (account)
      sendOut(common, now, {
        kind: 'mail',
        to: account.email,
        subject: 'Новий пароль',
        text: 'Хтось попросив скинути пароль до Kordyx. Якщо це були не ви, нічого робити не треба. Посилання діє 1 годину.',
        link: {
          label: 'Створити новий пароль',
          address: `/reset-password?token=${newOneTimeCode(common, 'reset-password', account.id, now, 60)}`,
        },
      })
    // The same answer for every address: nobody learns here who has an account.
    return { ok: true }
  }),

  route(
    'POST /api/auth/reset-password',
    { right: 'public', body: { token: field.text().default(''), new_password: PASSWORD } },
    (call) => {
      const { body, common, now } = call
      const password = body.new_password
      // Length is checked before the code, so a password that is too short gets its own message
      // even with an old link.
      if (password.length < SHORTEST_PASSWORD) refuseField('password', SHORT_PASSWORD)
      const account = ownerOfCode(common, 'reset-password', body.token, now)
      if (!account) return refuse(400, 'Посилання застаріло або вже використане. Попросіть новий лист')
      // Has to come before letIn: afterwards it would end the session or challenge just given.
      endSessions(common, account.id)
      // The link came by letter to this address, so using it confirms the address too. The second
      // factor stays in the copied record, and letIn asks for it.
      const changed = { ...account, password: hashPassword(password), is_email_confirmed: true }
      return letIn(call, common.account.put(changed))
    },
  ),

  route(
    'POST /api/auth/2fa/verify',
    { right: 'public', body: { challenge_token: field.text().default(''), code: field.text(40).default('') } },
    (call) => {
      const { challenge_token, code } = call.body
      // Without a challenge this is no sign-in: the code then goes to switching the second factor
      // on.
      return challenge_token ? showSecondFactor(call, challenge_token, code) : switchOnSecondFactor(call, code)
    },
  ),

  route(
    'POST /api/auth/update-profile',
    {
      right: 'member',
      body: {
        full_name: field.text(120).nullish(),
        phone: field.text(30).nullish(),
        signup_seller: SELLER,
        only_if_empty: field.flag().default(false),
      },
    },
    ({ body, common, user }) => {
      // With only_if_empty, a saved name stays and a null one is filled; without it, both are
      // replaced.
      const keep = (old: string | null) => body.only_if_empty && Boolean(old)
      const changed = { ...user }
      // A field left out or sent as null changes nothing, while an empty string clears the value
      // to null.
      if (typeof body.full_name === 'string' && !keep(user.full_name)) changed.full_name = body.full_name || null
      if (typeof body.phone === 'string' && !keep(user.phone)) changed.phone = body.phone || null
      // Null changes nothing here, so a chosen kind of seller can be replaced but not cleared.
      if (body.signup_seller && !keep(user.signup_seller)) changed.signup_seller = body.signup_seller
      common.account.put(changed)
      return { ok: true }
    },
  ),

  route(
    'POST /api/auth/signup-lead',
    { right: 'public', body: { name: NAME, phone: PHONE, seller: SELLER, referrer: field.cut(1_000) } },
    ({ body, common, now, headers }) => {
      const lead = common.signupLead.put({
        // Not to be guessed: whoever names it links it to their account.
        id: randomInt(2 ** 47),
        name: body.name || null,
        phone: body.phone || null,
        seller: body.seller,
        referrer: body.referrer || null,
        created_at: now.toISOString(),
        user_id: null,
        called_at: null,
        admin_note: null,
        ...attributionOf(headers.cookie),
      })
      // The browser needs this id for link-lead, which finds the lead by it alone.
      return { lead_id: lead.id }
    },
  ),

  route('POST /api/auth/link-lead', { right: 'member', body: { lead_id: field.id() } }, ({ body, common, user }) => {
    const lead = common.signupLead.get(body.lead_id)
    if (!lead) return refuse(404, 'Заявку не знайдено')
    // The first account to link a lead keeps it. A later call gets the same ok and changes
    // nothing.
    if (!lead.user_id) common.signupLead.put({ ...lead, user_id: user.id })
    return { ok: true }
  }),

  route('POST /api/auth/desktop-link', { right: 'member' }, ({ common, now, user }) => {
    // The link carries no code, so whoever opens the letter still has to sign in.
    sendOut(common, now, {
      kind: 'mail',
      to: user.email,
      subject: 'Kordyx на компʼютері',
      text: 'Відкрийте цей лист на компʼютері й увійдіть: підключити магазин там зручніше.',
      link: { label: 'Відкрити Kordyx', address: '/login' },
    })
    return { email: user.email }
  }),
]
