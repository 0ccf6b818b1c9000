import type { BomRecord } from '../records'

interface Product {
  /** The id of its recipe, or nothing. */
  recipe: string
  sku: string
  name: string
}
type Recipe = Pick<BomRecord, 'id' | 'finished_sku' | 'name'>

/**
 * What the choice of a recipe fills in. Without a name of its own it leaves the one that somebody has typed, not that of
 * the recipe before: the arrow keys pass through all of them.
 */
export function fromRecipe(recipe: string, typed: Product, recipes: readonly Recipe[]): Product {
  const find = (wanted: string) => recipes.find(({ id }) => String(id) === wanted)
  const chosen = find(recipe)
  if (!chosen) return { ...typed, recipe }
  const ownName = typed.name === find(typed.recipe)?.name ? '' : typed.name
  return { recipe, sku: chosen.finished_sku, name: chosen.name || ownName }
}
