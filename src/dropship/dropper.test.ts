import { expect, test } from 'vitest'
import { deleteQuestion } from './dropper'

test.each([
  [null, true],
  ['in_transit', true],
  ['refused', true],
  ['delivered', false],
] as const)(
  'before an order whose parcel is %s is deleted, its goods are promised back: %s',
  (delivery_state, isPromised) =>
    expect(deleteQuestion({ id: 37, recipient_name: 'Ткач', delivery_state }).includes('повернеться')).toBe(isPromised),
)
