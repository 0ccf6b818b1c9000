/*
 * Runs NewShop against a stubbed `fetch` that answers every request with the same shop, and checks
 * which writes go out and in what order.
 */
import { expect, test, vi } from 'vitest'
import type { ShopRecord } from '@/core/shop'
import { NewShop } from './newShop'

const record = { id: 7, name: 'Мій сайт' } as ShopRecord
function listen() {
  const sent: string[] = []
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Reads come without a method and are left out, so the second test expects just the PATCH
    // although the list was read before it.
    if (init.method) sent.push(`${init.method} ${address}`)
    return Response.json({ shop: record, shops: [record] })
  })
  return sent
}

test('one shop is made, however often that is tried, and another only once it was deleted', async () => {
  const sent = listen()
  const shop = new NewShop()
  await shop.save({}, { name: 'Мій сайт' })
  shop.lookInto([record])
  await shop.save({ prom_api_token: 'token' }, {})
  shop.lookInto([])
  await shop.save({ prom_api_token: 'token' }, {})
  expect(sent).toEqual(['POST /api/shops', 'PATCH /api/shops/7', 'POST /api/shops'])
})

// Shop 7 has the name asked for and `others` is empty, so it counts as the one being made.
test('the first shop that another device has made meanwhile gets the keys, and no second one is made', async () => {
  const sent = listen()
  await new NewShop({ isFirst: true }).save({ prom_api_token: 'token' }, { name: 'Мій сайт' })
  expect(sent).toEqual(['PATCH /api/shops/7'])
})
