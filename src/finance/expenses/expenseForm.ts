/*
 * Translates between a stored expense, the texts of its form and the body that is sent, and words
 * its values for people. formOf and bodyOf are opposite directions: null becomes empty text and
 * back. changesPast builds on bodyOf and chargeDays to compare the stored expense with the typed
 * one over the months before the current one.
 */
import { shiftDay } from '@/core/dayTexts'
import { parseAmount } from '@/core/format'
import { isoToDmy, kyivToday } from '@/core/time'
import { type Charged, chargeDays } from '../chargeDays'
import { type ExpenseCategory, type ExpenseFields, expenseMarketplaceLabel } from '../expense'
import type { ExpenseBody } from '../financeContract'

export type Shops = readonly { id: number; name: string }[]
export type ExpenseForm = Record<Exclude<keyof ExpenseFields, 'recurring'>, string> & { recurring: boolean }

/**
 * The amount gets a decimal comma, so 99.5 becomes "99,5". A missing amount stays empty, while 0
 * is kept as "0".
 */
export const formOf = (expense: Partial<ExpenseFields> = {}): ExpenseForm => ({
  category: expense.category ?? 'rent',
  amount: String(expense.amount ?? '').replace('.', ','),
  date: expense.date ?? kyivToday(),
  comment: expense.comment ?? '',
  recurring: expense.recurring ?? false,
  end_date: expense.end_date ?? '',
  shop_id: String(expense.shop_id ?? ''),
  marketplace: expense.marketplace ?? '',
})

/**
 * The empty shop is tested before Number, which would turn it into 0 instead of null. The end date
 * goes only with a monthly expense, even if the form still holds one.
 */
export const bodyOf = (form: ExpenseForm): ExpenseBody => ({
  ...form,
  amount: parseAmount(form.amount),
  end_date: (form.recurring && form.end_date) || null,
  shop_id: form.shop_id ? Number(form.shop_id) : null,
  marketplace: form.marketplace || null,
})

/**
 * A monthly expense has one sum and one first day: another one, or the switch turned off, also changes what the months
 * that are over have cost. An end date is the way to leave them alone.
 */
export function changesPast(stored: ExpenseFields, form: ExpenseForm, today: string): boolean {
  // The end date is included: an expense that ends today is still running, one that ended
  // yesterday isn't.
  const isRunning = stored.recurring && (stored.end_date ?? today) >= today
  const { amount, ...typed } = bodyOf(form)
  // Ends on the last day of the previous month: for 2026-03-10 that is 2026-02-28. The early start
  // costs nothing, because chargeDays begins at the expense's own month.
  const past = { from: '0000-01-01', to: shiftDay(`${today.slice(0, 7)}-01`, -1) }
  const spent = (expense: Charged, sum: number) => chargeDays(expense, past, today).length * sum
  // The typed side takes the stored end date, so adding or moving an end never counts as a change.
  // Only totals are compared: moving the day from the 5th to the 10th still gives two charges for
  // January and February, hence no warning.
  return (
    isRunning &&
    amount !== null &&
    spent(stored, stored.amount) !== spent({ ...typed, end_date: stored.end_date }, amount)
  )
}

export const shopName = (shops: Shops, id: number) => shops.find((shop) => shop.id === id)?.name ?? 'ФОП'
export const marketplaceName = (code: string) => expenseMarketplaceLabel(code) ?? code

/** How a field's value reads in the form, where it isn't the text that was typed. */
export function valueText(
  field: keyof ExpenseForm,
  value: string,
  cats: readonly ExpenseCategory[],
  shops: Shops,
): string | undefined {
  if (field === 'category') return cats.find(({ key }) => key === value)?.label
  if (field === 'shop_id') return value ? shopName(shops, Number(value)) : 'Усі ФОПи'
  if (field === 'marketplace') return value ? marketplaceName(value) : 'усі майданчики'
  // An empty end date gives undefined rather than being handed to isoToDmy.
  return value && (field === 'date' || field === 'end_date') ? isoToDmy(value) : undefined
}

type CommentHint = readonly [label: string, placeholder: string]
const OTHER_HINT: CommentHint = ['На що (необовʼязково)', 'Напр.: ремонт принтера']
const EXPENSE_COMMENT_HINTS: Record<string, CommentHint> = {
  rent: ['Що орендуєте (необовʼязково)', 'Напр.: склад на Троєщині'],
  salary: ['Кому (необовʼязково)', 'Напр.: Оксана — пакування'],
  ads: ['Де реклама (необовʼязково)', 'Напр.: Prom ProSale, Facebook'],
  services: ['Який сервіс (необовʼязково)', 'Напр.: Kordyx, Checkbox'],
  shipping: ['На що (необовʼязково)', 'Напр.: коробки, скотч'],
  taxes: ['Який податок (необовʼязково)', 'Напр.: єдиний податок, ЄСВ'],
}
/**
 * Categories without a hint of their own, such as "other" or one that only the account has, get
 * the general one.
 */
export const commentHint = (category: string): CommentHint => EXPENSE_COMMENT_HINTS[category] ?? OTHER_HINT
