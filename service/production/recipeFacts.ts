import { normKey } from '@/core/format'
import type { BomLineRecord, BomRecord } from '@/production/records'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { articleNow, articleReader, asSeen } from '../stock/cardFacts'
import { qtyOnShelf } from '../stock/places'
import { rowNow } from '../stock/stockFacts'
import { askedMaterial, roundedQty } from './materialFacts'

export type RecipeFacts = Omit<BomRecord, 'unit_cost'>

declare module '../core/facts' {
  interface Facts {
    recipe: RecipeFacts
  }
}

export const askedRecipe = (store: Store, id: unknown) =>
  store.recipe.get(Number(id)) ?? refuse(404, 'Рецепт не знайдено')
/** Two articles that were joined since are the same goods. */
export const goodsKey = (store: Store, sku: string) => normKey(articleNow(store, sku))
export const isSameGoods = (store: Store, one: string, other: string) => goodsKey(store, one) === goodsKey(store, other)

function recipeOf(store: Store, sku: string) {
  const recipes = store.recipe.all().filter(({ finished_sku }) => isSameGoods(store, finished_sku, sku))
  // Both may have had one before they were joined.
  return recipes.find(({ finished_sku }) => normKey(finished_sku) === normKey(sku)) ?? recipes[0]
}

/** Also by an article that was typed with a Cyrillic "А": what is made would lie beside the goods on sale. */
export const goodsNamed = (store: Store, sku: string) =>
  rowNow(store, sku) ?? rowNow(store, articleReader(store, asSeen)(sku))
export const piecesInStock = (store: Store, sku: string) => qtyOnShelf(store, goodsNamed(store, sku)) ?? 0

/** So much of a raw material, or so many pieces of a semi-finished product. */
export type Need = { qty: number } & ({ material_id: number } | { sku: string })

const keyOf = (store: Store, need: Need) => ('sku' in need ? goodsKey(store, need.sku) : need.material_id)

/** What so many pieces take, each thing once, although a recipe may name it twice. */
export function needsOf(store: Store, recipe: RecipeFacts, pieces: number): Need[] {
  const needs = new Map<string | number, Need>()
  for (const { material_id, component_sku, qty_per } of recipe.items) {
    const qty = (qty_per * pieces) / recipe.output_qty
    const need = material_id === null ? { sku: component_sku ?? '', qty } : { material_id, qty }
    const key = keyOf(store, need)
    needs.set(key, { ...need, qty: qty + (needs.get(key)?.qty ?? 0) })
  }
  return [...needs.values()]
}

/** A semi-finished product costs what its own recipe says; without one, what it lies in stock at. */
export function costOfNeed(store: Store, need: Need): number {
  if ('material_id' in need) return need.qty * (store.material.get(need.material_id)?.avg_cost ?? 0)
  const recipe = recipeOf(store, need.sku)
  return need.qty * (recipe ? unitCostOf(store, recipe) : (goodsNamed(store, need.sku)?.cost_price ?? 0))
}
export const materialCostOf = (store: Store, recipe: RecipeFacts, pieces: number) =>
  needsOf(store, recipe, pieces).reduce((sum, need) => sum + costOfNeed(store, need), 0)
export const unitCostOf = (store: Store, recipe: RecipeFacts) =>
  materialCostOf(store, recipe, 1) + (recipe.labor_cost + recipe.overhead_cost) / recipe.output_qty

/** Besides what is planned already, which takes its parts first. */
export function mostProducible(store: Store, recipe: RecipeFacts): number {
  const planned = store.productionOrder.where('status', 'planned').flatMap(({ bom_id, qty }) => {
    const known = store.recipe.get(bom_id ?? 0)
    return known ? needsOf(store, known, qty) : []
  })
  function free(need: Need): number {
    const held = 'sku' in need ? piecesInStock(store, need.sku) : (store.material.get(need.material_id)?.qty ?? 0)
    return held - sumOf(planned, (one) => (keyOf(store, one) === keyOf(store, need) ? one.qty : 0))
  }
  const limits = needsOf(store, recipe, 1).map((need) => Math.floor(roundedQty(free(need) / need.qty)))
  return Math.max(0, Math.min(...limits))
}

function takes(store: Store, items: readonly BomLineRecord[], sku: string): boolean {
  return items.some(
    ({ component_sku: part }) =>
      part !== null && (isSameGoods(store, part, sku) || takes(store, recipeOf(store, part)?.items ?? [], sku)),
  )
}

interface NewRecipe extends Omit<RecipeFacts, 'id' | 'items'> {
  items: readonly { material_id?: number | null; component_sku?: string | null; qty_per: number }[]
}
/** It replaces the recipe that this product has had. */
export function saveRecipe(store: Store, { items: lines, ...recipe }: NewRecipe): RecipeFacts {
  if (lines.length === 0) refuse(400, 'Додай хоч одну позицію')
  const items = lines.map(({ material_id, component_sku, qty_per }) => ({
    is_component: Boolean(component_sku),
    component_sku: component_sku || null,
    material_id: component_sku ? null : askedMaterial(store, material_id).id,
    qty_per: roundedQty(qty_per),
  }))
  if (takes(store, items, recipe.finished_sku))
    refuse(409, `Рецепт ${recipe.finished_sku} не може містити сам себе — ні прямо, ні через напівфабрикати`)
  const id = recipeOf(store, recipe.finished_sku)?.id ?? store.recipe.nextId()
  return store.recipe.put({ ...recipe, id, items })
}
