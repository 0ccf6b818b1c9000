/*
 * Checks that labels and differently cased names become the saved variables, while unknown or
 * empty braces stay as typed.
 */
import { expect, test } from 'vitest'
import { spelledTemplate } from './chatTemplate'

test.each([
  ["Вітаємо, {ім'я}! ТТН {ТТН}, {Сума}", 'Вітаємо, {name}! ТТН {ttn}, {total}'],
  ['№{номер замовлення}: {TTN} {customer}', '№{order_number}: {ttn} {CUSTOMER}'],
  ['{LINK} {знижка} {}', '{LINK} {знижка} {}'],
])('the template %j is saved as %j', (typed, saved) => expect(spelledTemplate(typed)).toBe(saved))
