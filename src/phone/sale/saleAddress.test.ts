/*
 * Checks which address wins when a chosen place and typed words compete; null is expected where a
 * place was begun but neither completed nor replaced by words.
 */
import { expect, test } from 'vitest'
import { saleAddress } from './saleAddress'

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
