import { formatUah, parseAmount } from '@/core/format'
import type { Fact } from '@/core/seen'
import type { ShopRecord } from '@/core/shop'
import { isValidIban, plainIban } from '@/core/taxCodes'
import { buildNbuQrLink } from './nbuQr'

export interface Receiver {
  receiver_name: string
  receiver_iban: string
  receiver_code: string
}
export const RECEIVER_FACTS: readonly Fact<Receiver>[] = [
  ['Отримувач', ({ receiver_name }) => receiver_name],
  ['IBAN', ({ receiver_iban }) => receiver_iban],
  ['Код отримувача', ({ receiver_code }) => receiver_code],
]
export interface Transfer extends Receiver {
  /** Hryvnias with a point; empty when the payer types it. */
  amount: string
  /** Empty when the payer types it. */
  purpose: string
}

/** One-off, or permanent. */
export type PaymentLinkKind = 'payment' | 'template'

export interface NewPaymentLink extends Transfer {
  kind?: PaymentLinkKind
  shop_id?: number | null
  order_id?: number | string | null
  order_marketplace?: string | null
  bank_link?: string
}
/** A link as everybody who has its address may know it. */
export interface PaymentLinkRecord extends Transfer {
  /** Null: it belongs to no order, so nobody knows. */
  paid: boolean | null
  bank_link: string | null
}

/** A receiver that the account keeps for later links. */
export interface IbanTemplateRecord {
  id: number
  name: string
  iban: string
  code: string
  purpose: string
}

/** As many characters as banks take of a name or a purpose. */
export const BANK_TEXT_LENGTH = 140
export const USUAL_PURPOSE = 'Оплата за товар'
export const SAMPLE_RECEIVER = 'ФОП Петренко Оксана Іванівна'
/** `number`: the one that the buyer knows, from its channel. */
export const orderPurpose = (number: number | string) => `Оплата замовлення №${number}`

export const digitsOf = (text: string | null | undefined) => (text ?? '').replace(/\D/g, '')

export const typedReceiver = ({ name, iban, code }: Pick<IbanTemplateRecord, 'name' | 'iban' | 'code'>): Receiver => ({
  receiver_name: name.trim(),
  receiver_iban: plainIban(iban),
  receiver_code: digitsOf(code),
})
export const receiverOf = (shop: Pick<ShopRecord, 'legal_name' | 'iban' | 'edrpou'>): Receiver => ({
  receiver_name: (shop.legal_name ?? '').slice(0, BANK_TEXT_LENGTH),
  receiver_iban: plainIban(shop.iban ?? ''),
  receiver_code: digitsOf(shop.edrpou),
})

export const bankLinkOf = (transfer: Transfer): string =>
  buildNbuQrLink({
    receiverName: transfer.receiver_name,
    receiverIban: transfer.receiver_iban,
    receiverCode: transfer.receiver_code,
    amount: transfer.amount,
    destination: transfer.purpose,
  })

const hasCodeLength = (code: string) => code.length === 8 || code.length === 10

/** Whether everything is there in its form; check digits are not asked for. */
export const isReceiverComplete = ({ receiver_name, receiver_iban, receiver_code }: Receiver): boolean =>
  Boolean(receiver_name) && /^UA\d{27}$/.test(receiver_iban) && hasCodeLength(receiver_code)

export const WRONG_IBAN = 'IBAN неправильний: UA і 27 цифр'

/** What keeps a seller's receiver from being paid, or nothing. */
export function receiverProblem(receiver: Receiver, withoutName: string): string | null {
  if (!receiver.receiver_name) return withoutName
  if (!hasCodeLength(receiver.receiver_code)) return 'ЄДРПОУ — 8 цифр, РНОКПП (ІПН) — 10 цифр'
  return isValidIban(receiver.receiver_iban) ? null : WRONG_IBAN
}

export const isBankAmount = (amount: string): boolean => /^\d{1,9}(\.\d{1,2})?$/.test(amount)

/** A typed sum as a link holds it, with its typed decimals: "1 520,50" is "1520.50". Null: no bank would take it. */
export function linkAmount(typed: string): string | null {
  if (!typed.trim()) return ''
  const sum = parseAmount(typed)
  if (sum === null || !isBankAmount(String(sum))) return null
  const decimals = /[.,](\d*)[^.,\d]*$/.exec(typed.replace(/\s/g, '').replace(/[^\d.,+].*/, ''))?.[1]?.length ?? 0
  const amount = sum.toFixed(Math.min(decimals, 3))
  return isBankAmount(amount) && Number(amount) === sum ? amount : null
}

export const shownAmount = (amount: string): string => formatUah(amount, { digits: 'exact' })
