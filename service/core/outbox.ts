import { escapeHtml } from '@/core/format'
import { needEntryKey } from './entryKey'
import type { Common } from './facts'
import { route } from './route'
import { spareCodes } from './secondFactor'
import { unseal } from './secrets'
import { servicePage } from './servicePage'
import { totpCode } from './totp'

/** What the real server would send out. */
interface Letter {
  id: number
  kind: 'mail' | 'sms' | 'telegram' | 'push' | 'webhook'
  to: string
  subject?: string
  text: string
  /** The one thing to press in it, an address of this site. */
  link?: { label: string; address: string }
  sent_at: string
}
declare module './facts' {
  interface CommonFacts {
    letter: Letter
  }
}
const KEPT = 200

/** Puts a mail or an SMS where it can be read at /outbox. */
export function sendOut(common: Common, now: Date, letter: Omit<Letter, 'id' | 'sent_at'>) {
  const id = common.letter.nextId()
  common.letter.put({ ...letter, id, sent_at: now.toISOString() })
  common.letter.remove(id - KEPT)
}

const timeOf = (iso: string) =>
  new Date(iso).toLocaleString('uk-UA', { timeZone: 'Europe/Kyiv', dateStyle: 'medium', timeStyle: 'short' })

const letterHtml = ({ kind, to, subject, text, link, sent_at }: Letter) => `<article>
<header><b>${escapeHtml(subject ?? (kind === 'sms' ? 'SMS' : 'Лист'))}</b><time>${timeOf(sent_at)}</time></header>
<p class="to">${escapeHtml(to)}</p>
<p>${escapeHtml(text)}</p>
${link ? `<a class="go" href="${escapeHtml(link.address)}">${escapeHtml(link.label)}</a>` : ''}
</article>`

export default [
  route('GET /outbox', { right: 'public' }, ({ common, now, headers }) => {
    needEntryKey(headers)
    const codes = common.account.all().flatMap(({ email, totp_secret, totp_pending, used_spare_codes }) => {
      const sealed = totp_secret ?? totp_pending
      if (!sealed) return []
      const secret = unseal(sealed)
      const code = totpCode(secret, now.getTime())
      const spare = spareCodes(secret).find((_, i) => !used_spare_codes?.includes(i))
      return `<article><p class="to">${escapeHtml(email)}</p><code>${code.slice(0, 3)} ${code.slice(3)}</code>
<p class="to">${totp_secret ? `Резервний: ${spare ?? 'усі використано'}` : 'Ще налаштовується'}</p></article>`
    })
    const letters = [...common.letter.all()].sort((one, two) => two.id - one.id).map(letterHtml)
    return servicePage(
      'Вихідні листи',
      `<p class="quiet">Те, що справжній сервер надіслав би поштою чи в SMS. Сторінка оновлюється сама.</p>
${letters.join('') || '<article>Поки що нічого не надіслано.</article>'}
<h2>Коди застосунку-автентифікатора</h2>${codes.join('')}`,
      '<meta http-equiv="refresh" content="5">',
    )
  }),
]
