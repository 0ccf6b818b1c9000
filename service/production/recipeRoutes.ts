import type { BomRecord, ToProduceRecord } from '@/production/records'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { refuse, route } from '../core/route'
import { daysField, optionalId, optionalText, quantityField, RIGHT, STOCK_RIGHT, someQuantityField } from './asked'
import { askedRecipe, isSameGoods, mostProducible, piecesInStock, saveRecipe, unitCostOf } from './recipeFacts'

const RECIPE = {
  finished_sku: field.filled(100, 'Введи SKU готового товару'),
  name: optionalText(),
  output_qty: someQuantityField(),
  labor_cost: field.amount(),
  overhead_cost: field.amount(),
  shelf_life_days: daysField(),
  min_stock: quantityField(),
  items: field.list(
    field.object({ material_id: optionalId(), component_sku: optionalText(100), qty_per: someQuantityField() }),
    200,
  ),
}

/** What is already to be made: advised once more, it would be made twice. */
const piecesPlanned = (store: Store, sku: string) =>
  sumOf(store.productionOrder.where('status', 'planned'), (order) =>
    isSameGoods(store, order.finished_sku, sku) ? order.qty : 0,
  )

const recipesOf = (store: Store) => store.recipe.all().toSorted((a, b) => a.finished_sku.localeCompare(b.finished_sku))

export default [
  route('GET /api/production/boms', RIGHT, ({ store }): { items: BomRecord[] } => ({
    items: recipesOf(store).map((recipe) => ({ ...recipe, unit_cost: unitCostOf(store, recipe) })),
  })),
  route('PUT /api/production/boms', { ...RIGHT, body: RECIPE }, ({ store, body }) => saveRecipe(store, body)),
  route('DELETE /api/production/boms/:id', STOCK_RIGHT, ({ store, params }) => {
    const { id } = askedRecipe(store, params.id)
    if (store.productionOrder.where('bom_id', id).some(({ status }) => status === 'planned'))
      refuse(409, 'За цим рецептом є заплановані замовлення — спершу завершіть або скасуйте їх')
    store.recipe.remove(id)
  }),
  route('GET /api/production/to-produce', RIGHT, ({ store }): { items: ToProduceRecord[] } => ({
    items: recipesOf(store).flatMap((recipe) => {
      const { id: bom_id, finished_sku, name, min_stock } = recipe
      const current_qty = piecesInStock(store, finished_sku)
      const recommend_qty = Math.ceil(min_stock - current_qty - piecesPlanned(store, finished_sku))
      if (recommend_qty <= 0) return []
      const max_producible = mostProducible(store, recipe)
      return { bom_id, finished_sku, name, current_qty, min_stock, max_producible, recommend_qty }
    }),
  })),
]
