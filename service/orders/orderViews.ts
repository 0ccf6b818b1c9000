import { hasRight, hiddenFieldsOf } from '@/core/access'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import { paymentKind } from '@/core/vocab/payments'
import {
  type DeliveryStatusRecord,
  fulfillingShopId,
  type OrderDetail,
  type OrderLineRecord,
  type OrderRecord,
  parcelRecipient,
} from '@/orders/order'
import { lastDigits, receiversPhones } from '@/orders/parcelDoubts'
import { shownDay } from '../core/days'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import type { RouteCall } from '../core/route'
import { uncreditedFor } from '../shops/bankFacts'
import { isAccountOf } from '../shops/shopFacts'
import { soldCard } from '../stock/cardFacts'
import { setParts } from '../stock/packedGoods'
import { orderHolder } from '../stock/soldCosts'
import { rowNow } from '../stock/stockFacts'
import { isTtnShared } from '../waybills/collectedSum'
import { refusalOfNumber } from '../waybills/npWaybill'
import { isReceiptByProm } from './awaitedReceipts'
import { missingLines, stockFor } from './missingGoods'
import { economicsOf, isSale, shownEconomics } from './orderEconomics'
import { lineTotal, type OrderFacts } from './orderFacts'
import { buyerFigures, seenOrdersOf } from './orderIndex'
import { bankedBefore, overpaidFor } from './orderMoney'
import { shownNumber } from './orderNumbers'
import { collectedFor, sumToCollect, toldSum } from './orderPrice'
import { isCollectedShort, isReceiptedThere, owedFor } from './orderState'

function deliveryStatus({ parcel }: OrderFacts): DeliveryStatusRecord | null {
  if (!parcel) return null
  const { category, label, actual_at, scheduled_at, paid_from, storage_price = 0 } = parcel
  const isOnItsWay = category === 'created' || category === 'in_transit'
  return {
    category,
    label,
    ...(actual_at ? { actual: shownDay(actual_at) } : {}),
    ...(scheduled_at && isOnItsWay ? { scheduled: shownDay(scheduled_at) } : {}),
    storage: paid_from && category === 'arrived' ? { paid_from, price: storage_price } : null,
  }
}

const isOnWayToBuyer = ({ parcel, status }: OrderFacts) =>
  ['created', 'in_transit', 'arrived'].includes(parcel?.category ?? '') && !isCanceledStatus(status)

const mayJoin = (order: OrderFacts) => !order.ttn && sumToCollect(order) > 0 && owedFor(order).sum > 0
/** By the phone: a present goes to somebody else, and takes nothing along that its buyer has ordered for himself. */
const receiverOf = (order: OrderFacts) => receiversPhones(order)[0] ?? lastDigits(parcelRecipient(order).phone)

export const customStatusName = (store: Store, status: string | number) =>
  store.customStatus.get(String(status))?.name ?? null

/** An order as a row of the list, as this person may see it. */
export function orderRow(store: Store, order: OrderFacts, user: RouteCall['user']): OrderRecord {
  const hidden = hiddenFieldsOf(user)
  const buyer = order.customer_id ? buyerFigures(seenOrdersOf(store, user, order.customer_id)) : undefined
  const { commission, profit } = economicsOf(store, order)
  const qty = order.lines.reduce((sum, line) => sum + line.quantity, 0)
  return {
    id: order.id,
    order_id: order.order_id,
    local_no: shownNumber(store, order),
    marketplace: order.marketplace,
    shop_id: order.shop_id,
    shop_name: store.shop.get(order.shop_id)?.name ?? '',
    fulfill_shop_id: order.fulfill_shop_id,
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
    delivery_address: order.delivery_address,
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
    collected_short: isCollectedShort(order) || undefined,
    prepaid: order.prepaid || undefined,
    paid_to_carrier: order.paid_to_carrier,
    uncredited: uncreditedFor(store, order) || undefined,
    fiscal: order.fiscal,
    has_fiscal_external: isReceiptedThere(order),
    receipt_by_prom: order.marketplace === 'prom' ? isReceiptByProm(store, order) : undefined,

    items_brief: order.lines.map(({ name, quantity }) => ({ name, qty: quantity })),
    items_count: order.lines.length,
    items_qty: qty,
    first_item_name: order.lines[0]?.name ?? '',
    preview_images: order.lines.map((line) => line.image_url).filter(Boolean),
    date_created: order.date_created,
    date_modified: order.date_modified,
  }
}

