import { expect, test } from 'vitest'
import { BLANK_RECEIPT_LINE, readReceiptForm } from './accounting'

const whole = { ...BLANK_RECEIPT_LINE, sku: 'CUP-1', qty: '2', price: '80' }
const FORM = { supplier: 'Гончар', docNo: '', docDate: '', delivery: '', lines: [whole] }
const read = (...lines: (typeof whole)[]) => readReceiptForm({ ...FORM, lines })

test('a line without goods never goes missing from stock and debt unsaid', () => {
  expect(read(whole, BLANK_RECEIPT_LINE)).toMatchObject({ lines: [{ sku: 'CUP-1', qty: 2, unit_cost: 80 }] })
  expect(read(whole, { ...BLANK_RECEIPT_LINE, qty: '5' })).toBe('Рядок 2: вкажіть товар або приберіть рядок')
})

test('a day that is typed although the picker does not offer it is refused', () =>
  expect(readReceiptForm({ ...FORM, docDate: '2999-01-01' })).toMatch('не може бути пізнішою'))
