import { dotted } from '@/core/format'
import { field } from '../core/fields'
import { playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { attributionOf } from '../shell/attribution'

/** A request left through the public site's form: the operator calls back. Its account, if any, is found by the phone. */
interface ContactLead {
  id: number
  name: string
  phone: string
  email: string
  message: string
  /** The campaign's marks, joined by " · "; empty for a visitor without any. */
  source: string
  created_at: string
  called_at: string | null
  admin_note: string | null
}
declare module '../core/facts' {
  interface CommonFacts {
    contactLead: ContactLead
  }
}

function sourceOf(cookies: string | undefined): string {
  const { utm_source, utm_campaign, utm_content } = attributionOf(cookies)
  const marks = dotted(utm_source, utm_campaign, utm_content)
  return marks && `джерело: ${marks}`
}

const CONTACT_REQUEST = {
  name: field.filled(200),
  email: field.cut(200),
  phone: field.cut(50),
  message: field.cut(5_000),
}

export default [
  route('POST /api/contact', { right: 'public', body: CONTACT_REQUEST }, ({ body, common, at, headers }) => {
    const [phone = '', email = '', message = ''] = [body.phone, body.email, body.message].map((text) => text?.trim())
    if (!phone && !email && !message) return refuse(422, 'Залиште телефон, пошту або повідомлення')
    if (playsIn('refused', body.name)) return refuse(400, 'Не вдалося прийняти заявку')
    const lead = { name: body.name.trim(), phone, email, message }
    // Sent again after an answer that got lost: the operator must not call twice.
    const isWaiting = common.contactLead
      .where('name', lead.name)
      .some((one) => !one.called_at && one.phone === phone && one.email === email && one.message === message)
    if (!isWaiting)
      common.contactLead.put({
        id: common.contactLead.nextId(),
        ...lead,
        source: sourceOf(headers.cookie),
        created_at: at,
        called_at: null,
        admin_note: null,
      })
    return playedAnswer({ ok: true }, body.name)
  }),
]
