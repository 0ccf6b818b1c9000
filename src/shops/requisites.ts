/** As banks write it: no blanks, upper case. */
export const plainIban = (text: string) => text.replace(/\s/g, '').toUpperCase()

/** What is wrong with a Ukrainian IBAN, or nothing. Nothing typed is no mistake. */
export function ibanProblem(text: string): string | null {
  const iban = plainIban(text)
  if (!iban) return null
  if (!iban.startsWith('UA')) return 'IBAN українського рахунку починається з UA'
  if (/\D/.test(iban.slice(2))) return 'Після UA в IBAN мають бути лише цифри'
  if (iban.length !== 29) return `В IBAN має бути 29 знаків, а тут ${iban.length}`
  return remainder97(iban.slice(4) + lettersAsDigits(iban.slice(0, 4))) === 1
    ? null
    : 'У IBAN помилка: контрольні цифри не сходяться'
}
const lettersAsDigits = (text: string) => text.replace(/[A-Z]/g, (letter) => String(letter.charCodeAt(0) - 55))

function remainder97(digits: string): number {
  let rest = 0
  for (const digit of digits) rest = (rest * 10 + Number(digit)) % 97
  return rest
}

/** ЄДРПОУ of a firm has 8 digits, ІПН of a person 10; people without one have a passport's 9 digits or 2 letters and 6 digits. */
export function taxNumberProblem(text: string): string | null {
  const number = text.replace(/\s/g, '')
  if (!number || /^(\d{8,10}|[А-ЯІЇЄҐ]{2}\d{6})$/i.test(number)) return null
  return 'ЄДРПОУ має 8 цифр, ІПН — 10'
}
