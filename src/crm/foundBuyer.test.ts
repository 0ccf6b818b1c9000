import { expect, test } from 'vitest'
import { firstPhone, isBuyerMeant } from './foundBuyer'

const found = { name: 'Олена Ковальчук', phone: '+380 67 123 45 67' }

test.each([
  [{ phone: '0671234567', name: 'Олена' }, true],
  [{ phone: '+380', name: 'Олена Ковальчук' }, false],
  [{ phone: '', name: 'Ковальчук Олена' }, true],
  [{ phone: '', name: 'Олена' }, false],
])('the buyer that was found is the one of %j: %s', (asked, isMeant) => {
  expect(isBuyerMeant(found, asked)).toBe(isMeant)
})

test('a record without phone and name is taken for the one that was asked for', () => {
  expect(isBuyerMeant({ phone: null }, { phone: '0671234567' })).toBe(true)
})

test.each([
  ['067 123-45-67, 050 111-22-33', '+380671234567'],
  ['067 123-45-67', '067 123-45-67'],
])('the buyer of an order with «%s» is looked for by %s', (phone, asked) => {
  expect(firstPhone(phone)).toBe(asked)
})
