import { expect, test } from 'vitest'
import { inBox, neededGoods, pickingProgress, type ScanCounts, scannedPieces, withPieces } from './picking'

const line = (sku: string, quantity?: number) => ({ sku, quantity, name: `Товар ${sku}`, image_url: '' })

test('the same article is one row, whatever its letters; lines without one are left out', () => {
  const goods = neededGoods([line('ABC-1', 1), line(' abc-1 ', 2), line('', 5), line('X', 0), line('Y')])
  expect(goods.map(({ key, name, quantity }) => [key, name, quantity])).toEqual([
    ['abc-1', 'Товар ABC-1', 3],
    ['x', 'Товар X', 1],
    ['y', 'Товар Y', 1],
  ])
})

test('a set is scanned by its pieces, together with those that are sold alone, or by its own label', () => {
  const parts = [
    { ...line('TEA', 2), quantity: 2 },
    { ...line('MOCHI', 4), quantity: 4 },
  ]
  const lines = [
    { ...line('SET', 2), parts },
    { ...line('TEA', 1), parts: [] },
  ]
  const goods = neededGoods(lines)
  expect(goods.map(({ key, quantity }) => [key, quantity])).toEqual([
    ['tea', 3],
    ['mochi', 4],
  ])
  const scan = (counts: ScanCounts, key: string) => withPieces(counts, scannedPieces(lines, key))
  expect(['tea', 'set'].reduce(scan, {})).toEqual({ tea: 2, mochi: 2 })
})

test('what was scanned once too often lies in the box', () => {
  const [piece, cloth] = neededGoods([line('a', 1), line('b', 1.1)])
  const boxes = [1, 3].map((scans) => [piece, cloth].map((one) => one && inBox(one, { a: scans, b: 2 })))
  expect(boxes).toEqual([
    [1, 1.1],
    [3, 1.1],
  ])
})

test('units beyond the need fill no other article’s place', () => {
  const goods = neededGoods([line('a', 2), line('b', 1)])
  expect(pickingProgress(goods, { a: 3 })).toEqual({ needed: 3, picked: 2, left: 1, isComplete: false })
  expect(pickingProgress(goods, { a: 3, b: 1 })).toEqual({ needed: 3, picked: 3, left: 0, isComplete: true })
  expect(pickingProgress([], {})).toEqual({ needed: 0, picked: 0, left: 0, isComplete: false })
  const byMetre = neededGoods([line('a', 1.1), line('b', 2.2)])
  expect(pickingProgress(byMetre, { a: 2 })).toEqual({ needed: 3.3, picked: 1.1, left: 2.2, isComplete: false })
})
