import { expect, onTestFinished, test, vi } from 'vitest'
import { keyed } from '@/stock/keyedRows'
import { lineProblem } from '../lineProblem'
import { addRecipe } from '../productionData'
import { BLANK_LINE, estimateUnitCost, itemOf, recipeBody, recipeDraft } from './recipeDraft'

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

// Only the first line costs anything: 2 × 30 = 60, plus 40 and 20 makes 120, and 120 / 10 pieces =
// 12.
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

test.each([
  [{}, null],
  [{ material: '1', qty: '0' }, null],
  [{ material: '1', qty: '2' }, null],
  [{ qty: '3' }, 'Рядок 2 неповний'],
  [{ material: '1' }, 'Рядок 2 неповний'],
  [{ isComponent: true, sku: ' ', qty: '3' }, 'Рядок 2 неповний'],
])('a line that somebody began is never left out without a word: %j', (typed, problem) => {
  const lines = [BLANK_LINE, { ...BLANK_LINE, ...typed }]
  expect(lineProblem(lines, BLANK_LINE, itemOf)?.slice(0, 16) ?? null).toBe(problem)
})

test.each([
  ['goods without one is saved unasked', 'JACKET-2', false, 1],
  ['goods that have one takes its place', 'jacket-1', true, 1],
  ['goods that have one leaves it alone', 'jacket-1', false, 0],
])('a new recipe for %s', async (_name, sku, mayReplace, saved) => {
  onTestFinished(() => void vi.unstubAllGlobals())
  const sent: unknown[] = []
  vi.stubGlobal('window', {})
  vi.stubGlobal('confirm', () => mayReplace)
  vi.stubGlobal('fetch', async (_address: string, { method = 'GET', body }: RequestInit) => {
    if (method !== 'GET') sent.push(body)
    return Response.json({ items: [{ id: 1, finished_sku: 'JACKET-1', items: [] }] })
  })
  // A declined replacement may reject; only the number of writes matters here.
  await addRecipe(recipeBody({ ...draft, sku })).catch(() => {})
  expect(sent).toHaveLength(saved)
})
