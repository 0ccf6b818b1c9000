import { expect, test } from 'vitest'
import type { OrderLineRecord } from '../order'
import { asQuantity, changedQuantities, quantityNote, startQuantities } from './quantities'

test.each([
  ['0', 1],
  ['', 1],
  ['1500', 999],
  ['12.7', 12],
  ['-3', 1],
])('"%s" is taken as %i', (typed, quantity) => expect(asQuantity(typed)).toBe(quantity))

test('only lines that Rozetka knows can change; only those that did are sent', () => {
  const lines = [
    { purchase_id: 11, quantity: 2 },
    { purchase_id: 12, quantity: 0 },
    { purchase_id: null, quantity: 5 },
  ] as OrderLineRecord[]
  const start = startQuantities(lines) ?? {}
  expect(start).toEqual({ 11: 2, 12: 1 })
  expect(changedQuantities(start, { ...start, 12: 3 })).toEqual([{ purchase_id: 12, quantity: 3 }])
  expect(startQuantities(lines.slice(2))).toBeNull()
})

test('where it can only be changed in the cabinet, the note names it', () => {
  expect(quantityNote('kasta')).toBe(
    'Kasta не дає змінювати товари замовлення через API. Змініть кількість у кабінеті Kasta, а тут натисніть «Оновити з маркетплейсу».',
  )
  expect(quantityNote('prom')).toContain('«Оновити з Prom»')
})
