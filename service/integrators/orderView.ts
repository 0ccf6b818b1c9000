import { fullName } from '@/core/format'
import { carrierOf } from '@/core/vocab/carriers'
import { channelOf } from '@/core/vocab/channels'
import { ORDER_STATUS_LABELS, orderStatusLabel } from '@/core/vocab/orderStatuses'
import { isCashOnDelivery, paymentLabel } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import type { AccountFacts } from '../core/accounts'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import type { OrderFacts } from '../orders/orderFacts'
import { orderDetail } from '../orders/orderViews'
import { shownTime } from './pages'
import type { IntegratorOrder } from './records'
import { rawStatus, sharedStatus } from './statuses'

/** When an integrator could first see the order as it is: what a first load brings was changed long before. */
export const changeTime = ({ date_modified, loaded_at = '' }: OrderFacts): string =>
  date_modified > loaded_at ? date_modified : loaded_at

function deliveryOf(shown: OrderDetail): IntegratorOrder['delivery'] {
  const method = shown.delivery_service_name || shown.delivery_option_name
  // Some channels name the carrier only there.
  const carrier = carrierOf({ ...shown, delivery_service_name: method })
  const { category, label } = shown.delivery_status ?? {}
  const known = (['created', 'in_transit', 'arrived', 'delivered', 'refused', 'returned'] as const).find(
    (one) => one === category,
  )
  return {
    method: method || null,
    carrier: carrier === 'other' || carrier === 'meest' ? null : carrier,
    address: shown.delivery_address || null,
    ttn: shown.ttn || null,
    status: known ?? (shown.ttn ? 'unknown' : null),
    status_text: label || null,
    cost: shown.delivery_cost,
  }
}

function paymentOf({ payment_option_name, payment_status }: OrderDetail): IntegratorOrder['payment'] {
  const method = paymentLabel(payment_option_name) || null
  const isOpen = payment_status === 'unpaid' && !isCashOnDelivery(payment_option_name)
  const status = payment_status === 'paid' ? 'paid' : isOpen ? 'unpaid' : null
  return { method, status, paid: status && status === 'paid' }
}

/** The figures of the order card's finance block. What it strikes out, since nothing was sold, is 0 here. */
function economicsOf({
  economics: shown,
  amount_total,
  commission_total = null,
}: OrderDetail): IntegratorOrder['economics'] {
  const { revenue = amount_total, deductions = [], cogs = null, profit = null, margin_pct = null } = shown ?? {}
  // Left out by sellers who want no commission in their profit; null where the marketplace tells none.
  const commission = shown?.commission === undefined ? 0 : commission_total
  const isEstimated = shown?.commission_source === 'estimate' && Boolean(commission)
  return {
    revenue: shown?.outcome ? 0 : revenue,
    commission,
    fees: sumOf(deductions, ({ amount }) => amount),
    cogs,
    profit,
    margin_pct,
    estimated: isEstimated || deductions.some(({ is_estimate }) => is_estimate),
  }
}

/** An order as integrators get it, from what its card shows to the owner. */
export function orderView(store: Store, order: OrderFacts, owner: Readonly<AccountFacts>): IntegratorOrder {
  const shown = orderDetail(store, order, owner)
  const { client_first_name: first_name, client_last_name: last_name, status_label_uk } = shown
  const status = sharedStatus(order)
  const isNamed = status_label_uk || Object.hasOwn(ORDER_STATUS_LABELS, String(order.status))
  return {
    id: order.order_id,
    marketplace: channelOf(order.marketplace),
    shop_id: order.shop_id,
    shop_name: shown.shop_name,
    created_at: shownTime(order.date_created),
    updated_at: shownTime(changeTime(order)),
    status,
    status_raw: rawStatus(order),
    status_label: isNamed ? orderStatusLabel(shown).label : null,
    customer: {
      name: fullName(last_name, first_name),
      first_name,
      last_name,
      phone: shown.phone || null,
      email: shown.email || null,
    },
    delivery: deliveryOf(shown),
    payment: paymentOf(shown),
    items: shown.items.map(({ id, sku, name, quantity, price, total, product_id }) => ({
      id,
      sku: sku.startsWith('#') ? null : sku || null,
      name,
      quantity,
      price,
      total,
      product_id: product_id ? String(product_id) : null,
      external_id: null,
    })),
    totals: {
      items_total: sumOf(shown.items, ({ total }) => total),
      price: order.amount_total,
      full_price: order.amount_total,
      currency: 'UAH',
    },
    economics: economicsOf(shown),
    comment: order.seller_comment || null,
    cancellation_reason:
      status === 'canceled'
        ? order.cancellation_reason || (order.marketplace === 'rozetka' ? orderStatusLabel(shown).label : null)
        : null,
    tags: shown.tags,
  }
}
