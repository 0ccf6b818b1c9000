import { matcher, typedNumber } from '@/core/search'
import { channelLabel, channelOf } from '@/core/vocab/channels'
import {
  CUSTOMER_LIFECYCLE,
  CUSTOMER_SORTS,
  CUSTOMER_TAGS,
  type CustomerList,
  type CustomerRecord,
  type CustomerStatsSummary,
  LIFECYCLE_KEYS,
} from '@/crm/customer'
import { file } from '../core/answers'
import { csv } from '../core/csv'
import { kyivDay, shownDay } from '../core/days'
import { field, type Input } from '../core/fields'
import { rounded } from '../core/money'
import { route } from '../core/route'
import { forgetLeft } from './buyerNames'
import {
  askedBuyer,
  type Buyer,
  customerDetail,
  customerRecord,
  maySeeSpend,
  seenBuyers,
  textedToday,
  type Viewer,
} from './customerViews'
import { timelinePage } from './timeline'

/** The buyer's card also opens from an order and from a call. */
const CARD_RIGHTS = ['customers', 'orders', 'calls'] as const

const FILTERS = {
  q: field.cut(200),
  repeat_only: field.flag().default(false),
  marketplace: field.text(40).optional(),
  lifecycle: field.oneOf(LIFECYCLE_KEYS).optional(),
  preset_tag: field.text(100).optional(),
}

/**
 * A phone however it is typed; else every word, in any order. Who orders by this phone may have another name by now, or
 * be somebody else of the family.
 */
function searchFor(typed: string): (buyer: Buyer) => boolean {
  const digits = typedNumber(typed)
  if (digits) return ({ customer }) => customer.phone.replace(/\D/g, '').includes(digits)
  const fits = matcher(typed)
  return ({ customer: { first_name, last_name, email, phone }, orders }) =>
    fits(
      first_name,
      last_name,
      email,
      phone,
      ...orders.flatMap((order) => [order.client_first_name, order.client_last_name]),
    )
}

const isRepeat = (buyer: CustomerRecord) => buyer.total_orders > 1

function allCustomers(viewer: Viewer, isFound: (buyer: Buyer) => boolean = () => true): CustomerRecord[] {
  const showsSpend = maySeeSpend(viewer)
  return seenBuyers(viewer)
    .filter(isFound)
    .map((buyer) => customerRecord(buyer, viewer.now, showsSpend))
}

function filteredCustomers(viewer: Viewer, filters: Input<typeof FILTERS>): CustomerRecord[] {
  const { q, repeat_only, marketplace, lifecycle, preset_tag } = filters
  return allCustomers(viewer, q ? searchFor(q) : undefined).filter(
    (buyer) =>
      (!repeat_only || isRepeat(buyer)) &&
      (!marketplace || buyer.marketplace_sources.some((source) => channelOf(source) === marketplace)) &&
      (!lifecycle || buyer.lifecycle === lifecycle) &&
      (!preset_tag || buyer.tags.includes(preset_tag)),
  )
}

const alphabet = new Intl.Collator('uk')
type Compare = (one: CustomerRecord, other: CustomerRecord) => number
const timeOf = ({ last_order_at }: CustomerRecord) => (last_order_at ? Date.parse(last_order_at) : 0)

/** Records without their sums are all equal in them, so the order gives nothing away. */
const ASCENDING: Record<(typeof CUSTOMER_SORTS)[number], Compare> = {
  name: (one, other) => alphabet.compare(one.name, other.name),
  total_orders: (one, other) => one.total_orders - other.total_orders,
  total_spent_uah: (one, other) => (one.total_spent_uah ?? 0) - (other.total_spent_uah ?? 0),
  last_order_at: (one, other) => timeOf(one) - timeOf(other),
}

const sorted = (buyers: CustomerRecord[], by: Compare, order: 'asc' | 'desc') =>
  buyers.sort((one, other) => (order === 'asc' ? 1 : -1) * (by(one, other) || one.id - other.id))

