import { mayUseShop } from '@/core/access'
import { nextStatuses, settableStatuses } from '@/core/vocab/orderPhases'
import { isCanceledStatus, orderStatusLabel } from '@/core/vocab/orderStatuses'
import type { BulkStatusResult, CancelReason, StatusOption } from '@/orders/order'
import { field, fieldsOf } from '../core/fields'
import { attempt } from '../core/refusal'
import { type RouteCall, route } from '../core/route'
import { refuseUnheard } from '../shops/cabinets'
import { readAgain } from './orderFacts'
import { askedOrder, bulkList, findOrder } from './orderIndex'
import { hasStatus, PROM_REASONS, setOrderStatus } from './statusChange'

const options = (marketplace: string, codes: readonly string[]) =>
  codes.map((value) => ({ value, label: orderStatusLabel({ marketplace, status: value }).label }))

const BULK_CHANGE = {
  status: field.filled(60, 'Не вказано статус'),
  reason: field.text(100).optional(),
  cancellation_reason: field.text(2_000).optional(),
  seller_comment: field
    .text(2_000)
    .refine((text) => text.length <= 250, 'Коментар задовгий: до 250 символів')
    .optional(),
}
const STATUS_CHANGE = { ...BULK_CHANGE, ...fieldsOf(['ttn', 'duplicate_order_id'], field.text(100).optional()) }
const needForStatus = ({ need }: Pick<RouteCall, 'need'>, status: string) => {
  if (isCanceledStatus(status)) need('order_cancel')
}

export default [
  route(
    'GET /api/orders/statuses',
    { right: 'orders', query: { marketplace: field.text(40).default('prom') } },
    ({ query }): { statuses: StatusOption[] } => {
      const { marketplace } = query
      return { statuses: options(marketplace, settableStatuses(marketplace)) }
    },
  ),
  route(
    'GET /api/orders/cancellation_reasons',
    { right: 'orders', query: { marketplace: field.text(40).default('') } },
    ({ query }): { reasons: CancelReason[] } => ({ reasons: query.marketplace === 'prom' ? PROM_REASONS : [] }),
  ),
  route('GET /api/orders/:id/available-statuses', { right: 'orders' }, (call): { statuses: StatusOption[] } => {
    const order = askedOrder(call)
    return { statuses: options(order.marketplace, nextStatuses(order)) }
  }),
  route('PATCH /api/orders/:id/status', { right: 'order_status', body: STATUS_CHANGE }, (call) => {
    const order = askedOrder(call)
    needForStatus(call, call.body.status)
    return { ok: true, status: setOrderStatus(call.store, order, call.body, call.at).status }
  }),
  route(
    'POST /api/orders/bulk-status',
    { right: 'order_status', body: { ...BULK_CHANGE, order_pks: field.list(field.id(), 10_000).default([]) } },
    (call): BulkStatusResult => {
      const { store, body, user, at } = call
      needForStatus(call, body.status)
      const keys = [...new Set(bulkList(body.order_pks))]
      const result = { ok: 0, total: keys.length, skipped: 0 }
      const errors: { id: number; error: string }[] = []
      for (const id of keys) {
        const order = findOrder(store, String(id))
        if (!order || !mayUseShop(user, order.shop_id)) errors.push({ id, error: 'Замовлення не знайдено' })
        else if (hasStatus(order, body.status)) result.skipped++
        else {
          const { refusal } = attempt(() => setOrderStatus(store, order, body, at))
          if (refusal) errors.push({ id, error: refusal })
          else result.ok++
        }
      }
      return { ...result, failed: errors.length, errors }
    },
  ),
  route('POST /api/orders/:id/resync', { right: 'orders' }, (call) => {
    const order = askedOrder(call)
    refuseUnheard(call.store, order)
    readAgain(call.store, order, call.at)
  }),
]
