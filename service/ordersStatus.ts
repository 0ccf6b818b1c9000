import { orderChannelLabel } from '@/core/channels'
import { nextStatuses, settableStatuses } from '@/core/orderPhases'
import { isCanceledStatus, orderStatusLabel, type StatusCode } from '@/core/orderStatuses'
import type { BulkStatusResult, CancelReason, StatusChange } from '@/orders/order'
import type { Store } from './facts'
import { attachWaybill, changeStatus, editOrder, type OrderFacts } from './orderFacts'
import { askedOrder, bulkList, findOrder } from './orderIndex'
import { mayUseShop } from './rights'
import { type RouteCall, refuse, route } from './route'

const PROM_REASONS: CancelReason[] = [
  {
    value: 'not_available',
    label: 'Немає в наявності',
    customer_message: 'На жаль, товару зараз немає в наявності.',
  },
  { value: 'price_changed', label: 'Змінилась ціна', customer_message: 'Ціна товару змінилась.' },
  { value: 'buyers_request', label: 'Прохання покупця', customer_message: 'Замовлення скасовано на ваше прохання.' },
  {
    value: 'not_enough_fields',
    label: 'Недостатньо даних',
    customer_message: 'Для замовлення бракує даних, і з вами не вдалося звʼязатися.',
  },
  { value: 'duplicate', label: 'Дубль замовлення', customer_message: 'Таке саме замовлення вже оформлено.' },
  {
    value: 'invalid_phone_number',
    label: 'Невірний номер телефону',
    customer_message: 'Ми не змогли додзвонитися за вказаним номером.',
  },
  {
    value: 'less_than_minimal_price',
    label: 'Менше мінімальної суми',
    customer_message: 'Сума замовлення менша за мінімальну.',
  },
  { value: 'another', label: 'Інша причина' },
]

const options = (marketplace: string, codes: readonly string[]) =>
  codes.map((value) => ({ value, label: orderStatusLabel({ marketplace, status: value }).label }))

const sameCode = (a: StatusCode, b: StatusCode) => String(a) === String(b)

/** Why the channel refuses this change; nothing when it accepts. */
function refusalOf(order: OrderFacts, change: StatusChange): string | null {
  const { marketplace } = order
  if (!nextStatuses(order).includes(change.status)) {
    const [from, to] = [order.status, change.status].map(
      (status) => orderStatusLabel({ marketplace, status: status ?? '' }).label,
    )
    return `${orderChannelLabel(marketplace)} не дозволяє перевести замовлення зі статусу «${from}» у «${to}»`
  }
  if (marketplace === 'prom' && change.status === 'canceled' && !change.reason && !change.cancellation_reason?.trim())
    return 'Для скасування на Prom потрібна причина'
  if (marketplace === 'epicentr' && change.status === 'sent' && !change.ttn?.trim() && !order.ttn)
    return 'Щоб перевести замовлення у «Відправлено», вкажіть номер ТТН'
  if (marketplace === 'rozetka' && change.status === '49' && !/^\d+$/.test(change.duplicate_order_id ?? ''))
    return 'Вкажіть ID замовлення-дубля на Rozetka'
  return null
}

function applyStatus(store: Store, order: OrderFacts, change: StatusChange, at: string): OrderFacts {
  const ttn = change.ttn?.trim()
  const shipped =
    order.marketplace === 'epicentr' && change.status === 'sent' && ttn
      ? attachWaybill(store, order, { ttn, delivery_type: 'nova_poshta' }, at)
      : order
  // Rozetka counts its codes as numbers.
  const status = order.marketplace === 'rozetka' ? Number(change.status) : change.status
  return changeStatus(store, shipped, status, at)
}

/** The fields that are texts; whatever else was sent is left out. */
function readChange(body: Record<string, unknown>): StatusChange {
  const text = (name: keyof StatusChange) =>
    typeof body[name] === 'string' || typeof body[name] === 'number' ? String(body[name]) : undefined
  const seller_comment = text('seller_comment')
  if ((seller_comment?.length ?? 0) > 250) refuse(422, 'Коментар задовгий: до 250 символів')
  return {
    status: text('status') || refuse(422, 'Не вказано статус'),
    reason: text('reason'),
    cancellation_reason: text('cancellation_reason'),
    ttn: text('ttn'),
    duplicate_order_id: text('duplicate_order_id'),
    seller_comment,
  }
}
const needForStatus = ({ need }: Pick<RouteCall<unknown>, 'need'>, status: string) => {
  if (isCanceledStatus(status)) need('order_cancel')
}

export default [
  route(
    'GET /api/orders/statuses',
    ({ query }) => {
      const { marketplace = 'prom' } = query
      return { statuses: options(marketplace, settableStatuses(marketplace)) }
    },
    { right: 'orders' },
  ),
  route(
    'GET /api/orders/cancellation_reasons',
    ({ query }) => ({ reasons: query.marketplace === 'prom' ? PROM_REASONS : [] }),
    { right: 'orders' },
  ),
  route(
    'GET /api/orders/:id/available-statuses',
    (call) => {
      const order = askedOrder(call)
      return { statuses: options(order.marketplace, nextStatuses(order)) }
    },
    { right: 'orders' },
  ),
  route(
    'PATCH /api/orders/:id/status',
    (call) => {
      const order = askedOrder(call)
      const change = readChange(call.body)
      needForStatus(call, change.status)
      if (sameCode(order.status, change.status)) return { ok: true, status: order.status }
      const refusal = refusalOf(order, change)
      if (refusal) refuse(409, refusal)
      return { ok: true, status: applyStatus(call.store, order, change, call.now.toISOString()).status }
    },
    { right: 'order_status' },
  ),
  route(
    'POST /api/orders/bulk-status',
    (call): BulkStatusResult => {
      const { store, body, user, now } = call
      const change = readChange(body)
      needForStatus(call, change.status)
      const keys = [...new Set(bulkList(body.order_pks).map(Number))]
      const result = { ok: 0, total: keys.length, skipped: 0 }
      const errors: { id: number; error: string }[] = []
      for (const id of keys) {
        const order = findOrder(store, String(id))
        if (!order || !mayUseShop(user, order.shop_id)) errors.push({ id, error: 'Замовлення не знайдено' })
        else if (sameCode(order.status, change.status)) result.skipped++
        else {
          const error = refusalOf(order, change)
          if (error) errors.push({ id, error })
          else {
            applyStatus(store, order, change, now.toISOString())
            result.ok++
          }
        }
      }
      return { ...result, failed: errors.length, errors }
    },
    { right: 'order_status' },
  ),
  route(
    'POST /api/orders/:id/resync',
    (call) => {
      const order = askedOrder(call)
      editOrder(call.store, order, {}, call.now.toISOString())
    },
    { right: 'orders' },
  ),
]
