import { withBuyerName } from '@/conversations/templates'
import { forgetting } from '@/core/kept'
import { shortFop } from '@/core/shopNames'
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
  /** Who has got this text. */
  served: readonly number[]
}

let today: { day: string; message: BulkMessage } | undefined
forgetting.listen(() => {
  today = undefined
})
/** Of today, also after a call has led away from the list: else the next page's buyers get it twice. */
export const lastOfToday = () => (today?.day === localToday() ? today.message : undefined)
export function noteLast(message: BulkMessage) {
  today = { day: localToday(), message }
}

export interface Recipient {
  id: number
  firstName: string
  phone: string
  text: string
}
type Addressee = Pick<CustomerRecord, 'id' | 'name' | 'phone' | 'phone_normalized' | 'tags'>

/** Who is on the black list is never written to, and nobody gets a text twice: new orders move buyers to the next page. */
export function addresseesOf<One extends Addressee>(customers: readonly One[], template: string, last?: BulkMessage) {
  const wanted = customers.filter(({ tags }) => !presetTagsOf(tags).some(({ key }) => key === BLACK_LIST))
  const served = last?.template === template ? new Set(last.served) : undefined
  const open = wanted.filter(({ id }) => !served?.has(id))
  return { open, blocked: customers.length - wanted.length, served: wanted.length - open.length }
}

/** Those who have a phone, each with their own text. */
export const recipientsOf = (customers: readonly Addressee[], template: string): Recipient[] =>
  customers
    .map(({ id, name, phone, phone_normalized }) => {
      const firstName = name?.split(/\s/)[0] || 'друже'
      return { id, firstName, phone: phone_normalized || phone, text: withBuyerName(template, firstName) }
    })
    .filter(({ phone }) => phone)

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
