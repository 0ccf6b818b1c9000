import { normKey } from '@/core/format'
import { matches } from '@/core/search'
import { isAwaited, type MaterialList, UNITS } from '@/production/records'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { refuse, route } from '../core/route'
import { byName, daysField, newestFirst, optionalText, quantityField, RIGHT, STOCK_RIGHT } from './asked'
import { askedMaterial, materialRecord, moveMaterial, postCount, roundedQty } from './materialFacts'

const MATERIAL = {
  code: field.filled(64, 'Потрібні код і назва'),
  name: field.filled(200, 'Потрібні код і назва'),
  unit: field.oneOf(UNITS, 'Невідома одиниця'),
  reorder_point: quantityField(),
  shelf_life_days: daysField(),
  note: optionalText(1_000),
}
const MOVEMENT = {
  source: field.oneOf(['purchase', 'adjust']),
  delta: quantityField(-1e9).optional(),
  set_qty: quantityField().optional(),
  unit_cost: field.amount().optional(),
}
const COUNT = {
  note: optionalText(300),
  lines: field.list(field.object({ material_id: field.id(), actual_qty: quantityField() }), 5_000),
}

function refuseTakenCode(store: Store, code: string, ownId?: number) {
  const other = store.material.all().find((one) => one.id !== ownId && normKey(one.code) === normKey(code))
  if (other) refuse(409, `Код ${other.code} вже має сировина «${other.name}»`)
}

export default [
  /** The totals are those of the whole stock, whatever is searched for. */
  route(
    'GET /api/production/materials',
    { ...RIGHT, query: { q: field.cut(200) } },
    ({ store, query }): MaterialList => {
      const all = byName(store.material.all()).map((one) => materialRecord(store, one))
      return {
        items: all.filter(({ code, name }) => matches(query.q, code, name)),
        total: all.length,
        total_value: sumOf(all, (one) => one.stock_value),
      }
    },
  ),
  route(
    'POST /api/production/materials',
    { ...RIGHT, body: { ...MATERIAL, qty: quantityField(), avg_cost: field.amount() } },
    ({ store, body, need }) => {
      if (body.qty > 0) need('stock_edit')
      refuseTakenCode(store, body.code)
      return materialRecord(
        store,
        store.material.put({ ...body, id: store.material.nextId(), qty: roundedQty(body.qty) }),
      )
    },
  ),
  route('PATCH /api/production/materials/:id', { ...RIGHT, body: MATERIAL }, ({ store, params, body }) => {
    const material = askedMaterial(store, params.id)
    refuseTakenCode(store, body.code, material.id)
    return materialRecord(store, store.material.put({ ...material, ...body }))
  }),
  route('DELETE /api/production/materials/:id', STOCK_RIGHT, ({ store, params, at }) => {
    const { id, code } = askedMaterial(store, params.id)
    const isIn = ({ items }: { items: readonly { material_id: number | null }[] }) =>
      items.some((line) => line.material_id === id)
    const recipe = store.recipe.all().find(isIn)
    if (recipe) refuse(409, `Сировина входить у рецепт ${recipe.finished_sku} — спершу приберіть її звідти`)
    const purchase = store.rawPurchase.all().filter(isAwaited).find(isIn)
    if (purchase) refuse(409, `Сировина очікується в закупці #${purchase.id} — спершу прийміть або скасуйте її`)
    store.material.remove(id)
    logAction(store, 'stock', `Сировину ${code} видалено`, at)
  }),
  route(
    'POST /api/production/materials/:id/adjust',
    { ...STOCK_RIGHT, body: MOVEMENT },
    ({ store, params, body, at }) => {
      const material = askedMaterial(store, params.id)
      const delta = body.set_qty === undefined ? body.delta : body.set_qty - material.qty
      if (delta === undefined) refuse(400, 'Введи кількість')
      const { qty } = moveMaterial(
        store,
        material,
        roundedQty(delta),
        body.source === 'purchase' ? body.unit_cost : undefined,
      )
      logAction(store, 'stock', `Сировина ${material.code}: ${material.qty} → ${qty} ${material.unit}`, at)
    },
  ),
  route('GET /api/production/inventory/counts', RIGHT, ({ store }) => ({
    items: newestFirst(store.materialCount.all()),
  })),
  route('POST /api/production/inventory/count', { ...STOCK_RIGHT, body: COUNT }, ({ store, body, at }) =>
    postCount(store, body, at),
  ),
]
