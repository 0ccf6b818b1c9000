/*
 * Checks that sizesInTurn splits a change of sizes into saves that run one after the other, with
 * the typed sizes last. Each case starts from S with article A and M with article B.
 */
import { expect, test } from 'vitest'
import { sizesInTurn } from './productForm'

/**
 * Rows are keyed by position, so a size typed in the second place is compared with M/B.
 */
const sizesOf = (text: string) =>
  Object.fromEntries(
    text.split(' ').map((one, key) => {
      const [size = '', sku = ''] = one.split('/')
      return [key, { size, sku, price: '', cost_price: '', qty: '1' }]
    }),
  )
const textOf = (sizes: ReturnType<typeof sizesOf>) =>
  Object.values(sizes)
    .map(({ size, sku }) => `${size}/${sku}`)
    .join(' ')

test.each([
  ['another article', 'S/C M/B', []],
  ['another name and article', 'L/C M/B', ['L/A M/B']],
  ['exchanged articles', 'S/B M/A', ['S/B~ M/A~']],
  ['exchanged articles and another name', 'L/B M/A', ['L/A M/A~', 'L/B~ M/A~']],
  ['an article that is free by now', 'S/C M/B L/A', ['S/C M/B L/A~']],
])('sizes with %s keep their goods: each step leaves name or article', (_, typed, before) => {
  // For exchanged articles, "S/B M/A" first saves S/B~ and M/A~, because neither A nor B is free
  // until both rows have left them.
  expect(sizesInTurn(sizesOf(typed), sizesOf('S/A M/B')).map(textOf)).toEqual([...before, typed])
})
