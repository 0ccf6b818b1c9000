import { expect, test } from 'vitest'
import { OrderDesk } from './desk'

test('the chosen orders stand as in the list, also those that came in later or are on another page', () => {
  const desk = new OrderDesk()
  const pages = [[3, 2], [1], [4, 3, 2]]
  for (const ids of pages) desk.remember(ids.map((id) => ({ id, shop_id: 1, marketplace: 'prom' })))
  desk.selected.set([1, 2, 3, 4])
  expect(desk.selectedOrders().map(({ id }) => id)).toEqual([4, 3, 2, 1])
})
