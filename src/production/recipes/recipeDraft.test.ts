import { expect, test } from 'vitest'
import { keyed } from '@/stock/keyedRows'
import { BLANK_LINE, estimateUnitCost, recipeBody, recipeDraft } from './recipeDraft'

const lines = [
  { material: '1', qty: '2' },
  { isComponent: true, sku: 'LID ', qty: '1,5' },
  { material: '1', qty: '0' },
  { qty: '3' },
]
const draft = {
  ...recipeDraft(),
  output: '10',
  labor: '40',
  overhead: '20',
  lines: lines.map((line) => keyed({ ...BLANK_LINE, ...line })),
}

test('the estimate spreads a run over its pieces', () => {
  expect(estimateUnitCost(draft, [{ id: 1, avg_cost: 30 }], [])).toBe(12)
})

test('only lines that name a thing and a quantity are saved', () => {
  expect(recipeBody({ ...draft, output: '0', shelfLife: '1 500,5' })).toMatchObject({
    output_qty: 1,
    shelf_life_days: 1500,
    items: [
      { material_id: 1, qty_per: 2 },
      { component_sku: 'LID', qty_per: 1.5 },
    ],
  })
})
