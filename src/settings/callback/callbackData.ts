/*
 * Sends a callback wish, with the time carried only inside the topic: «Завтра» ends it as «·
 * завтра».
 */
import { sendJson } from '@/core/api/requests'

export const CALLBACK_TIMES = ['Зараз', 'Сьогодні', 'Завтра'] as const

export interface CallbackWish {
  time: (typeof CALLBACK_TIMES)[number]
  name: string
  phone: string
}
export const requestCallback = ({ time, name, phone }: CallbackWish) =>
  sendJson('POST', '/api/auth/callback-request', { topic: `Зателефонувати мені · ${time.toLowerCase()}`, name, phone })
