import { expect, test } from 'vitest'
import { fieldsAfter, NO_FIELDS } from './sale'

test('what is typed while a sale is on its way belongs to the next one', () => {
  const sold = { discount: '10%', phone: '0671234567', received: '500' }
  expect(fieldsAfter(sold, sold)).toEqual(NO_FIELDS)
  expect(fieldsAfter(sold, { ...sold, phone: '0509876543' })).toEqual({ ...NO_FIELDS, phone: '0509876543' })
})
