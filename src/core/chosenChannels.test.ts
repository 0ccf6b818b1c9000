import { afterEach, expect, test, vi } from 'vitest'
import { orderListOf } from './chosenChannels'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['kasta', '["prom","kasta"]', 'kasta'],
  ['manual', '["prom","kasta"]', 'all'],
  ['manual', null, 'all'],
  ['pos', null, 'all'],
])('an order of %s, where the user has the lists %s, is found in the list "%s"', (marketplace, stored, list) => {
  vi.stubGlobal('localStorage', { getItem: () => stored })
  expect(orderListOf(marketplace)).toBe(list)
})