function csvRow(buyer: CustomerRecord) {
  return {
    Імʼя: buyer.name,
    Телефон: buyer.phone,
    'E-mail': buyer.email,
    Статус: buyer.lifecycle && CUSTOMER_LIFECYCLE[buyer.lifecycle].label,
    Теги: buyer.tags.join(', '),
    Маркети: buyer.marketplace_sources.map(channelLabel).join(', '),
    Замовлень: buyer.total_orders,
    'Останнє замовлення': buyer.last_order_at && shownDay(buyer.last_order_at),
    [CSV_SPEND]: buyer.total_spent_uah,
  }
}
const CSV_TITLES = ['Імʼя', 'Телефон', 'E-mail', 'Статус', 'Теги', 'Маркети', 'Замовлень', 'Останнє замовлення']
const CSV_SPEND = 'Витрачено, грн'

export default [
  route(
    'GET /api/customers',
    {
      right: CARD_RIGHTS,
      query: {
        ...FILTERS,
        sort: field.oneOf(CUSTOMER_SORTS).default('last_order_at'),
        order: field.oneOf(['asc', 'desc']).default('desc'),
        limit: field.whole(1, 200).default(50),
        offset: field.whole(0, 10_000_000).default(0),
      },
    },
    (call): CustomerList => {
      const { q, sort, order, limit, offset } = call.query
      // Looking one buyer up is open to whoever may see the card; leafing through the base is not.
      if (!q || limit > 1 || offset > 0) call.need('customers')
      forgetLeft(call.store, call.now)
      const found = sorted(filteredCustomers(call, call.query), ASCENDING[sort], order)
      const items = found.slice(offset, offset + limit)
      return {
        items: items.map((buyer) => ({ ...buyer, texted_today: textedToday(call, buyer.phone) })),
        total: found.length,
      }
    },
  ),

  route('GET /api/customers/stats/summary', { right: 'customers' }, (call): CustomerStatsSummary => {
    const all = allCustomers(call)
    const count = (fits: (buyer: CustomerRecord) => boolean) => all.filter(fits).length
    const spent = all.reduce((sum, buyer) => sum + (buyer.total_spent_uah ?? 0), 0)
    const repeat_customers = count(isRepeat)
    return {
      total_customers: all.length,
      repeat_customers,
      repeat_pct: Math.round((1000 * repeat_customers) / (all.length || 1)) / 10,
      // All of them, as there are buyers whose only order was cancelled.
      total_orders: seenBuyers(call).reduce((sum, { orders }) => sum + orders.length, 0),
      ...(maySeeSpend(call) && { total_spent_uah: rounded(spent), avg_ltv: rounded(spent / (all.length || 1)) }),
      lifecycle_counts: Object.fromEntries(LIFECYCLE_KEYS.map((key) => [key, count((one) => one.lifecycle === key)])),
      preset_tag_counts: Object.fromEntries(
        CUSTOMER_TAGS.map(({ key }) => [key, count((one) => one.tags.includes(key))]),
      ),
    }
  }),

  route('GET /api/customers/:id', { right: CARD_RIGHTS }, (call) => customerDetail(call, askedBuyer(call))),

  route(
    'PATCH /api/customers/:id',
    {
      right: CARD_RIGHTS,
      body: { notes: field.exact(20_000).optional(), tags: field.list(field.filled(100), 100).optional() },
    },
    (call) => {
      const { customer, orders } = askedBuyer(call)
      const { notes = customer.notes, tags = customer.tags } = call.body
      const changed = call.store.customer.put({ ...customer, notes, tags: [...new Set(tags)] })
      return customerDetail(call, { customer: changed, orders })
    },
  ),

  route(
    'GET /api/customers/:id/timeline',
    { right: CARD_RIGHTS, query: { limit: field.whole(1, 200).default(50), before: field.text(200).optional() } },
    (call) => timelinePage(call, askedBuyer(call), call.query),
  ),

  route('GET /api/export/customers', { right: 'customers', query: FILTERS }, (call) => {
    call.need('bulk_export')
    const rows = sorted(filteredCustomers(call, call.query), ASCENDING.last_order_at, 'desc').map(csvRow)
    return file({
      name: `customers_${kyivDay(call.now)}.csv`,
      type: 'text/csv; charset=utf-8',
      bytes: csv(rows, maySeeSpend(call) ? [...CSV_TITLES, CSV_SPEND] : CSV_TITLES),
    })
  }),
]
