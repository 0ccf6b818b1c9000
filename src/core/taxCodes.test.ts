import { expect, test } from 'vitest'
import { isValidEdrpou } from './taxCodes'

test.each([
  ['14360570', true],
  ['20077720', true],
  ['32855961', true], // of the middle range, whose digits weigh otherwise
  ['14360571', false],
  ['1436057', false],
  ['143605700', false],
  [undefined, false],
])('ЄДРПОУ %s is valid: %s', (code, isValid) => {
  expect(isValidEdrpou(code)).toBe(isValid)
})
