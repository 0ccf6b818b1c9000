import { isValidIban, plainIban } from '@/core/taxCodes'

/** What is wrong with a Ukrainian IBAN, or nothing. Nothing typed is no mistake. */
export function ibanProblem(text: string): string | null {
  const iban = plainIban(text)
  if (!iban) return null
  if (!iban.startsWith('UA')) return 'IBAN українського рахунку починається з UA'
  if (/\D/.test(iban.slice(2))) return 'Після UA в IBAN мають бути лише цифри'
  if (iban.length !== 29) return `В IBAN має бути 29 знаків, а тут ${iban.length}`
  return isValidIban(iban) ? null : 'У IBAN помилка: контрольні цифри не сходяться'
}

/** ЄДРПОУ of a firm has 8 digits, ІПН of a person 10; people without one have a passport's 9 digits or 2 letters and 6 digits. */
export function taxNumberProblem(text: string): string | null {
  const number = text.replace(/\s/g, '')
  if (!number || /^(\d{8,10}|[А-ЯІЇЄҐ]{2}\d{6})$/i.test(number)) return null
  return 'ЄДРПОУ має 8 цифр, ІПН — 10'
}
