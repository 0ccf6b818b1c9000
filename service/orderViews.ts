import { orderPhase } from '@/core/orderPhases'
import { isCanceledStatus } from '@/core/orderStatuses'
import type { ShopRecord } from '@/core/shop'
import {
  type DeliveryStatusRecord,
  type OrderDeduction,
  type OrderDetail,
  type OrderEconomicsRecord,
  type OrderLineRecord,
  type OrderRecord,
  paymentKind,
} from '@/orders/order'
import type { AccountFacts } from './accounts'
import { shownDay } from './days'
import type { Store } from './facts'
import type { OrderFacts } from './orderFacts'
import { type RouteCall, refuse } from './route'
import { shopOf } from './shops'

/** What is counted over all orders. It is made anew only after an order has changed. */
interface OrderIndex {
  newestFirst: readonly OrderFacts[]
  byCustomer: ReadonlyMap<number, BuyerFigures>
  byNumber: ReadonlyMap<string, OrderFacts>
}
export interface BuyerFigures {
  /** Parcels that were collected, and those that came back. */
  taken: number
  refused: number
  /** Orders without the cancelled ones, and their sum. */
  orders: number
  spent: number
}
const indexes = new WeakMap<readonly OrderFacts[], OrderIndex>()

export function orderIndex(store: Store): OrderIndex {
  const all = store.order.all()
  const known = indexes.get(all)
  if (known) return known
  const newestFirst = [...all].sort((a, b) =>
    a.date_created === b.date_created ? b.id - a.id : a.date_created < b.date_created ? 1 : -1,
  )
  const byCustomer = new Map<number, BuyerFigures>()
  const byNumber = new Map<string, OrderFacts>()
  for (const order of newestFirst) {
    if (!byNumber.has(order.order_id)) byNumber.set(order.order_id, order)
    if (!order.customer_id) continue
    const buyer = byCustomer.get(order.customer_id) ?? { taken: 0, refused: 0, orders: 0, spent: 0 }
    const category = order.parcel?.category
    if (category === 'delivered') buyer.taken++
    if (category === 'refused' || category === 'returned') buyer.refused++
    if (!isCanceledStatus(order.status)) {
      buyer.orders++
      buyer.spent += order.amount_total
    }
    byCustomer.set(order.customer_id, buyer)
  }
  const index = { newestFirst, byCustomer, byNumber }
  indexes.set(all, index)
  return index
}

/** By the server's key, else by the number at the channel: chats and bank incomings know only that one. */
export const findOrder = (store: Store, key: string): OrderFacts | undefined =>
  store.order.get(Number(key)) ?? orderIndex(store).byNumber.get(key)

/** The order that an address names, for this person. What belongs to a shop closed to them does not exist for them. */
export function askedOrder(call: Pick<RouteCall<unknown>, 'store' | 'params' | 'user'>, key = call.params.id ?? '') {
  const order = findOrder(call.store, key)
  return order && mayUseShop(call.user, order.shop_id) ? order : refuse(404, 'Замовлення не знайдено')
}
export function mayUseShop({ is_sub, permissions }: Pick<AccountFacts, 'is_sub' | 'permissions'>, shop: number) {
  const allowed = (is_sub && permissions?.shops) || []
  return allowed.length === 0 || allowed.includes(shop)
}

// Money ------------------------------------------------------------------------------------------------------------------

const cents = (sum: number) => Math.round(sum * 100) / 100
type FeeSettings = Pick<ShopRecord, 'cod_novapay_tariff' | 'cod_novapay_bank' | 'prom_payout'>

/** What else is kept back from a sale, by the tariffs that the seller chose for the ФОП. */
function deductionsOf(order: OrderFacts, shop: FeeSettings | undefined): OrderDeduction[] {
  const share = (label: string, percent: number, note: string): OrderDeduction => ({
    label,
    amount: cents((order.amount_total * percent) / 100),
    source: 'tariff',
    is_estimate: true,
    note,
  })
  const kind = paymentKind(order.payment_option_name)
  if (kind === 'cod' && order.marketplace !== 'rozetka') {
    const isOwnBank = shop?.cod_novapay_bank === 'novapay'
    const percent = (shop?.cod_novapay_tariff === 'standard' ? 1.5 : 1) + (isOwnBank ? 0 : 0.3)
    return [share('Накладений платіж', percent, `NovaPay, ${percent.toLocaleString('uk-UA')}% від суми`)]
  }
  if (kind !== 'online') return []
  const isAccount = shop?.prom_payout === 'account'
  if (order.marketplace === 'prom')
    return [share('Прийом Пром-оплати', isAccount ? 2.5 : 3.5, 'За тарифом Пром-оплати для виплат, що обрані у ФОПі')]
  if (order.marketplace === 'rozetka')
    return [share('Прийом RozetkaPay', isAccount ? 1 : 1.5, 'За тарифом RozetkaPay для виплат, що обрані у ФОПі')]
  return [{ label: 'Прийом оплати', amount: 0, source: 'unknown', is_estimate: false, note: '' }]
}

