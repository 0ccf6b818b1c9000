import { writeToBuyer } from '../conversations/chatFacts'
import { sendSms } from '../conversations/sms'
import type { Store } from '../core/facts'
import { playsIn } from '../core/played'
import { attempt, refuse } from '../core/refusal'
import type { OrderFacts } from '../orders/orderFacts'

/** An SMS in the name of the order's own shop; answers with the number that it went to. */
export const textBuyer = (store: Store, { id, shop_id, phone }: OrderFacts, text: string, at: string): string =>
  sendSms(store, { shop_id, phone, text, order: id }, at).phone

/** Writes into the order's chat, and where that takes nothing, by SMS. */
export function reachBuyer(store: Store, order: OrderFacts, text: string, at: string): { via: string; phone?: string } {
  if (playsIn('refused', order.crm_note)) refuse(400, 'Повідомлення не прийняв ні чат, ні SMS-провайдер')
  const chat = attempt(() => writeToBuyer(store, order, text, at))
  if (chat.done) return { via: 'chat' }
  const sms = attempt(() => textBuyer(store, order, text, at))
  return sms.done ? { via: 'sms', phone: sms.done } : refuse(409, `${chat.refusal}. ${sms.refusal}`)
}
