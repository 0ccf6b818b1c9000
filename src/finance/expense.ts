import { optionsOf } from '@/core/collections'
import type { SourceKey } from '@/core/vocab/channels'

export interface ExpenseCategory {
  key: string
  label: string
}

/** What is sent of an expense. */
export interface ExpenseFields {
  category: string
  /** Of a monthly expense: for one month. */
  amount: number
  /** A monthly expense is charged on this day of every month. */
  date: string
  comment: string
  recurring: boolean
  end_date: string | null
  /** Null: shared between all ФОПи by their turnover. */
  shop_id: number | null
  marketplace: string | null
}

export interface ExpenseRecord extends ExpenseFields {
  id: number
  category_label: string
  /** How often it is charged in the period that was asked for, and what that comes to. */
  period_times: number
  period_total: number
}

export interface ExpenseList {
  items: ExpenseRecord[]
  total: number
  categories?: readonly ExpenseCategory[]
}

export const EXPENSE_CATEGORIES: readonly ExpenseCategory[] = [
  { key: 'rent', label: 'Оренда' },
  { key: 'salary', label: 'Зарплата' },
  { key: 'ads', label: 'Реклама' },
  { key: 'services', label: 'Підписки й сервіси' },
  { key: 'shipping', label: 'Доставка й пакування' },
  { key: 'taxes', label: 'Податки' },
  { key: 'other', label: 'Інше' },
]
/** The account's own name for it, else ours. */
export const categoryLabel = (key: string, ofAccount: readonly ExpenseCategory[] = []): string =>
  [...ofAccount, ...EXPENSE_CATEGORIES].find((one) => one.key === key)?.label || key

export const MOST_COMMENT_LENGTH = 280

/** The marketplaces that an expense can belong to; the empty value stands for all. */
export const FINANCE_MARKETPLACE_FILTER = optionsOf({
  '': 'Усі майданчики',
  prom: 'Prom',
  rozetka: 'Розетка',
  epicentr: 'Епіцентр',
  kasta: 'Kasta',
  manual: 'Свої продажі',
  woocommerce: 'Сайт (WooCommerce)',
  magento: 'Сайт (Magento)',
  opencart: 'Сайт (OpenCart)',
} satisfies Record<'' | Exclude<SourceKey, 'horoshop' | 'pos'>, string>)
export const expenseMarketplaceLabel = (code: string): string | undefined =>
  FINANCE_MARKETPLACE_FILTER.find(([value]) => value === code)?.[1]
