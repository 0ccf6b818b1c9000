import { isBotReply, type SupportMessageRecord, withoutBotMark } from '@/assistant/supportMessage'
import { formatDayMonth, shiftDay } from '@/core/dayTexts'
import { dotted } from '@/core/format'
import { matches } from '@/core/search'
import { localDay, localToday, parseServerDate } from '@/core/time'
import { isPhoneFound } from '../format'
import type { SupportClientRecord, SupportThreadRecord } from '../supportThread'

/** Before this time the server did not keep who of a team had written. */
export const OWNER_LABEL_SINCE = '2026-11-14T08:50:00'
const TAG_HUES = [262, 200, 150, 35, 330, 10, 180, 95]

export function tagHue(tag: string) {
  let hash = 7
  for (const letter of tag) hash = (hash * 31 + letter.charCodeAt(0)) >>> 0
  return TAG_HUES[hash % TAG_HUES.length]
}

type Person = Pick<SupportThreadRecord, 'email' | 'full_name' | 'phone'> & { tags?: string[] }
export const isFound = ({ email, full_name, phone, tags = [] }: Person, wanted: string) =>
  isPhoneFound(phone, wanted) || matches(wanted, email, full_name, phone, ...tags)

export function lastLineOf({ last_direction, last_text }: SupportThreadRecord): string {
  const prefix = isBotReply(last_text) ? 'Бот: ' : 'Ви: '
  return (last_direction === 'out' ? prefix : '') + withoutBotMark(last_text)
}

export function subtitleOf({ anon, owner_user_id, full_name, email, phone, telegram_linked }: SupportClientRecord) {
  if (!anon) return dotted(full_name && email, phone, telegram_linked && 'Telegram привʼязано')
  if (owner_user_id) return dotted('Telegram не підключено до кабінету · акаунт вказано вручну', phone)
  return 'Без акаунта · пише в бот підтримки, відповідь піде йому в Telegram'
}

export function supportDayLabel(time: string | undefined): string {
  const date = parseServerDate(time)
  if (!date) return ''
  const [day, today] = [localDay(date), localToday()]
  if (day === today) return 'Сьогодні'
  if (day === shiftDay(today, -1)) return 'Вчора'
  return formatDayMonth(day) + (day.slice(0, 4) === today.slice(0, 4) ? '' : ` ${day.slice(0, 4)} р.`)
}

export function filledTemplate(text: string, clientName: string | undefined): string {
  const [firstName = ''] = (clientName ?? '').split(' ')
  return text.replace(/\{(?:ІМ[ʼ'’`]Я|NAME)\}/g, () => firstName).replace(/^\s*,\s*/, '')
}

/** A message once seen stays when the newest page has moved on; of two copies the later one holds. */
export const mergedMessages = (...pages: readonly SupportMessageRecord[][]) =>
  [...new Map(pages.flat().map((message) => [message.id, message])).values()].sort((one, other) => one.id - other.id)
