import { maySeeCosts } from '@/core/access'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { route } from '../core/route'
import { newestFirst, optionalId, optionalText, RIGHT, STOCK_RIGHT, someQuantityField } from './asked'
import {
  askedPurchase,
  awaitedPurchase,
  cancelPurchase,
  orderPurchase,
  payPurchase,
  purchaseRecord,
  purchasesWith,
  receivePurchase,
} from './purchaseFacts'

const PURCHASE = {
  supplier_id: optionalId(),
  extra_cost: field.amount(),
  note: optionalText(1_000),
  items: field.list(
    field.object({ material_id: field.id(), qty_ordered: someQuantityField(), unit_price: field.amount() }),
    200,
  ),
}
const RECEIPT = { lines: field.list(field.object({ item_id: field.id(), qty: someQuantityField() }), 200).optional() }

export default [
  route(
    'GET /api/production/purchase-orders',
    { ...RIGHT, query: { status: field.oneOf(['open', 'partial', 'received', 'canceled']).optional() } },
    ({ store, query }) => {
      const suppliers = new Set(store.rawPurchase.all().map((one) => one.supplier_id))
      const all = [...suppliers].flatMap((id) => purchasesWith(store, id))
      return { items: newestFirst(all.filter(({ status }) => !query.status || status === query.status)) }
    },
  ),
  route('POST /api/production/purchase-orders', { ...RIGHT, body: PURCHASE }, ({ store, user, body }) => {
    // The form offers the usual price only to those who may see it. Without any, the goods would count as a gift.
    const items = body.items.map((line) =>
      line.unit_price === 0 && !maySeeCosts(user)
        ? { ...line, unit_price: store.material.get(line.material_id)?.avg_cost ?? 0 }
        : line,
    )
    return purchaseRecord(store, orderPurchase(store, { ...body, items }))
  }),
  route('GET /api/production/purchase-orders/:id', RIGHT, ({ store, params }) =>
    purchaseRecord(store, askedPurchase(store, params.id)),
  ),
  route('POST /api/production/purchase-orders/:id/pay', RIGHT, ({ store, params, at }) => {
    payPurchase(store, askedPurchase(store, params.id), at)
  }),
  route(
    'POST /api/production/purchase-orders/:id/receive',
    { ...STOCK_RIGHT, body: RECEIPT },
    ({ store, params, body, at }) => {
      const { id } = receivePurchase(store, awaitedPurchase(store, params.id), at, body.lines)
      logAction(store, 'stock', `Прийнято сировину: закупка #${id}`, at)
    },
  ),
  route('POST /api/production/purchase-orders/:id/cancel', RIGHT, ({ store, params }) => {
    cancelPurchase(store, awaitedPurchase(store, params.id))
  }),
]
