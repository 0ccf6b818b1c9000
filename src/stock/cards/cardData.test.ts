/*
 * Checks that three shop-bound requests carry the card's own shop id in the X-Active-Shop-Id
 * header, even when another shop is stored as chosen.
 */
import { expect, test, vi } from 'vitest'
import { sendPrice } from '@/products/pricingData'
import { importKastaProducts } from '@/shops/shopsData'
import { saveKastaPrices } from './cardData'

const card = { shop_id: 3, product_id: 70 }

test.each([
  ['products/70/kasta-price', () => saveKastaPrices(card, { new_price: 5, old_price: null, promo_new_price: null })],
  ['products/70/price', () => sendPrice(card, { price: 5 })],
  ['sync/kasta/products', () => importKastaProducts(card.shop_id)],
])('%s is asked for the ФОП that is meant, whichever is chosen', async (address, save) => {
  const send = vi.fn(async (_address: string, _init: RequestInit) => Response.json({}))
  vi.stubGlobal('window', {})
  // Every stored value reads '1', while the card belongs to shop 3, so a fallback to the stored
  // shop would show up.
  vi.stubGlobal('localStorage', { getItem: () => '1' })
  vi.stubGlobal('fetch', send)
  await save()
  // The fallback keeps destructuring from throwing when fetch was not called; the comparison below
  // then fails instead.
  const [sentTo, { headers }] = send.mock.calls[0] ?? ['', {}]
  expect([sentTo, new Headers(headers).get('X-Active-Shop-Id')]).toEqual([`/api/${address}`, '3'])
})
