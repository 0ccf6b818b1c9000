import { withOneCode } from '@/core/phoneEntry'
import type { SellerKind } from '@/core/session'

export const SHORTEST_PASSWORD = 8

/** The answers to "Де ви продаєте?". */
export const SELLER_KINDS: { key: SellerKind; label: string; hint: string }[] = [
  {
    key: 'mp',
    label: 'На Prom або Rozetka',
    hint: 'Підключимо магазин — замовлення й товари підтягнуться самі',
  },
  {
    key: 'own',
    label: 'Свій сайт, Instagram чи точка',
    hint: 'Товари, залишки, накладні й чеки в одному місці',
  },
  { key: 'no', label: 'Ще не продаю', hint: 'Почнемо з ШІ-карток товарів' },
]
export const isSellerKind = (value: unknown): value is SellerKind => SELLER_KINDS.some(({ key }) => key === value)

/** Mobile operators: what follows "+380". */
const UA_OPERATOR_CODES = new Set('39 50 63 66 67 68 73 75 77 89 91 92 93 94 95 96 97 98 99'.split(' '))

/** What people type to get past the question for their name. */
const PLACEHOLDER_NAMES = new Set([
  'імя',
  "ім'я",
  'імʼя',
  'имя',
  'прізвище',
  'фамилия',
  'та',
  'и',
  'name',
  'surname',
  'test',
  'тест',
  'asd',
  'qwe',
  'qwerty',
  'йцукен',
  'admin',
  'user',
  'фіо',
  'піб',
])

const NAME_SIGNS = /^[A-Za-zА-яЁёІіЇїЄєҐґ'ʼ’\- ]*$/
const differentSigns = (text: string) => new Set(text).size

/** The text to show, or null for a name that can be somebody's. */
export function validateFullName(typed: string): string | null {
  const name = typed.trim().replace(/\s+/g, ' ')
  if (!name) return 'Вкажіть імʼя'
  if (!NAME_SIGNS.test(name)) return 'Імʼя — лише літери, без цифр і символів'
  const words = name.split(' ').map((word) => word.replace(/^['ʼ’-]+|['ʼ’-]+$/g, ''))
  if (words.some((word) => word.length < 2)) return 'Вкажіть справжнє імʼя'
  const isPlaceholder = words.some((word) => PLACEHOLDER_NAMES.has(word.toLowerCase().replaceAll('’', "'")))
  if (isPlaceholder || differentSigns(name.toLowerCase().replaceAll(' ', '')) < 2)
    return 'Вкажіть своє справжнє імʼя та прізвище'
  return null
}

const COUNTRY = '+380'
export const EMPTY_PHONE = `${COUNTRY} `
/** The field begins with the code; pasted, or filled in by a browser, a number has it in other forms, or another one. */
export function signupPhone(typed: string): string {
  const phone = withOneCode(typed.trimStart())
  if (phone.startsWith(COUNTRY)) return phone
  const [, own] = /^(?:\+|00)?(?:3?8)?[\s-]*(\(?0.*)/.exec(phone) ?? []
  if (own) return EMPTY_PHONE + own.replace(/0[\s-]*/, '')
  return COUNTRY.startsWith(phone) ? EMPTY_PHONE : phone
}

/** The text to show, or null for a number that can be somebody's. */
export function validateSignupPhone(typed: string): string | null {
  let digits = typed.replace(/\D/g, '')
  if (digits.length === 10 && digits.startsWith('0')) digits = `38${digits}`
  if (!digits.startsWith('380'))
    return digits.length < 10 || digits.length > 15 ? 'Вкажіть коректний номер телефону' : null
  const own = digits.slice(3)
  if (own.length !== 9 || !UA_OPERATOR_CODES.has(own.slice(0, 2)))
    return 'Вкажіть коректний мобільний номер: +380 XX XXX XX XX'
  const last = own.slice(2)
  const isMadeUp = differentSigns(last) <= 2 || '01234567890'.includes(last) || '98765432109'.includes(last)
  return isMadeUp ? 'Вкажіть свій справжній номер телефону' : null
}
