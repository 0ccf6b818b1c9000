import { expect, test } from 'vitest'
import { onlyDigits, parseWhole, pickedPrice, signedAmount, signedDigits } from './typed'

test.each([
  ['12 шт', 12],
  ['1 500', 1500],
  ['1\u00a0500', 1500],
  [' -3', -3],
  ['2,9', 2],
  ['шт', null],
  ['', null],
])('%j counts as %j pieces', (text, pieces) => expect(parseWhole(text)).toBe(pieces))

test.each([
  ['12,000', '12,'],
  ['1\u00a0500,00', '1500,'],
  ['1,200.50', '1200,'],
  ['12 шт.', '12'],
  ['12,5', '12,'],
])('a count pasted as %j is %s pieces', (text, pieces) => expect(onlyDigits(text)).toBe(pieces))

test('a count and a sum keep their sign while they are typed', () => {
  expect(['-', '-1', ' -12 шт', '3-'].map(signedDigits)).toEqual(['-', '-1', '-12', '3'])
  expect(['−300', '1 200,50 грн'].map(signedAmount)).toEqual(['-300', '1200,50'])
})

test('a pick replaces the price of the pick before it, never a typed one', () => {
  const first = { price: '', ...pickedPrice({ price: '' }, '120.00') }
  expect({ ...first, ...pickedPrice(first, '80.00') }.price).toBe('80.00')
  expect({ ...first, ...pickedPrice(first, '') }.price).toBe('')
  expect(pickedPrice({ price: '99' }, '80.00')).toEqual({})
})
