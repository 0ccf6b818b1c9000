import { entryOf } from '../collections'

/**
 * How the money comes: `cod` is collected by the carrier, `invoice` is a transfer to the account. Empty: cash over the
 * counter, or nothing to pay.
 */
export type PaymentKind = 'cod' | 'online' | 'invoice' | ''
/** Which short name the orders give to a payment; cash on delivery has one by its kind, other cash none. */
export type PaymentName = 'parts' | 'prom' | 'wallet' | 'card' | 'rozetka' | 'account' | 'prepaid' | 'online'

interface PaymentMethod {
  readonly label: string
  readonly kind: PaymentKind
  readonly name?: PaymentName
}
const method = (label: string, kind: PaymentKind, name?: PaymentName): PaymentMethod => ({ label, kind, name })

/** Payment methods that come as codes. The code decides what happens to the money; its label is only shown. */
export const EPI_PAY: Readonly<Record<string, PaymentMethod>> = {
  pay_on_delivery: method('Наложений платіж', 'cod'),
  cashondelivery: method('Накладений платіж', 'cod'),
  phoenix_cashondelivery: method('Накладений платіж', 'cod'),
  msp_cashondelivery: method('Накладений платіж', 'cod'),
  cod: method('Накладений платіж', 'cod'),
  monobank: method('Оплата карткою', 'online', 'card'),
  invoice: method('Рахунок', 'invoice', 'account'),
  installment_abank: method('Оплата частинами', 'online', 'parts'),
  wayforpay_payment: method('Онлайн-оплата (WayForPay)', 'online', 'online'),
  wayforpay: method('Онлайн-оплата (WayForPay)', 'online', 'online'),
  liqpay: method('Онлайн-оплата (LiqPay)', 'online', 'online'),
  liqpay_payment: method('Онлайн-оплата (LiqPay)', 'online', 'online'),
  banktransfer: method('Переказ на рахунок', 'invoice', 'account'),
  bacs: method('Переказ на рахунок', 'invoice', 'account'),
  checkmo: method('Оплата переказом', 'invoice'),
  cheque: method('Оплата переказом', 'invoice'),
  purchaseorder: method('Рахунок для юрособи', 'invoice', 'account'),
  free: method('Без оплати', ''),
}

/** What our own forms store as the method of an order: the text itself. */
export const PAYMENT_OPTIONS = {
  cod: 'Накладений платіж',
  part: 'Передоплата + накладений платіж',
  prepay: 'Передоплата',
} as const
export const POS_PAYMENT_LABELS = {
  cash: 'Готівка (каса)',
  card: 'Картка (термінал)',
  iban: 'Переказ на рахунок',
} as const
const OWN_KINDS: Readonly<Record<string, PaymentKind>> = {
  [PAYMENT_OPTIONS.cod]: 'cod',
  [PAYMENT_OPTIONS.part]: 'cod',
  [PAYMENT_OPTIONS.prepay]: 'online',
  [POS_PAYMENT_LABELS.cash]: '',
  [POS_PAYMENT_LABELS.card]: 'online',
  [POS_PAYMENT_LABELS.iban]: 'invoice',
}

// Marketplaces, sites and integrators also send a text of their own: only those are read by their words.
const COLLECTED_WORDS = new RegExp(
  [
    'налож|наклад|(решт|остаток)(?!.* (перед|до) )|(після|после|пост)\\S?пл|контрол\\S* оплат|cod(?!e)|on.delivery',
    '^(?!.*(cashless|non.?cash)).*cash',
    // «Відправка після отримання коштів» is paid before the parcel leaves, and «…, отримання у відділенні» names a place.
    '(^|[^,].)(отриман|одержан)(?!\\S* ((100|повн)\\S* )?(кошт|оплати|передо?пл|грош|рахун))',
    'при получ|по(сле)? получ(?!.*(оплаты|денег|средств))',
    '(при|після|после) (достав|огляд|осмотр)|кур.?єру|курьеру',
    // Where the parcel is only fetched, or a bank stands. A bank card is also taken at the post office.
    '^(?!.*(предопл|передо?пл|онлайн|сайт|банк(?!\\S* карт))).*(на (нов\\S+ |укр)?по[шч]т[іе]|[ув] (відділенні|отделении))',
  ].join('|'),
)
// «Готівковий розрахунок» names no account.
const TRANSFER_WORDS =
  /(^|[^з])рахун|(^|[^а])сч[её]т|переказ|перевод|iban|invoice|рекв[іи]зит|безготівк|безнал|cashless|non.?cash|transfer|на карт|на р\/[рс]/
const COUNTER_WORDS = /готівк|наличн|без оплати/
/** The first row decides. */
const NAME_WORDS: readonly (readonly [words: RegExp, name: PaymentName])[] = [
  [/частин|частям|частя|parts|bnpl|розстроч|installment/, 'parts'],
  [/пром|prom/, 'prom'],
  [/apple|google/, 'wallet'],
  [/карт|card|visa|mastercard/, 'card'],
  [/rozetka_pay/, 'rozetka'],
  [/рахун|rakhun|счет|счёт/, 'account'],
  [/розетка/, 'rozetka'],
  [/передоп|prepay/, 'prepaid'],
  [/онлайн|wayforpay|liqpay/, 'online'],
]

/** Takes what an order came with: a code or a text. */
export function paymentKind(payment: string | null | undefined): PaymentKind {
  if (!payment) return ''
  const known = entryOf(EPI_PAY, payment)?.kind ?? entryOf(OWN_KINDS, payment)
  if (known !== undefined) return known
  const text = payment.toLowerCase()
  if (COLLECTED_WORDS.test(text)) return 'cod'
  if (TRANSFER_WORDS.test(text)) return 'invoice'
  return COUNTER_WORDS.test(text) ? '' : 'online'
}
export const isCashOnDelivery = (payment: string | null | undefined): boolean => paymentKind(payment) === 'cod'
export function paymentName(payment: string | null | undefined): PaymentName | undefined {
  const known = entryOf(EPI_PAY, payment)
  if (known || ['cod', ''].includes(paymentKind(payment))) return known?.name
  const text = (payment ?? '').toLowerCase()
  return NAME_WORDS.find(([words]) => words.test(text))?.[1]
}
/** A text of its own is shown as it came. */
export const paymentLabel = (payment: string | null | undefined): string =>
  entryOf(EPI_PAY, payment)?.label ?? payment ?? ''
