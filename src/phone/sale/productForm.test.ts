/*
 * Checks how productRequest turns typed text into a request, and which message an incomplete or
 * unreadable form gets.
 */
import { expect, test } from 'vitest'
import { EMPTY_PRODUCT, emptySize, productRequest, type SizeRow } from './productForm'

const form = { ...EMPTY_PRODUCT, name: ' Шапка ', price: '12,5' }

test('a product without sizes', () =>
  expect(productRequest(form, ['/a', '/b'])).toMatchObject({
    name_uk: 'Шапка',
    price: 12.5,
    qty: 0,
    sku: null,
    image_url: '/a',
  }))

/**
 * The fraction is cut, not rounded: '3.7' is expected to come out as 3.
 */
const whole = { ...emptySize(1), size: 'M', sku: 'H-M', qty: '3.7' }
const withSizes = (...sizes: SizeRow[]) => productRequest({ ...form, hasSizes: true, sizes }, [])

test('a size that nobody began is left out', () =>
  expect(withSizes(emptySize(0), whole).variations).toEqual([{ size: 'M', sku: 'H-M', price: null, qty: 3 }]))

test.each([
  [{ size: 'S' }, 'Розмір S: вкажіть артикул'],
  [{ sku: 'H-S' }, 'Артикул H-S: вкажіть розмір'],
  [{ qty: '5' }, 'Вкажіть розмір і артикул'],
])('a half-filled size is never dropped without a word: %j', (typed, problem) => {
  // Beside a whole size, the half-filled one gets a message of its own. Alone, it leaves no size
  // after the filtering, and that more general message is thrown first.
  const half = { ...emptySize(0), ...typed }
  expect(() => withSizes(half, whole)).toThrow(problem)
  expect(() => withSizes(half)).toThrow('Додай хоча б один розмір з артикулом')
})

test.each([{ price: '≈12' }, { qty: 'від 5' }, { hasSizes: true, sizes: [{ ...emptySize(0), price: '?' }] }])(
  'a figure that can’t be read is asked for again: %j',
  (typed) => expect(() => productRequest({ ...form, ...typed }, [])).toThrow('Вкажіть число'),
)