function orderLine(store: Store, order: OrderFacts, line: OrderFacts['lines'][number]): OrderLineRecord {
  const row = rowNow(store, line.sku)
  return {
    id: line.id,
    name: line.name,
    sku: row?.id ?? line.channel_sku,
    product_id: soldCard(store, order, line)?.product_id ?? null,
    price: line.price,
    quantity: line.quantity,
    total: lineTotal(line),
    image_url: line.image_url,
    ...stockFor(store, order, line),
    unlinked: !row,
    linkable: Boolean(row) && line.is_card_match,
    parts: setParts(store, line, orderHolder(order.id)),
    ...(order.marketplace === 'rozetka' ? { purchase_id: line.purchase_id } : {}),
  }
}

/** An order in full, as this person may see it. */
export function orderDetail(store: Store, order: OrderFacts, user: RouteCall['user']): OrderDetail {
  const hidden = hiddenFieldsOf(user)
  const known = order.customer_id ? seenOrdersOf(store, user, order.customer_id) : undefined
  const buyer = known && buyerFigures(known)
  const banked = bankedBefore(order)
  const missing = missingLines(store, order)
  // What a parcel collects comes to the ФОП that sends it.
  const ofSameFop = known?.filter((one) => isAccountOf(store, fulfillingShopId(order), fulfillingShopId(one)))
  return {
    ...orderRow(store, order, user),
    fulfill_manual: order.fulfill_manual,
    is_returning: order.return_state !== null,
    stock_returned_manually_at: order.stock_returned_manually_at,
    customer_return: order.customer_return,
    email: order.email,
    customer_id: order.customer_id,
    client_notes: order.client_notes,
    buyer_repeat: buyer
      ? {
          repeat: known.some((other) => other.id !== order.id && isSale(other)),
          orders: buyer.orders,
          ...(hidden.has('ltv') ? {} : { spent: rounded(buyer.spent) }),
          customer_id: order.customer_id,
        }
      : null,
    recipient_first_name: order.recipient_first_name,
    recipient_last_name: order.recipient_last_name,
    recipient_phone: order.recipient_phone,
    delivery_option_name: order.delivery_option_name,
    delivery_cost: order.delivery_cost,
    np_address: order.np_address,
    prepaid: order.prepaid,
    // To take a bank's money off a sale is for who may see that bank.
    is_prepaid_removable: hasRight(user, 'bank') || !isSale(order) || banked === 0,
    prepaid_by_bank: banked || undefined,
    paid_to_carrier: order.paid_to_carrier,
    overpaid: order.payment_status === 'paid' ? overpaidFor(order) : undefined,
    ...(isOnWayToBuyer(order) && { collected_on_delivery: collectedFor(order) }),
    told_sum: toldSum(order),
    joinable: order.ttn
      ? undefined
      : ofSameFop
          ?.filter((one) => one.id !== order.id && mayJoin(one) && receiverOf(one) === receiverOf(order))
          .map((one) => {
            const { id, order_id } = one
            return { id, order_id, local_no: shownNumber(store, one), collects: sumToCollect(one) }
          }),
    ttn_shared: isTtnShared(store, order) || undefined,
    payment_kind: paymentKind(order.payment_option_name),
    payment_reconciled: order.payment_reconciled,
    economics: shownEconomics(store, order, hidden),
    fiscal_prepay: order.fiscal_prepay,
    ...(isOnWayToBuyer(order) && { ttn_untold: refusalOfNumber(store, order) }),
    items: order.lines.map((line) => ({ ...orderLine(store, order, line), is_missing: missing.includes(line) })),
    crm_note: order.crm_note,
    tags: order.tags,
    date_modified: order.date_modified,
    raw: order.raw,
  }
}
