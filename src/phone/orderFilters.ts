import { DELIVERY_CHOICES } from '@/core/vocab/delivery'
import { labelIn, type Options } from './vocab'

export const DEFAULT_ORDER_FILTERS = { status: 'all', delivery: 'all', packed: 'all', payment: 'all' }
export type PhoneOrderFilters = typeof DEFAULT_ORDER_FILTERS

const atWork = (marketplace: string) =>
  marketplace === 'prom' ? (['received', 'Прийняті'] as const) : (['processing', 'В обробці'] as const)

export const orderStatusFilterOptions = (marketplace: string): Options => [
  ['all', 'Усі'],
  ['waiting', 'Нові'],
  atWork(marketplace),
  ['completed', 'Виконані'],
  ['canceled', 'Скасовані'],
]

/** The filters go along to the next marketplace, where the status of orders at work has another name. */
export const filtersAt = (marketplace: string, filters: PhoneOrderFilters): PhoneOrderFilters =>
  ['received', 'processing'].includes(filters.status) ? { ...filters, status: atWork(marketplace)[0] } : filters

export const DELIVERY_FILTER_OPTIONS: Options = [['all', 'Усі'], ...DELIVERY_CHOICES]

export const PACKED_FILTER_OPTIONS: Options = [
  ['all', 'Усі'],
  ['yes', 'Запаковані'],
  ['no', 'Не запаковані'],
]

export const PAYMENT_FILTER_OPTIONS: Options = [
  ['all', 'Усі'],
  ['cod', 'Післяплата'],
  ['online', 'Онлайн'],
  ['invoice', 'На рахунок'],
]

export function activeOrderFilterChips(filters: PhoneOrderFilters, marketplace: string) {
  const tables = [
    ['status', orderStatusFilterOptions(marketplace)],
    ['delivery', DELIVERY_FILTER_OPTIONS],
    ['packed', PACKED_FILTER_OPTIONS],
    ['payment', PAYMENT_FILTER_OPTIONS],
  ] as const
  return tables
    .filter(([key]) => filters[key] !== 'all')
    .map(([key, options]) => ({ key, label: labelIn(options, filters[key]) }))
}
