import { expect, test } from 'vitest'
import { EMPTY_PRODUCT, emptySize, productRequest } from './productForm'

const form = { ...EMPTY_PRODUCT, name: ' Шапка ', price: '12,5' }

test('a product without sizes', () =>
  expect(productRequest(form, ['/a', '/b'])).toMatchObject({
    name_uk: 'Шапка',
    price: 12.5,
    qty: 0,
    sku: null,
    image_url: '/a',
  }))

test('only sizes with an article are sent, and one is needed', () => {
  const half = { ...emptySize(0), size: 'S' }
  const sizes = [half, { ...emptySize(1), size: 'M', sku: 'H-M', qty: '3.7' }]
  expect(productRequest({ ...form, hasSizes: true, sizes }, []).variations).toEqual([
    { size: 'M', sku: 'H-M', price: null, qty: 3 },
  ])
  expect(() => productRequest({ ...form, hasSizes: true, sizes: [half] }, [])).toThrow(
    'Додай хоча б один розмір з артикулом',
  )
})

test.each([{ price: '≈12' }, { qty: 'від 5' }, { hasSizes: true, sizes: [{ ...emptySize(0), price: '?' }] }])(
  'a figure that can’t be read is asked for again: %j',
  (typed) => expect(() => productRequest({ ...form, ...typed }, [])).toThrow('Вкажіть число'),
)
