import type { BoardStage } from '@/production/records'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'
import { newestFirst, optionalId, optionalText, RIGHT, STOCK_RIGHT, someQuantityField } from './asked'
import { askedOrder, cancelOrder, completeOrder, orderRecord, plannedOrder, planOrder, workersOf } from './orderFacts'
import { addStage, askedStage, removeStage, renameStage, stagesOf } from './stageFacts'

const MOST_PIECES = 1_000_000
const ORDER = {
  finished_sku: field.filled(100, 'Введи SKU готового товару'),
  finished_name: optionalText(),
  qty: field.whole(1, MOST_PIECES, 'Кількість має бути від 1 до 1 000 000'),
  bom_id: optionalId(),
  specs: optionalText(4_000),
  note: optionalText(1_000),
}
const COMPLETION = {
  labor_cost: field.amount().optional(),
  overhead_cost: field.amount().optional(),
  scrap_qty: field.whole(0, MOST_PIECES).optional(),
  consumption: field.list(field.object({ material_id: field.id(), qty: someQuantityField() }), 200).optional(),
}
const STAGE = { name: field.filled(60, 'Потрібна назва') }

export default [
  route(
    'GET /api/production/orders',
    { ...RIGHT, query: { status: field.oneOf(['planned', 'done', 'canceled']).optional() } },
    ({ store, query: { status } }) => {
      const orders = status ? store.productionOrder.where('status', status) : store.productionOrder.all()
      return { items: newestFirst(orders).map((order) => orderRecord(store, order)) }
    },
  ),
  route('POST /api/production/orders', { ...RIGHT, body: ORDER }, ({ store, body }) =>
    orderRecord(store, planOrder(store, body)),
  ),
  route('GET /api/production/orders/:id', RIGHT, ({ store, params }) =>
    orderRecord(store, askedOrder(store, params.id)),
  ),
  route(
    'PATCH /api/production/orders/:id/stage',
    { ...RIGHT, body: { stage_id: field.id().optional(), assignee_id: field.id().optional() } },
    ({ store, params, body: { stage_id, assignee_id } }) => {
      const order = plannedOrder(store, params.id)
      if (assignee_id && !workersOf(store).some(({ id }) => id === assignee_id)) refuse(404, 'Виконавця не знайдено')
      store.productionOrder.put({
        ...order,
        ...(stage_id !== undefined && { stage_id: askedStage(store, stage_id).id }),
        ...(assignee_id !== undefined && { assignee_id: assignee_id || null }),
      })
    },
  ),
  route(
    'POST /api/production/orders/:id/complete',
    { ...STOCK_RIGHT, body: COMPLETION },
    ({ store, params, body, at }) => completeOrder(store, plannedOrder(store, params.id), body, at),
  ),
  route('POST /api/production/orders/:id/cancel', RIGHT, ({ store, params }) =>
    cancelOrder(store, plannedOrder(store, params.id)),
  ),
  route('GET /api/production/team-members', RIGHT, ({ store }) => ({ items: workersOf(store) })),

  route('GET /api/production/board', RIGHT, ({ store }): { stages: BoardStage[] } => {
    const planned = store.productionOrder.where('status', 'planned').toSorted((a, b) => a.id - b.id)
    const orders = planned.map((order) => orderRecord(store, order))
    return {
      stages: stagesOf(store).map((stage) => ({ ...stage, orders: orders.filter((one) => one.stage_id === stage.id) })),
    }
  }),
  route('GET /api/production/stages', RIGHT, ({ store }) => ({ items: stagesOf(store) })),
  route('POST /api/production/stages', { ...RIGHT, body: STAGE }, ({ store, body }) => addStage(store, body.name)),
  route('PATCH /api/production/stages/:id', { ...RIGHT, body: STAGE }, ({ store, params, body }) =>
    renameStage(store, askedStage(store, params.id), body.name),
  ),
  route('DELETE /api/production/stages/:id', RIGHT, ({ store, params }) =>
    removeStage(store, askedStage(store, params.id)),
  ),
]
