import { expect, test } from 'vitest'
import { BLANK_RECEIPT_LINE, readReceiptForm } from './accounting'

const whole = { ...BLANK_RECEIPT_LINE, sku: 'CUP-1', qty: '2', price: '80' }
const read = (...lines: (typeof whole)[]) =>
  readReceiptForm({ supplier: 'Гончар', docNo: '', docDate: '', delivery: '', lines })

test('a line without goods never goes missing from stock and debt unsaid', () => {
  expect(read(whole, BLANK_RECEIPT_LINE)).toMatchObject({ lines: [{ sku: 'CUP-1', qty: 2, unit_cost: 80 }] })
  expect(read(whole, { ...BLANK_RECEIPT_LINE, qty: '5' })).toBe('Рядок 2: вкажіть товар або приберіть рядок')
})
