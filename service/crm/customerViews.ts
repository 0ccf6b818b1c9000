import { hiddenFieldsOf, mayUseShop } from '@/core/access'
import { fullName } from '@/core/format'
import type {
  CustomerDetail,
  CustomerOrderSummary,
  CustomerRecord,
  DeliveryPreference,
  Lifecycle,
  MonthActivity,
} from '@/crm/customer'
import { isSentBackByBuyer } from '@/orders/order'
import { DAY, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { type RouteCall, refuse } from '../core/route'
import { isSale } from '../orders/orderEconomics'
import type { OrderFacts } from '../orders/orderFacts'
import { buyerFigures, seenOrdersOf } from '../orders/orderIndex'
import { isLeft } from './buyerNames'
import type { CustomerFacts } from './customerFacts'

export type Viewer = Pick<RouteCall, 'store' | 'user' | 'now'>

/** A buyer with those of their orders that this person may see, the newest first. */
export interface Buyer {
  customer: CustomerFacts
  orders: readonly OrderFacts[]
}

export const maySeeSpend = ({ user }: Pick<Viewer, 'user'>) => !hiddenFieldsOf(user).has('ltv')

/** Who has bought only from shops that are closed to a member does not exist for that member. */
function seenBuyer({ store, user }: Viewer, customer: CustomerFacts): Buyer | undefined {
  const orders = seenOrdersOf(store, user, customer.id)
  const isKeptToShops = user.is_sub && Boolean(user.permissions?.shops?.length)
  return orders.length > 0 || !isKeptToShops ? { customer, orders } : undefined
}

export const seenBuyers = (viewer: Viewer): Buyer[] =>
  viewer.store.customer
    .all()
    .flatMap((customer) => (isLeft(viewer.store, customer) ? [] : (seenBuyer(viewer, customer) ?? [])))

export function askedBuyer(call: Viewer & Pick<RouteCall, 'params'>): Buyer {
  const customer = call.store.customer.get(Number(call.params.id))
  return (customer && seenBuyer(call, customer)) ?? refuse(404, 'Покупця не знайдено')
}

function lifecycleOf(lastOrderAt: string, orders: number, now: Date): Lifecycle {
  const days = (now.getTime() - Date.parse(lastOrderAt)) / DAY
  if (days <= 60) return orders > 1 ? 'active' : 'new'
  return days <= 180 ? 'sleeping' : 'lost'
}

/** The same mailing is left out by whoever sends it next. What is about an order is none. */
export const textedToday = ({ store, user, now }: Viewer, phone: string): string[] =>
  store.sms
    .where('phone', phone)
    .filter((sms) => sms.order === null && kyivDay(sms.sent_at) === kyivDay(now) && mayUseShop(user, sms.shop_id))
    .map(({ text }) => text)

export function customerRecord({ customer, orders }: Buyer, now: Date, showsSpend: boolean): CustomerRecord {
  const figures = buyerFigures(orders)
  const last_order_at = orders[0]?.date_created ?? null
  return {
    id: customer.id,
    name: fullName(customer.first_name, customer.last_name),
    phone: customer.phone,
    phone_normalized: customer.phone.replace(/\D/g, ''),
    email: customer.email,
    ...(last_order_at && { lifecycle: lifecycleOf(last_order_at, figures.orders, now) }),
    tags: customer.tags,
    marketplace_sources: [...new Set(orders.map((order) => order.marketplace))],
    total_orders: figures.orders,
    ...(showsSpend && { total_spent_uah: rounded(figures.spent) }),
    last_order_at,
  }
}

/** The orders that share the most frequent key; of equally many, those with the newest order. */
function largestGroup(orders: readonly OrderFacts[], keyOf: (order: OrderFacts) => string): OrderFacts[] {
  const groups = new Map<string, OrderFacts[]>()
  for (const order of orders) groups.set(keyOf(order), [...(groups.get(keyOf(order)) ?? []), order])
  groups.delete('')
  return [...groups.values()].sort((one, other) => other.length - one.length)[0] ?? []
}

export const carrierOf = (order: OrderFacts) => order.delivery_service_name || order.delivery_option_name

function usualDelivery(orders: readonly OrderFacts[]): DeliveryPreference | undefined {
  const usual = largestGroup(orders, carrierOf)
  if (!usual[0]) return undefined
  // Of all time, it would be the old branch of who has moved.
  const address = largestGroup(usual.slice(0, 3), (order) => order.delivery_address)[0]?.delivery_address ?? ''
  const [city = '', ...branch] = address.replace(/^\d{5}, /, '').split(', ')
  return {
    provider: carrierOf(usual[0]),
    city,
    warehouse: branch.join(', '),
    provider_count: usual.length,
    total_orders: orders.length,
  }
}

function lastTwelveMonths(orders: readonly OrderFacts[], now: Date, showsSpend: boolean): MonthActivity[] {
  const [year = 0, thisMonth = 0] = kyivDay(now).split('-').map(Number)
  const months = orders.map((order) => kyivDay(order.date_created).slice(0, 7))
  return Array.from({ length: 12 }, (_, index) => {
    const month = new Date(Date.UTC(year, thisMonth - 12 + index)).toISOString().slice(0, 7)
    const figures = buyerFigures(orders.filter((_order, position) => months[position] === month))
    return { month, orders: figures.orders, ...(showsSpend && { spent: rounded(figures.spent) }) }
  })
}

const orderSummary = (store: Store, order: OrderFacts): CustomerOrderSummary => ({
  id: order.order_id,
  marketplace: order.marketplace,
  date_created: order.date_created,
  preview_images: order.lines.map((line) => line.image_url).filter(Boolean),
  items_count: order.lines.length,
  first_item_name: order.lines[0]?.name,
  status: order.status,
  // «Де моя посилка?» is answered by the parcel.
  status_label_uk: isSentBackByBuyer(order)
    ? 'Покупець повернув товар'
    : (order.parcel?.label ?? store.customStatus.get(String(order.status))?.name),
  delivery_option_name: order.delivery_option_name,
  price: order.amount_total,
})

export function customerDetail(viewer: Viewer, buyer: Buyer): CustomerDetail {
  const showsSpend = maySeeSpend(viewer)
  const record = customerRecord(buyer, viewer.now, showsSpend)
  const bought = buyer.orders.filter(isSale)
  return {
    ...record,
    ...(showsSpend && { avg_order_value: rounded((record.total_spent_uah ?? 0) / (record.total_orders || 1)) }),
    first_order_at: buyer.orders.at(-1)?.date_created ?? null,
    notes: buyer.customer.notes,
    texted_today: textedToday(viewer, buyer.customer.phone),
    delivery_preference: usualDelivery(bought),
    activity_by_month: lastTwelveMonths(bought, viewer.now, showsSpend),
    orders: buyer.orders.map((order) => orderSummary(viewer.store, order)),
  }
}
