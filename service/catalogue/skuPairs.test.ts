import { expect, test } from 'vitest'
import { bareArticle } from './skuPairs'

test.each([
  ['TK-450', 'tk 450', true],
  ['TK-450-W', 'ТК450W', true], // its first letters are Cyrillic
  ['KX-1/10', 'KX-11-0', false],
  ['KX-1.5', 'KX-15', false],
])('%s and %s are one article: %s', (one, other, isSame) => {
  expect(bareArticle(one) === bareArticle(other)).toBe(isSame)
})
