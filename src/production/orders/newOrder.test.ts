/*
 * Checks how choosing a recipe changes the SKU and name already in the form.
 */
import { expect, test } from 'vitest'
import { fromRecipe } from './newOrder'

const recipes = [
  { id: 1, finished_sku: 'JACKET', name: 'Куртка' },
  { id: 2, finished_sku: 'MUG', name: null },
]

// In turn: an empty form, a name left from the previous recipe, a typed name, and no recipe.
test.each([
  ['1', { recipe: '', sku: '', name: '' }, 'JACKET', 'Куртка'],
  ['2', { recipe: '1', sku: 'JACKET', name: 'Куртка' }, 'MUG', ''],
  ['2', { recipe: '1', sku: 'JACKET', name: 'Чашка' }, 'MUG', 'Чашка'],
  ['', { recipe: '1', sku: 'JACKET', name: 'Куртка' }, 'JACKET', 'Куртка'],
])('the recipe "%s" chosen after %j makes %s «%s»', (recipe, typed, sku, name) =>
  expect(fromRecipe(recipe, typed, recipes)).toEqual({ recipe, sku, name }),
)
