import { expect, test } from 'vitest'
import { isSumForgotten } from './orderDraft'

test.each([
  ['dropper', '', '', true],
  ['dropper', '≈500', ' ', true],
  ['dropper', '0', '', false],
  ['dropper', '', '20451234567890', false],
  ['seller', '', '', false],
] as const)(
  'where the %s ships, the sum "%s" with the waybill "%s" is asked about: %s',
  (mode, cod_amount, manual_ttn, isAsked) => expect(isSumForgotten(mode, { cod_amount, manual_ttn })).toBe(isAsked),
)
