/*
 * Pins how an order's payment, a code or free text, is read into a kind, a short name and a label.
 * Rows pair an input with its result, so a changed pattern shows which wording has moved to
 * another kind. Names depend on kinds: for `cod` and for the empty kind no name is sought in the
 * words.
 */
import { expect, test } from 'vitest'
import { PAYMENT_OPTIONS, POS_PAYMENT_LABELS, paymentKind, paymentLabel, paymentName } from './payments'

// Near misses matter most here: «після отримання коштів» speaks of money received, not of the
// parcel, so «рахунок» decides and gives `invoice`, while «QR code» must not be taken for `cod`.
test.each([
  ['pay_on_delivery', 'cod'],
  ['cashondelivery', 'cod'],
  ['Накладений платіж', 'cod'],
  ['Наложений платіж', 'cod'],
  ['Післяплата', 'cod'],
  ['Оплата при отриманні', 'cod'],
  ['Оплата при получении', 'cod'],
  ['Оплата під час отримання товару', 'cod'],
  ['Оплата при доставці', 'cod'],
  ['Наличными при доставке', 'cod'],
  ['Оплата після доставки', 'cod'],
  ['Готівкою на пошті', 'cod'],
  ['Постоплата', 'cod'],
  ['Контроль оплати', 'cod'],
  ['Післяоплата', 'cod'],
  ['Оплата при одержанні', 'cod'],
  ['Оплата после получения', 'cod'],
  ['Оплата на Новій Пошті', 'cod'],
  ['Оплата у відділенні Нової Пошти', 'cod'],
  ['Оплата курʼєру', 'cod'],
  ['cash_on_delivery', 'cod'],
  ['Payment on delivery', 'cod'],
  [PAYMENT_OPTIONS.part, 'cod'],
  ['monobank', 'online'],
  ['Пром-оплата', 'online'],
  ['Google Pay', 'online'],
  [POS_PAYMENT_LABELS.card, 'online'],
  ['banktransfer', 'invoice'],
  ['Оплата на рахунок', 'invoice'],
  ['Оплата на р/р ФОП', 'invoice'],
  ['Оплата на рахунок, відправка після отримання коштів', 'invoice'],
  ['Передоплата: надсилаємо після отримання оплати', 'online'],
  ['Предоплата, отправка после получения денег', 'online'],
  ['Переказ у відділенні ПриватБанку', 'invoice'],
  ['Безготівковий розрахунок', 'invoice'],
  ['Оплата на картку ПриватБанку', 'invoice'],
  ['Банковский перевод', 'invoice'],
  ['Рахунок на пошту', 'invoice'],
  ['Оплата карткою на сайті', 'online'],
  ['QR code', 'online'],
  [POS_PAYMENT_LABELS.cash, ''],
  ['Готівковий розрахунок', ''],
  ['Наличный расчёт', ''],
  ['free', ''],
  ['', ''],
  [undefined, ''],
])('"%s" is paid as "%s"', (method, kind) => expect(paymentKind(method)).toBe(kind))

test('what is paid in cash has no other name, whoever sends it', () => {
  // The first text also holds «prom», yet its kind `cod` ends the search before the words are
  // compared.
  expect(['Накладений платіж (Prom)', 'cod', 'Пром-оплата'].map(paymentName)).toEqual([undefined, undefined, 'prom'])
  // Both texts hold «рахун», which means `account`; the empty kind stops the first one earlier.
  expect(['Готівковий розрахунок', 'Безготівковий розрахунок'].map(paymentName)).toEqual([undefined, 'account'])
})

// `toString` is a name that plain objects inherit; it must still come back as plain text.
test.each([
  ['cod', 'Накладений платіж'],
  ['bitcoin', 'bitcoin'],
  ['', ''],
  ['toString', 'toString'],
])('the payment %s is shown as "%s"', (method, label) => expect(paymentLabel(method)).toBe(label))
