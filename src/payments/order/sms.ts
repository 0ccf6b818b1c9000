import { calledByName, calledName } from '@/core/personName'
import { type OrderDetail, orderFacts } from '@/orders/order'

/** As many Cyrillic letters as one message holds. */
const SMS_LENGTH = 70

export const smsCounter = (text: string) => `${text.length} симв · ~${Math.ceil(text.length / SMS_LENGTH)} SMS`

export function readyTexts(order: OrderDetail) {
  const { client_first_name, client_last_name, raw, ttn } = order
  const isNamed = client_first_name || client_last_name
  const name = isNamed ? calledName(order) : calledByName(raw?.recipient_title)
  const greeting = name ? `Вітаємо, ${name}!` : 'Вітаємо!'
  // A new waybill's parcel still stands at the seller's.
  const sent = orderFacts(order).isShipped ? 'Ваше замовлення відправлено. ТТН' : 'Ваша ТТН'
  return [
    ...(ttn ? [{ label: 'ТТН', text: `${greeting} ${sent}: ${ttn}` }] : []),
    { label: 'Прийнято', text: `${greeting} Ваше замовлення прийнято в обробку. Дякуємо!` },
    { label: 'Готове', text: 'Ваше замовлення готове до видачі. Дякуємо що обрали нас!' },
  ]
}
