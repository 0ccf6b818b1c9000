import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { type Store, storeOf } from '../core/facts'
import { arriveOrder, deleteOrder } from '../orders/orderFacts'
import { startTestService } from '../testService'
import { cardsOf } from './cardFacts'

const { records, askAs } = startTestService()
const inStore = <Result>(work: (store: Store, at: string) => Result) =>
  records.change((open) => work(storeOf(open, DEMO_ACCOUNTS.owner), clock.now().toISOString()))
const sell = (store: Store, sku: string, quantity: number, at: string, marketplace = 'pos') =>
  arriveOrder(store, { marketplace, shop_id: 1, status: 'paid', lines: [{ sku, name: sku, price: 10, quantity }] }, at)

test('the till stops at 0, and a return brings back what was taken', () => {
  inStore((store, at) => {
    const had = store.stock.get('TK-450')?.qty ?? expect.fail()
    const order = sell(store, 'TK-450', had + 5, at)
    expect(store.stock.get('TK-450')?.qty).toBe(0)
    expect(
      cardsOf(store, 'TK-450')
        .map(({ qty }) => qty ?? 0)
        .every((qty) => qty >= 0),
    ).toBe(true)
    deleteOrder(store, order, at)
    expect(store.stock.get('TK-450')?.qty).toBe(had)
  })
})
test('a hidden own product is counted', () => {
  inStore((store, at) => {
    const row =
      store.stock
        .all()
        .find(
          ({ id, qty }) => (qty ?? 0) > 3 && cardsOf(store, id).every(({ marketplace }) => marketplace === 'manual'),
        ) ?? expect.fail()
    store.stock.put({ ...row, is_hidden: true })
    sell(store, row.id, 2, at)
    expect(store.stock.get(row.id)?.qty).toBe((row.qty ?? 0) - 2)
  })
})
test('an order that was cancelled after its waybill waits for no parcel', async () => {
  const ask = askAs('owner')
  const waiting = async (): Promise<number[]> =>
    (await ask('GET /api/orders/list?delivery_status=created&days=all&limit=200')).body.items.map(
      ({ id }: { id: number }) => id,
    )
  const { id } = inStore((store, at) =>
    arriveOrder(
      store,
      {
        marketplace: 'prom',
        shop_id: 1,
        status: 'received',
        phone: '+380671112233',
        client_first_name: 'Олена',
        client_last_name: 'Ткач',
        delivery_provider: 'Нова Пошта',
        delivery_address: 'Київ, відділення №2',
        lines: [{ sku: 'TK-450', name: 'Т', price: 500, quantity: 1 }],
      },
      at,
    ),
  )
  await ask(`POST /api/orders/${id}/np-auto`)
  expect(await waiting()).toContain(id)
  await ask(`PATCH /api/orders/${id}/status`, { status: 'canceled', reason: 'duplicate' })
  expect(await waiting()).not.toContain(id)
})