export function economicsOf(store: Store, order: OrderFacts): OrderEconomicsRecord {
  const revenue = order.amount_total
  const category = order.parcel?.category
  const isRefused = category === 'refused' || category === 'returned'
  if (isRefused || isCanceledStatus(order.status)) {
    const deductions: OrderDeduction[] = isRefused
      ? [{ label: 'Зворотна доставка', amount: 80, source: 'tariff', is_estimate: true, note: 'Тариф перевізника' }]
      : []
    return {
      revenue,
      commission: 0,
      commission_source: order.commission_source,
      deductions,
      cogs: 0,
      profit: isRefused ? -80 : 0,
      margin_pct: null,
      outcome: isRefused ? 'refused' : 'canceled',
    }
  }
  const deductions = deductionsOf(order, shopOf(store, order.fulfill_shop_id ?? order.shop_id))
  const costs = order.lines.map((line) => {
    const cost = line.unit_cost ?? store.stock.get(line.sku)?.cost_price ?? null
    return cost === null ? null : cost * line.quantity
  })
  const cogs = costs.some((cost) => cost === null) ? null : cents(costs.reduce<number>((sum, c) => sum + (c ?? 0), 0))
  const kept = deductions.reduce((sum, { amount }) => sum + amount, order.commission ?? 0)
  const profit = cogs === null ? null : cents(revenue - kept - cogs)
  return {
    revenue,
    commission: order.commission,
    commission_source: order.commission_source,
    deductions,
    cogs,
    profit,
    margin_pct: profit === null || revenue <= 0 ? null : Math.round((profit / revenue) * 1000) / 10,
    outcome: null,
  }
}

/** Leaves out what this person may not see; what would give it away goes too. */
function shownEconomics(full: OrderEconomicsRecord, hidden: ReadonlySet<string>): OrderEconomicsRecord | null {
  const isProfitHidden = hidden.has('profit')
  const isCommissionHidden = hidden.has('commission')
  if (isProfitHidden && isCommissionHidden) return null
  const { commission, cogs, profit, margin_pct, ...open } = full
  return {
    ...open,
    deductions: isProfitHidden || isCommissionHidden ? [] : open.deductions,
    ...(isCommissionHidden ? {} : { commission }),
    ...(isProfitHidden || hidden.has('cogs') ? {} : { cogs }),
    ...(isProfitHidden ? {} : { profit, margin_pct }),
  }
}

// The two forms ------------------------------------------------------------------------------------------------------------

function deliveryStatus({ parcel }: OrderFacts): DeliveryStatusRecord | null {
  if (!parcel) return null
  const { category, label, actual_at, scheduled_at, paid_from, storage_price = 0 } = parcel
  return {
    category,
    label,
    ...(actual_at ? { actual: shownDay(actual_at) } : {}),
    ...(scheduled_at ? { scheduled: shownDay(scheduled_at) } : {}),
    storage: paid_from && category === 'arrived' ? { paid_from, price: storage_price } : null,
  }
}

const customStatusName = (store: Store, status: string | number) => store.customStatus.get(String(status))?.name ?? null

