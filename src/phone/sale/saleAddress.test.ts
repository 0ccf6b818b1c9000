import { expect, test } from 'vitest'
import { saleAddress } from './saleAddress'

const city = { ref: 'a', name: 'Львів' }
const branch = { ref: 'b', name: 'Відділення №5' }
const INCOMPLETE = 'Адреса неповна'

test.each([
  [{ city, branch }, 'Київ, 3', 'Львів, Відділення №5'],
  [{ city }, ' Київ, 3 ', 'Київ, 3'],
  [{}, 'Київ, 3', 'Київ, 3'],
  [{}, '', ''],
  [{ city }, ' ', INCOMPLETE],
  [{ cityText: 'Льв' }, '', INCOMPLETE],
])('%j with the words %j: %s', (chosen, inWords, address) => {
  const read = () => saleAddress({ city: null, branch: null, cityText: '', ...chosen }, inWords)
  if (address === INCOMPLETE) expect(read).toThrow(INCOMPLETE)
  else expect(read()).toBe(address)
})
