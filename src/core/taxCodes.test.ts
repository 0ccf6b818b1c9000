/*
 * Runs the validators over literal codes, pairing valid ones with copies whose last digit is one
 * off, so a check of length alone would fail.
 */
import { expect, test } from 'vitest'
import { isValidEdrpou, isValidIban, isValidTaxCode } from './taxCodes'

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

// Eight digits go by the firm's rule, ten by the person's. For 9000000002 the sum -9 wraps to 2,
// its last digit.
test.each([
  ['3184710381', true],
  ['9000000002', true], // its weighted sum is below zero
  ['0000000000', true],
  ['14360570', true],
  ['3184710382', false],
  ['143605700', false],
])("a receiver's code %s is valid: %s", (code, isValid) => {
  expect(isValidTaxCode(code)).toBe(isValid)
})

test.each([
  ['UA213223130000026007233566001', true],
  ['UA213223130000026007233566002', false],
  ['ua213223130000026007233566001', false],
  ['', false],
])('IBAN %s is valid: %s', (iban, isValid) => {
  expect(isValidIban(iban)).toBe(isValid)
})
