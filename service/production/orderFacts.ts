import type { ConsumptionLineRecord, ProductionAssignee, ProductionOrderRecord } from '@/production/records'
import { skuOrName } from '@/stock/stock'
import { logAction } from '../core/actionLog'
import { addDays, kyivDay } from '../core/days'
import { accountOf, commonBeside, type Store } from '../core/facts'
import { rounded, roundedRate, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { articleNow } from '../stock/cardFacts'
import { receiveBatch } from '../stock/purchases'
import { ensureRow, type Movement, moveStock } from '../stock/stockFacts'
import { askedMaterial, moveMaterial, roundedQty } from './materialFacts'
import { askedRecipe, costOfNeed, goodsNamed, materialCostOf, type Need, needsOf, piecesInStock } from './recipeFacts'
import { firstStageId } from './stageFacts'

declare module '../core/facts' {
  interface Facts {
    /** An order that has ended keeps its costs and its worker's name, whatever changes later. */
    productionOrder: ProductionOrderRecord
  }
}

export const askedOrder = (store: Store, id: unknown) =>
  store.productionOrder.get(Number(id)) ?? refuse(404, 'Замовлення не знайдено')
export function plannedOrder(store: Store, id: unknown) {
  const order = askedOrder(store, id)
  if (order.status !== 'planned') refuse(409, `Замовлення вже ${order.status === 'done' ? 'завершено' : 'скасовано'}`)
  return order
}

/** The owner and the team. */
export const workersOf = (store: Store): ProductionAssignee[] =>
  commonBeside(store)
    .account.where('owner', accountOf(store))
    .map(({ id, full_name, email }) => ({ id, name: full_name || email }))
    .sort((a, b) => a.id - b.id)

/** A planned order costs what its recipe's materials cost today. */
export function orderRecord(store: Store, order: ProductionOrderRecord): ProductionOrderRecord {
  if (order.status !== 'planned') return order
  const recipe = store.recipe.get(order.bom_id ?? 0)
  const material_cost = recipe ? rounded(materialCostOf(store, recipe, order.qty)) : 0
  const worker = workersOf(store).find(({ id }) => id === order.assignee_id)
  return {
    ...order,
    assignee_id: worker?.id ?? null,
    assignee_name: worker?.name ?? null,
    material_cost,
    total_cost: rounded(material_cost + order.labor_cost + order.overhead_cost),
  }
}

type NewOrder = Pick<ProductionOrderRecord, 'finished_sku' | 'finished_name' | 'qty' | 'bom_id' | 'specs' | 'note'>

export function planOrder(store: Store, order: NewOrder): ProductionOrderRecord {
  const recipe = order.bom_id === null ? undefined : askedRecipe(store, order.bom_id)
  const runs = recipe ? order.qty / recipe.output_qty : 0
  return store.productionOrder.put({
    ...order,
    id: store.productionOrder.nextId(),
    status: 'planned',
    stage_id: firstStageId(store),
    assignee_id: null,
    assignee_name: null,
    labor_cost: rounded((recipe?.labor_cost ?? 0) * runs),
    overhead_cost: rounded((recipe?.overhead_cost ?? 0) * runs),
    material_cost: 0,
    total_cost: 0,
    unit_cost: 0,
    good_qty: 0,
    scrap_qty: 0,
    completed_at: null,
    consumption: [],
  })
}

export const cancelOrder = (store: Store, order: ProductionOrderRecord) =>
  store.productionOrder.put({ ...orderRecord(store, order), status: 'canceled' })

/** A raw material may go below zero: it was used, whatever the books say. Goods leave in whole pieces. */
function consume(store: Store, need: Need, why: Movement): ConsumptionLineRecord {
  if ('material_id' in need) {
    const material = askedMaterial(store, need.material_id)
    const qty = roundedQty(need.qty)
    moveMaterial(store, material, -qty)
    return {
      material_code: material.code,
      material_name: material.name,
      qty,
      line_cost: rounded(qty * material.avg_cost),
    }
  }
  const qty = Math.ceil(roundedQty(need.qty))
  const goods = goodsNamed(store, need.sku)
  const held = piecesInStock(store, need.sku)
  if (held < qty) refuse(409, `Не вистачає напівфабрикату ${need.sku}: потрібно ${qty} шт, на складі ${held}`)
  const moved = moveStock(store, goods?.id ?? need.sku, -qty, why)
  const cost = moved?.unit_cost ?? moved?.row.cost_price ?? costOfNeed(store, { ...need, qty: 1 })
  return { material_code: need.sku, material_name: moved?.row.name ?? need.sku, qty, line_cost: rounded(qty * cost) }
}

function receiveMade(
  store: Store,
  order: ProductionOrderRecord,
  { qty, unit_cost }: { qty: number; unit_cost: number },
  why: Movement,
) {
  const shelf_life_days = store.recipe.get(order.bom_id ?? 0)?.shelf_life_days || null
  const name = order.finished_name ?? order.finished_sku
  const article = goodsNamed(store, order.finished_sku)?.id ?? articleNow(store, order.finished_sku)
  const row = ensureRow(store, article, { name, shelf_life_days, track_expiry: shelf_life_days !== null })
  const expires_at = shelf_life_days === null ? null : addDays(kyivDay(why.at), shelf_life_days)
  receiveBatch(store, row.id, { qty, unit_cost: roundedRate(unit_cost) || null, expires_at, notes: why.note }, why)
  logAction(store, 'stock', `${skuOrName(row.id, row)}: вироблено ${qty} шт`, why.at)
}

interface Completion {
  labor_cost?: number
  overhead_cost?: number
  scrap_qty?: number
  consumption?: readonly Need[]
}
/**
 * The materials are written off and the good pieces, which bear the cost of the scrap, come into stock as a batch.
 * A run that is spoilt as a whole has used its materials too.
 */
export function completeOrder(store: Store, planned: ProductionOrderRecord, told: Completion, at: string) {
  const order = orderRecord(store, planned)
  const { scrap_qty = 0 } = told
  const good_qty = order.qty - scrap_qty
  if (good_qty < 0) refuse(400, `Брак не може бути більшим за кількість замовлення (${order.qty} шт)`)
  const recipe = store.recipe.get(order.bom_id ?? 0)
  const needs = recipe ? needsOf(store, recipe, order.qty) : (told.consumption ?? [])
  if (needs.length === 0) refuse(400, 'Вкажи хоч одну позицію списання')

  // Where nobody has entered the price of a material, the cost of what is made of it is unknown.
  const isPriced = needs.every((need) => need.qty === 0 || costOfNeed(store, need) > 0)
  const note = `Виробниче замовлення #${order.id}`
  const why: Movement = { at, source: 'production', note }
  const consumption = needs.map((need) => consume(store, need, { ...why, ref: `production ${order.id}` }))
  const material_cost = sumOf(consumption, (line) => line.line_cost)
  const labor_cost = rounded(told.labor_cost ?? order.labor_cost)
  const overhead_cost = rounded(told.overhead_cost ?? order.overhead_cost)
  const total_cost = rounded(material_cost + labor_cost + overhead_cost)
  const unit_cost = good_qty > 0 ? total_cost / good_qty : 0
  if (good_qty > 0) receiveMade(store, order, { qty: good_qty, unit_cost: isPriced ? unit_cost : 0 }, why)

  const costs = { material_cost, labor_cost, overhead_cost, total_cost, unit_cost }
  return store.productionOrder.put({
    ...order,
    ...costs,
    status: 'done',
    good_qty,
    scrap_qty,
    completed_at: at,
    consumption,
  })
}
