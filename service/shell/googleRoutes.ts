import { escapeHtml } from '@/core/format'
import { accountByEmail, addAccount, DEMO_ACCOUNTS, isEmail, plainEmail } from '../core/accounts'
import { redirect } from '../core/answers'
import { hasEntryKey, needEntryKey } from '../core/entryKey'
import { field } from '../core/fields'
import { route } from '../core/route'
import { servicePage } from '../core/servicePage'
import { letIn, showSecondFactor } from './authRoutes'

const buttonOf = (email: string, name: string) =>
  `<form method="post" action="/api/auth/google/choose"><button name="email" value="${escapeHtml(email)}">${escapeHtml(name)}<small>${escapeHtml(email)}</small></button></form>`

/** Google vouches for the first factor alone. */
const codePage = (challenge: string) =>
  servicePage(
    'Двофакторний код',
    `<p class="quiet">Код із застосунку-автентифікатора або один з резервних.</p>
<form class="own" method="post" action="/api/auth/google/code"><input type="hidden" name="challenge_token" value="${escapeHtml(challenge)}"><input name="code" required autofocus autocomplete="one-time-code" aria-label="Код"><button>Увійти</button></form>`,
  )

/** A page in Google's place. Whoever may use it signs in as anybody. */
export default [
  route('GET /api/auth/google/redirect', { right: 'public' }, ({ common, headers }) => {
    if (!hasEntryKey(headers))
      return servicePage('Вхід через Google', '<p>Тут він вимкнений. <a href="/login">Увійти з паролем</a></p>')
    const buttons = Object.values(DEMO_ACCOUNTS).map((id) => {
      const account = common.account.get(id)
      return account ? buttonOf(account.email, account.full_name ?? '') : ''
    })
    return servicePage(
      'Оберіть акаунт',
      `<p class="quiet">Ця сторінка стоїть на місці сторінки Google. Нова адреса створює новий акаунт.</p>
<form class="own" method="post" action="/api/auth/google/choose"><input name="email" type="email" required placeholder="name@gmail.com" aria-label="Інша адреса"><button>Далі</button></form>
${buttons.join('')}`,
    )
  }),

  route('POST /api/auth/google/choose', { right: 'public', body: { email: field.text(254).default('') } }, (call) => {
    const { body, common, now, headers } = call
    needEntryKey(headers)
    const email = plainEmail(body.email)
    if (!isEmail(email)) return redirect('/api/auth/google/redirect')
    const known = accountByEmail(common, email)
    const account = known ?? addAccount(common, { email, is_email_confirmed: true }, now)
    // Google vouches for this person, not for whoever chose a password for the address before.
    const owner = account.is_email_confirmed
      ? account
      : common.account.put({ ...account, is_email_confirmed: true, password: null })
    const answer = letIn(call, owner)
    if ('need_2fa' in answer) return codePage(answer.challenge_token)
    return redirect(`/?auth_token=${answer.token}${known ? '' : '&signup=1'}`)
  }),

  route(
    'POST /api/auth/google/code',
    { right: 'public', body: { challenge_token: field.text().default(''), code: field.text(40).default('') } },
    (call) => redirect(`/?auth_token=${showSecondFactor(call, call.body.challenge_token, call.body.code).token}`),
  ),
]