/** An order as a row of the list. `hidden`: the finance figures that this person may not see. */
export function orderRow(store: Store, order: OrderFacts, hidden: ReadonlySet<string>): OrderRecord {
  const buyer = order.customer_id ? orderIndex(store).byCustomer.get(order.customer_id) : undefined
  const { commission, profit } = economicsOf(store, order)
  const qty = order.lines.reduce((sum, line) => sum + line.quantity, 0)
  return {
    id: order.id,
    order_id: order.order_id,
    local_no: order.local_no,
    marketplace: order.marketplace,
    shop_id: order.shop_id,
    shop_name: store.shop.get(order.shop_id)?.name ?? '',
    status: order.status,
    status_label_uk: customStatusName(store, order.status),
    crm_status_id: order.crm_status_id,
    is_canceled: isCanceledStatus(order.status),
    stock_deducted: order.stock_deducted,
    return_state: order.return_state,
    customer_return_state: order.customer_return?.state ?? null,

    client_first_name: order.client_first_name,
    client_last_name: order.client_last_name,
    phone: order.phone,
    buyer_rating: order.buyer_rating,
    buyer_history: buyer && buyer.taken + buyer.refused > 0 ? { taken: buyer.taken, refused: buyer.refused } : null,
    blackbox: (order.customer_id && store.customer.get(order.customer_id)?.blackbox) || null,

    delivery_provider: order.delivery_provider,
    delivery_service_name: order.delivery_service_name,
    delivery_service_id: order.delivery_service_id,
    ttn: order.ttn,
    ttn_delivery_type: order.ttn_delivery_type,
    ttn_printed: order.ttn_printed,
    waybill_printed_at: order.waybill_printed_at,
    delivery_status: deliveryStatus(order),
    packed: order.packed_at !== null,
    packed_at: order.packed_at,

    amount_total: order.amount_total,
    ...(hidden.has('commission') ? {} : { commission_total: commission }),
    ...(hidden.has('profit') ? {} : { net_profit: profit }),
    payment_option_name: order.payment_option_name,
    payment_status: order.payment_status,
    fiscal: order.fiscal,
    has_fiscal_external: order.has_fiscal_external,

    items_brief: order.lines.map(({ name, quantity }) => ({ name, qty: quantity })),
    items_count: order.lines.length,
    items_qty: qty,
    first_item_name: order.lines[0]?.name ?? '',
    preview_images: order.lines.map((line) => line.image_url).filter(Boolean),
    date_created: order.date_created,
  }
}

function orderLine(store: Store, order: OrderFacts, line: OrderFacts['lines'][number]): OrderLineRecord {
  const row = store.stock.get(line.sku)
  return {
    id: line.id,
    name: line.name,
    sku: row ? line.sku : line.channel_sku,
    product_id: line.product_id,
    price: line.price,
    quantity: line.quantity,
    total: cents(line.price * line.quantity),
    image_url: line.image_url,
    stock_qty: row?.qty ?? null,
    unlinked: !row,
    linkable: Boolean(row) && line.is_card_match,
    ...(order.marketplace === 'rozetka' ? { purchase_id: line.purchase_id } : {}),
  }
}

/** An order in full. */
export function orderDetail(store: Store, order: OrderFacts, hidden: ReadonlySet<string>): OrderDetail {
  const buyer = order.customer_id ? orderIndex(store).byCustomer.get(order.customer_id) : undefined
  return {
    ...orderRow(store, order, hidden),
    fulfill_shop_id: order.fulfill_shop_id,
    fulfill_manual: order.fulfill_manual,
    is_returning: order.return_state !== null,
    stock_returned_manually_at: order.stock_returned_manually_at,
    customer_return: order.customer_return,
    email: order.email,
    customer_id: order.customer_id,
    client_notes: order.client_notes,
    buyer_repeat: buyer
      ? {
          repeat: buyer.orders > 1,
          orders: buyer.orders,
          ...(hidden.has('ltv') ? {} : { spent: cents(buyer.spent) }),
          customer_id: order.customer_id,
        }
      : null,
    recipient_first_name: order.recipient_first_name,
    recipient_last_name: order.recipient_last_name,
    recipient_phone: order.recipient_phone,
    delivery_address: order.delivery_address,
    delivery_option_name: order.delivery_option_name,
    delivery_cost: order.delivery_cost,
    np_address: order.np_address,
    prepaid: order.prepaid,
    payment_kind: paymentKind(order.payment_option_name),
    payment_reconciled: order.payment_reconciled,
    economics: shownEconomics(economicsOf(store, order), hidden),
    fiscal_prepay: order.fiscal_prepay,
    items: order.lines.map((line) => orderLine(store, order, line)),
    crm_note: order.crm_note,
    tags: order.tags,
    date_modified: order.date_modified,
    raw: order.raw,
  }
}

/** Counts in revenue and profit: neither cancelled, nor refused, nor sent back by the buyer. */
export const isSale = (order: OrderFacts): boolean =>
  orderPhase(order) !== 'canceled' &&
  order.parcel?.category !== 'refused' &&
  order.parcel?.category !== 'returned' &&
  order.customer_return?.state !== 'received'
