import { expect, test } from 'vitest'
import { labelNumber } from './labelCode'

test('an article that no barcode can hold has a number of its own, the same however its letters are cased', () => {
  const articles = Array.from({ length: 2_000 }, (_, place) => `ШАП-${place}`)
  expect(new Set(articles.map((sku) => labelNumber(sku, 0))).size).toBe(articles.length)
  expect(labelNumber('шап-01', 0)).toBe(labelNumber('ШАП-01', 0))
  expect(labelNumber('ШАП-01', 0)).toMatch(/^29\d{10}$/)
})
