import { expect, test } from 'vitest'
import { wholePhone } from './customerFacts'

test.each([
  ['067 123-45-67', true],
  ['671234567', true],
  ['8 (067) 123 45 67', true],
  ['+380671234567, 0501112233', true],
  ['+38067123456', false],
  ['380671234', false],
  ['067123456', false],
  ['+48601234567', false],
])('the phone «%s» is whole: %s', (typed, isWhole) => {
  if (isWhole) expect(wholePhone(typed)).toBe('+380671234567')
  else expect(() => wholePhone(typed)).toThrow('повний номер')
})
