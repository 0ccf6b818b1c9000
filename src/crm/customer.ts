import { normKey } from '@/core/format'
import { CHANNELS } from '@/core/vocab/channels'
import { orderStatusLabel } from '@/core/vocab/orderStatuses'

export const BLACK_LIST = 'Чорний'
export const CUSTOMER_TAGS = [
  { key: 'VIP', label: 'VIP', color: 'rgb(168,85,247)' },
  { key: 'Постійний', label: 'Постійний', color: 'rgb(34,154,77)' },
  { key: 'Проблемний', label: 'Проблемний', color: 'rgb(245,158,11)' },
  { key: BLACK_LIST, label: 'Чорний список', color: 'rgb(239,68,68)' },
]
export const CUSTOMER_TAG_BY_KEY = new Map(CUSTOMER_TAGS.map((tag) => [tag.key, tag]))
export const CUSTOMER_TAG_KEYS = new Set(CUSTOMER_TAG_BY_KEY.keys())
export const LONGEST_CUSTOMER_TAG = 32
export const LONGEST_CUSTOMER_NOTES = 20_000

/** A preset is meant by its label as well: on a phone the black list is typed. */
export function tagMeant(typed: string): string {
  const isNamed = (name: string) => normKey(name) === normKey(typed)
  return CUSTOMER_TAGS.find(({ key, label }) => isNamed(key) || isNamed(label))?.key ?? typed.trim()
}

type Tags = readonly string[] | null | undefined
const listed = (tags: Tags): readonly string[] => (Array.isArray(tags) ? tags : [])
export const presetTagsOf = (tags: Tags) => listed(tags).flatMap((tag) => CUSTOMER_TAG_BY_KEY.get(tag) ?? [])
export const ownTagsOf = (tags: Tags) => listed(tags).filter((tag) => !CUSTOMER_TAG_KEYS.has(tag))

export const LIFECYCLE_KEYS = ['new', 'active', 'sleeping', 'lost'] as const
export type Lifecycle = (typeof LIFECYCLE_KEYS)[number]

export const CUSTOMER_LIFECYCLE: Record<Lifecycle, { label: string; plural: string; color: string }> = {
  new: { label: 'Новий', plural: 'Нові', color: 'rgb(99,102,241)' },
  active: { label: 'Активний', plural: 'Активні', color: 'var(--positive)' },
  sleeping: { label: 'Сплячий', plural: 'Сплячі', color: 'var(--warning)' },
  lost: { label: 'Втрачений', plural: 'Втрачені', color: 'var(--negative)' },
}
export const lifecycleEntry = (key: unknown) => CUSTOMER_LIFECYCLE[LIFECYCLE_KEYS.find((one) => one === key) ?? 'lost']

export const CUSTOMER_SORTS = ['name', 'total_orders', 'total_spent_uah', 'last_order_at'] as const

/** A buyer in the list. Sums are missing for a member who may not see what buyers spend. */
export interface CustomerRecord {
  id: number
  name: string
  phone: string
  phone_normalized: string
  email?: string
  lifecycle?: Lifecycle
  tags: string[]
  marketplace_sources: string[]
  total_orders: number
  total_spent_uah?: number
  last_order_at: string | null
  /** What mailings have told them today, whoever sent them. The hosted server doesn't say. */
  texted_today?: string[]
}

export interface CustomerOrderSummary {
  /** The order's number at its channel. */
  id: string | number
  marketplace: string
  date_created: string
  preview_images: string[]
  items_count: number
  first_item_name?: string
  status?: string | number
  status_label_uk?: string | null
  delivery_option_name?: string
  price: number
}

export interface DeliveryPreference {
  provider: string
  city: string
  warehouse: string
  provider_count: number
  total_orders: number
}

export interface MonthActivity {
  /** "YYYY-MM" */
  month: string
  orders: number
  spent?: number
}

export interface CustomerDetail extends CustomerRecord {
  avg_order_value?: number
  first_order_at: string | null
  notes: string
  delivery_preference?: DeliveryPreference
  activity_by_month: MonthActivity[]
  orders: CustomerOrderSummary[]
}

export interface CustomerList {
  items: CustomerRecord[]
  total: number
}

export interface CustomerStatsSummary {
  total_customers: number
  repeat_customers: number
  total_orders: number
  repeat_pct: number
  avg_ltv?: number
  total_spent_uah?: number
  lifecycle_counts: Partial<Record<Lifecycle, number>>
  preset_tag_counts: Record<string, number>
}

/** What has become of the order: without it, one that was cancelled looks like a sale. */
export const statusOf = (order: CustomerOrderSummary) =>
  order.status || order.status_label_uk ? orderStatusLabel(order).label : ''

/** Where the seller's cabinet shows the order; only Prom and Rozetka have such a page. */
export function cabinetOrderAddress({ id, marketplace }: Pick<CustomerOrderSummary, 'id' | 'marketplace'>) {
  const number = encodeURIComponent(id)
  if (marketplace === 'prom') return `${CHANNELS.prom.cabinet}/cabinet/orders/${number}`
  return marketplace === 'rozetka' ? `${CHANNELS.rozetka.cabinet}/main/orders/all/${number}/` : null
}
