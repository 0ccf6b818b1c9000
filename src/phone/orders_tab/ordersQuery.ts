import { DEFAULT_ORDER_FILTERS, type PhoneOrderFilters } from '../orderFilters'
import { periodQuery } from '../period'

/** A fixed piece of the query, which the overview sends along; its label stands on a chip. */
export interface OrdersFocus {
  label: string
  q: string
}

/** What "Скинути всі фільтри" takes away. */
export interface Narrowing {
  filters: PhoneOrderFilters
  isAwaitingReceipt: boolean
  isReturning: boolean
  focus: OrdersFocus | null
}
export const NOT_NARROWED: Narrowing = {
  filters: DEFAULT_ORDER_FILTERS,
  isAwaitingReceipt: false,
  isReturning: false,
  focus: null,
}

export interface OrdersAsked extends Narrowing {
  search: string
  period: string
  isOldestFirst: boolean
}

/** What another screen has counted, and asks to be shown. */
export type Wanted = Partial<Narrowing & Pick<OrdersAsked, 'period'>>

export const searchQuery = (search: string) => (search ? `&search=${encodeURIComponent(search)}` : '')

/** A search goes through all times. */
const searchedQuery = ({ search, period }: Pick<OrdersAsked, 'search' | 'period'>) =>
  searchQuery(search) + periodQuery(search ? 'all' : period)

export function ordersQuery(asked: OrdersAsked): string {
  const { status, delivery, packed, payment } = asked.filters
  const filters = Object.entries({ status, delivery_status: delivery, packed, payment })
  return [
    searchedQuery(asked),
    asked.isAwaitingReceipt ? '&awaiting_fiscal=true' : '',
    asked.isReturning ? '&returns=active' : '',
    asked.isOldestFirst ? '&sort=asc' : '',
    ...filters.map(([name, value]) => (value === 'all' ? '' : `&${name}=${value}`)),
    asked.focus?.q ?? '',
  ].join('')
}

export const activeFilterCount = ({ filters, isAwaitingReceipt, isReturning }: Narrowing) =>
  Object.values(filters).filter((value) => value !== 'all').length + Number(isAwaitingReceipt) + Number(isReturning)
