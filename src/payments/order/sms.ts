import type { OrderDetail } from '@/orders/order'

/** As many Cyrillic letters as one message holds. */
const SMS_LENGTH = 70

export const smsCounter = (text: string) => `${text.length} симв · ~${Math.ceil(text.length / SMS_LENGTH)} SMS`

export function readyTexts({ client_first_name, raw, ttn }: Pick<OrderDetail, 'client_first_name' | 'raw' | 'ttn'>) {
  const name = client_first_name || raw?.recipient_title?.trim().split(' ')[0]
  const greeting = name ? `Вітаємо, ${name}!` : 'Вітаємо!'
  return [
    ...(ttn ? [{ label: 'ТТН', text: `${greeting} Ваше замовлення відправлено. ТТН: ${ttn}` }] : []),
    { label: 'Прийнято', text: `${greeting} Ваше замовлення прийнято в обробку. Дякуємо!` },
    { label: 'Готове', text: 'Ваше замовлення готове до видачі. Дякуємо що обрали нас!' },
  ]
}
