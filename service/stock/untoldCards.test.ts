import { expect, test } from 'vitest'
import { clock } from '../core/clock'
import { HOUR, MINUTE } from '../core/days'
import { commonOf } from '../core/facts'
import { startTestService } from '../testService'
import { cardsOf } from './cardFacts'
import { addCard } from './cardLinks'

const { records, askAs, inStore } = startTestService()
const ask = askAs('owner')
const alerts = () =>
  records.change((open) =>
    commonOf(open)
      .letter.where('to', '777')
      .filter(({ text }) => text.includes('Не приймають нових залишків')),
  )
async function after(ms: number) {
  clock.setAhead(clock.ahead() + ms)
  await ask('GET /api/shops')
}

test.each([true, false])('a marketplace that was down hears of a sale later (shared stock: %s)', async (enable) => {
  await ask('PATCH /api/me/telegram', { telegram_chat_id: '777' })
  await ask('POST /api/master-stock/sync-confirm', { enable })
  const sku = `LAST-PIECE-${enable}`
  inStore((store, at) => addCard(store, { shop_id: 1, marketplace: 'prom', sku, name: sku, price: 10, qty: 1 }, at))
  const shown = () => inStore((store) => cardsOf(store, sku).map(({ qty }) => qty))
  await ask('PUT /api/product-dims', { sku, ttn_name: 'refused' })

  const items = [{ sku, qty: 1, price: 10 }]
  const sale = await ask('POST /api/manual/orders', { shop_id: 1, pos: true, instant: true, items })
  expect([sale.body.untold_places, shown()]).toEqual([['Prom'], [1]])
  const before = alerts().length
  await after(30 * MINUTE)
  expect(alerts().length).toBe(before)
  for (let hour = 0; hour < 30; hour++) await after(HOUR)
  // Once when it began, once on the next day.
  expect(alerts().length).toBe(before + 2)

  await ask('PUT /api/product-dims', { sku, ttn_name: null })
  await after(11 * MINUTE)
  expect(shown()).toEqual([0])
  await after(25 * HOUR)
  expect(alerts().length).toBe(before + 2)
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})

test('a marketplace that has refused the number of a shared stock hears nothing of it once that is off again', async () => {
  await ask('POST /api/master-stock/sync-confirm', { enable: false })
  const sku = 'NEVER-SHARED'
  for (const [marketplace, qty] of [['prom', 20] as const, ['rozetka', 3] as const])
    inStore((store, at) => addCard(store, { shop_id: 1, marketplace, sku, name: sku, price: 10, qty }, at))
  await ask('PUT /api/product-dims', { sku, ttn_name: 'refused' })
  for (const enable of [true, false]) await ask('POST /api/master-stock/sync-confirm', { enable })
  await ask('PUT /api/product-dims', { sku, ttn_name: null })
  await after(11 * MINUTE)
  expect(inStore((store) => cardsOf(store, sku).map(({ qty }) => qty))).toEqual([20, 3])
  await ask('POST /api/master-stock/sync-confirm', { enable: true })
})
