import { expect, test } from 'vitest'
import { saleAddress, salePlace } from './saleAddress'

const city = { ref: 'a', name: 'Львів' }
const branch = { ref: 'b', name: 'Відділення №5' }

test.each([
  [{ city, branch }, 'Київ, 3', 'Львів, Відділення №5'],
  [{ city }, ' Київ, 3 ', 'Київ, 3'],
  [{}, 'Київ, 3', 'Київ, 3'],
  [{}, '', ''],
  [{ city }, ' ', null],
  [{ cityText: 'Льв' }, '', null],
])('%j with the words %j: %s', (chosen, inWords, address) => {
  expect(saleAddress({ city: null, branch: null, cityText: '', ...chosen }, inWords)).toBe(address)
})

test('a branch goes with its references, and never without its town', () => {
  expect(salePlace({ city, branch })).toEqual({
    city_ref: 'a',
    city_name: 'Львів',
    warehouse_ref: 'b',
    warehouse_name: 'Відділення №5',
  })
  expect(salePlace({ city, branch: null })).toBeUndefined()
})
