import { expect, test } from 'vitest'
import type { Store } from '../core/facts'
import type { OrderFacts } from './orderFacts'
import { findOrder } from './orderIndex'

const order = (id: number, order_id: string, marketplace: string) =>
  ({ id, order_id, marketplace, date_created: `2026-01-0${id}` }) as OrderFacts
const ORDERS = [order(1, '900', 'prom'), order(2, '1', 'rozetka'), order(3, '900', 'kasta')]
const store = {
  order: {
    get: (id: number) => ORDERS.find((one) => one.id === id),
    where: (field: 'order_id', value: string) => ORDERS.filter((one) => one[field] === value),
  },
}

test.each([
  ['1', undefined, 1],
  ['1', 'prom', 1],
  ['1', 'rozetka', 2],
  ['900', undefined, 3],
  ['900', 'prom', 1],
  ['900', 'telegram', 3],
  ['5', 'prom', undefined],
])('%s of %s', (key, marketplace, found) =>
  expect(findOrder(store as unknown as Store, key, marketplace)?.id).toBe(found),
)
