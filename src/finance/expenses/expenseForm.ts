import { parseAmount } from '@/core/format'
import { isoToDmy, localToday } from '@/core/time'
import { type ExpenseCategory, type ExpenseFields, expenseMarketplaceLabel } from '../expense'
import type { ExpenseBody } from '../financeContract'

export type Shops = readonly { id: number; name: string }[]
export type ExpenseForm = Record<Exclude<keyof ExpenseFields, 'recurring'>, string> & { recurring: boolean }

export const formOf = (expense: Partial<ExpenseFields> = {}): ExpenseForm => ({
  category: expense.category ?? 'rent',
  amount: String(expense.amount ?? '').replace('.', ','),
  date: expense.date ?? localToday(),
  comment: expense.comment ?? '',
  recurring: expense.recurring ?? false,
  end_date: expense.end_date ?? '',
  shop_id: String(expense.shop_id ?? ''),
  marketplace: expense.marketplace ?? '',
})

export const bodyOf = (form: ExpenseForm): ExpenseBody => ({
  ...form,
  amount: parseAmount(form.amount),
  end_date: (form.recurring && form.end_date) || null,
  shop_id: form.shop_id ? Number(form.shop_id) : null,
  marketplace: form.marketplace || null,
})

/** A monthly expense has one sum: a new one also counts for the months that are over. */
export function changesPast(stored: ExpenseFields, { amount }: Pick<ExpenseForm, 'amount'>, today: string): boolean {
  const sum = parseAmount(amount)
  const isRunning = stored.recurring && (stored.end_date ?? today) >= today
  return isRunning && sum !== null && sum !== stored.amount && stored.date.slice(0, 7) < today.slice(0, 7)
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
export const commentHint = (category: string): CommentHint => EXPENSE_COMMENT_HINTS[category] ?? OTHER_HINT
