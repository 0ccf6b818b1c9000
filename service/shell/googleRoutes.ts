import { escapeHtml } from '@/core/format'
import { accountByEmail, addAccount, DEMO_ACCOUNTS, isEmail, plainEmail } from '../core/accounts'
import { redirect } from '../core/answers'
import { hasEntryKey, needEntryKey } from '../core/entryKey'
import { field } from '../core/fields'
import { route } from '../core/route'
import { servicePage } from '../core/servicePage'
import { newSession } from '../core/sessions'

const buttonOf = (email: string, name: string) =>
  `<form method="post" action="/api/auth/google/choose"><button name="email" value="${escapeHtml(email)}">${escapeHtml(name)}<small>${escapeHtml(email)}</small></button></form>`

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

  route(
    'POST /api/auth/google/choose',
    { right: 'public', body: { email: field.text(254).default('') } },
    ({ body, common, now, device, headers }) => {
      needEntryKey(headers)
      const email = plainEmail(body.email)
      if (!isEmail(email)) return redirect('/api/auth/google/redirect')
      const known = accountByEmail(common, email)
      const account = known ?? addAccount(common, { email, is_email_confirmed: true }, now)
      // Google vouches for this person, not for whoever chose a password for the address before.
      if (!account.is_email_confirmed) common.account.put({ ...account, is_email_confirmed: true, password: null })
      const token = newSession(common, account.id, now, device)
      return redirect(`/?auth_token=${token}${known ? '' : '&signup=1'}`)
    },
  ),
]
