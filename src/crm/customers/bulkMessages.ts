import { withBuyerName } from '@/conversations/templates'
import { userScopedKey } from '@/core/api/browserSession'
import { calledByName } from '@/core/personName'
import { shortFop } from '@/core/shopNames'
import { readJson, writeJson } from '@/core/storage'
import { localToday } from '@/core/time'
import type { BulkChannel } from '../crmContract'
import { BLACK_LIST, type CustomerRecord, presetTagsOf } from '../customer'

/** Signed by the shop: its buyers have never heard of us. */
export const firstTemplate = (shopName = '') =>
  `Доброго дня, {name}! У нас спецпропозиція — повертайтесь, на ваше наступне замовлення знижка 10%. ${shortFop(shopName)}`.trim()
const LETTERS_AN_SMS = 70

/** What went to one page of buyers, and mostly goes to the next one too. */
export interface BulkMessage {
  template: string
  channel: BulkChannel
  /** Whose service has sent it. */
  shopId?: number
  /** Who has got this text from this browser, be it as a file for another service. */
  served: readonly number[]
}

/** Of today, also after a call has led away from the list: else the next page's buyers get it twice. */
export function lastOfToday(): BulkMessage | undefined {
  const last = readJson(userScopedKey('kx_mailing')) as (BulkMessage & { day: string }) | null
  return last?.day === localToday() ? last : undefined
}
export function noteServed({ served, ...message }: BulkMessage): BulkMessage {
  const last = lastOfToday()
  const before = last?.template === message.template ? last.served : []
  const noted = { day: localToday(), ...message, served: [...before, ...served] }
  writeJson(userScopedKey('kx_mailing'), noted)
  return noted
}

export interface Recipient {
  id: number
  firstName: string
  phone: string
  text: string
}
type Addressee = Pick<CustomerRecord, 'id' | 'name' | 'phone' | 'phone_normalized' | 'tags' | 'texted_today'>

/** Those who have a phone, each with their own text. */
export const recipientsOf = (customers: readonly Addressee[], template: string): Recipient[] =>
  customers
    .map(({ id, name, phone, phone_normalized }) => {
      const firstName = /^\S/.test(name ?? '') ? calledByName(name) : 'друже'
      return { id, firstName, phone: phone_normalized || phone, text: withBuyerName(template, firstName) }
    })
    .filter(({ phone }) => phone)

/**
 * Who is on the black list is never written to, and nobody gets a text twice: new orders move buyers to the next page,
 * and a colleague may be sending it too.
 */
export function mailingTo(customers: readonly Addressee[], template: string, last?: BulkMessage) {
  const wanted = customers.filter(({ tags }) => !presetTagsOf(tags).some(({ key }) => key === BLACK_LIST))
  const reachable = recipientsOf(wanted, template)
  const served = new Set(last?.template === template ? last.served : [])
  const texts = new Map(customers.map(({ id, texted_today }) => [id, texted_today]))
  const recipients = reachable.filter(({ id, text }) => !served.has(id) && !texts.get(id)?.includes(text.trim()))
  return {
    recipients,
    /** Of those, who has had another one today: a colleague may have said the same in his own words. */
    texted: recipients.filter(({ id }) => texts.get(id)?.length).length,
    blocked: customers.length - wanted.length,
    missing: wanted.length - reachable.length,
    served: reachable.length - recipients.length,
  }
}

export const shownPhone = (phone: string) => `+${phone.replace(/^\+/, '')}`

export const lengthLine = ({ length }: string) =>
  `${length} символів · ~${Math.ceil(length / LETTERS_AN_SMS)} SMS (1 SMS = 70 кир. символів)`

/** Names come from outside, and a spreadsheet would run one that begins like a formula. */
const disarmed = (text: string) => (/^[=+\-@\t\r]/.test(text) ? `'${text}` : text)

/** A line for each buyer: the second line of a text would pass for another one's. */
export const clipboardText = (recipients: readonly Recipient[]) =>
  recipients.map(({ phone, text }) => `${shownPhone(phone)}\t${text.trim().replace(/\s*\n\s*/g, ' ')}`).join('\n')

export function csvText(recipients: readonly Recipient[]): string {
  const rows = recipients.map(({ phone, firstName, text }) => [
    shownPhone(phone),
    disarmed(firstName),
    text.startsWith(firstName) ? disarmed(text) : text,
  ])
  return [['phone', 'name', 'message'], ...rows]
    .map((row) => row.map((cell) => `"${cell.replaceAll('"', '""')}"`).join(','))
    .join('\n')
}
