import { expect, test } from 'vitest'
import { acceptedNext, cancelQuestion, offeredSteps, statusQuestion } from './finalStatus'
import type { OrderRecord } from './order'

test.each([
  ['rozetka', '37', 'Статус буде «Передоплата», і повернути в роботу Розетка вже'],
  ['rozetka', '19', 'Повернено'],
  ['rozetka', '3', undefined],
  ['epicentr', 'canceled', 'Епіцентр вже не дозволить'],
  ['epicentr', 'returned', 'Повернено'],
  ['kasta', 'Cancelled', 'Kasta вже не дозволить'],
  // It asks for a reason.
  ['prom', 'canceled', undefined],
  // They let the order back.
  ['woocommerce', 'canceled', undefined],
  ['manual', 'canceled', undefined],
  ['manual', 'returned', undefined],
])('%s, %s: what is asked before', (marketplace, status, told) => {
  expect(cancelQuestion(marketplace, status, 'замовлення #7')?.text).toEqual(told && expect.stringContaining(told))
})

test.each([
  ['epicentr', 'confirmed', 'confirmed sent canceled'],
  ['epicentr', 'new', 'new confirmed canceled'],
  ['prom', 'received', 'new confirmed sent completed canceled'],
])('%s, after %s, is offered %s', (marketplace, status, offered) => {
  const options = ['new', 'confirmed', 'sent', 'completed', 'canceled'].map((value) => ({ value, label: value }))
  expect(acceptedNext({ marketplace, status }, options).map(({ value }) => value)).toEqual(offered.split(' '))
})

test('«Повернено» is offered to an own order once its parcel is back, or is done', () => {
  const options = ['paid', 'delivered', 'canceled', 'returned'].map((value) => ({ value, label: value }))
  const offered = (status: string, category?: string) => {
    const delivery_status = category ? ({ category } as OrderRecord['delivery_status']) : null
    return acceptedNext({ marketplace: 'manual', status, delivery_status }, options).map(({ value }) => value)
  }
  expect(offered('received')).toEqual(['paid', 'delivered', 'canceled'])
  expect(offered('received', 'refused')).toEqual(['paid', 'delivered', 'canceled'])
  expect(offered('received', 'returned')).toContain('returned')
  expect(offered('delivered')).toContain('returned')
})

test('what ends an order stands apart from its steps, and under one name only once', () => {
  const options = [
    { value: '3', label: 'Готується' },
    { value: '19', label: 'Повернено' },
    { value: '85', label: 'Повернено' },
  ]
  expect(offeredSteps('rozetka', options)).toMatchObject({ steps: [options[0]], ends: [options[1]] })
})

test.each([
  ['prom', {}, 'Замовлення №7 без ТТН уже в покупця?'],
  ['prom', { ttn: '20450000000001' }, undefined],
  ['manual', {}, undefined],
])('«Виконано» of %s %o asks %s', (marketplace, change, title) => {
  const order = { marketplace, status: 'received', ttn: '', local_no: 7, payment_status: 'paid', ...change }
  expect(statusQuestion([order as OrderRecord], 'delivered')?.title).toBe(title)
})
