import { openApp } from '@/core/appLinks'
import { telegramChat, viberChat } from '@/core/chatLinks'
import { openExternal } from '../native'
import { normalizeBuyerPhone } from './cardRules'

export const NO_PHONE_TEXT = 'Немає телефону клієнта'
export const NOT_COPIED_TEXT = 'Не вдалося скопіювати текст, чат відкрито'
export const LONG_FLASH_MS = 5_000

/** False without a number that Viber would take. */
export function openViberChat(phone: string | null | undefined): boolean {
  const number = normalizeBuyerPhone(phone)
  if (number) openApp(viberChat(number))
  return number !== null
}

export function openTelegramChat(phone: string): boolean {
  const number = normalizeBuyerPhone(phone)
  if (number) openExternal(telegramChat(number))
  return number !== null
}
