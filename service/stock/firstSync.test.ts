import { expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { clock } from '../core/clock'
import { later } from '../core/days'
import { type Store, storeOf } from '../core/facts'
import { sumOf } from '../core/money'
import { GOODS } from '../demo/goods'
import { arriveOrder, changeQuantities, changeStatus } from '../orders/orderFacts'
import { bringFirstSyncs, runningFirstSyncs } from '../shops/firstSync'
import { WORKING_KEYS } from '../shops/seed'
import { withSecrets } from '../shops/shopFacts'
import { startTestService } from '../testService'
import { leaveToSupplier } from './purchases'
import { tellListed } from './stockFacts'
import { chooseStockMode } from './stockMode'
import { isToSend, piecesToSend } from './toSend'

const { records } = startTestService()

/** Of Epicentr, two minutes ago: all that it brings is due. */
function startSync(store: Store, shop_id: number, known = { orders: 0, products: 0 }) {
  const shop = store.shop.get(shop_id) ?? expect.fail()
  store.shop.put(withSecrets(shop, { epicentr_api_token: WORKING_KEYS.epicentr_api_token }))
  const started_at = later(clock.now(), -120_000)
  store.firstSync.put({ id: `${shop_id} epicentr`, shop_id, marketplace: 'epicentr', started_at, ...known })
}

test('of the history that a first sync brings only what is still to be sent leaves a stock that was counted before', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const now = clock.now()
    const rows = () => store.stock.all().filter(({ id }) => !store.kit.get(id))
    const onSale = () => sumOf(rows(), ({ qty }) => qty ?? 0)
    const onShelf = () => new Map(rows().map(({ id, qty }) => [id, qty && qty + piecesToSend(store, id)]))
    const [before, free, orders] = [onShelf(), onSale(), store.order.all().length]
    startSync(store, 2)
    bringFirstSyncs({ store, now, at: now.toISOString() } as Parameters<typeof bringFirstSyncs>[0])
    expect(store.order.all().length).toBeGreaterThan(orders)
    expect(onShelf()).toEqual(before)
    expect(onSale()).toBeLessThan(free)
  })
})

test('what a first sync brings to be sent is owed of goods that a price list tells', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.demo)
    const now = clock.now()
    const tiedAt = later(now, -3_600_000)
    chooseStockMode(store, true, tiedAt)
    for (const { id } of store.stock.all()) {
      leaveToSupplier(store, store.stock.get(id) ?? expect.fail(), tiedAt)
      tellListed(store, store.stock.get(id) ?? expect.fail(), 30, tiedAt)
    }
    const own = () => sumOf(store.stock.all(), ({ qty }) => qty ?? 0)
    const before = own()
    startSync(store, 1)
    bringFirstSyncs({ store, now, at: now.toISOString() } as Parameters<typeof bringFirstSyncs>[0])
    const waiting = store.order.where('marketplace', 'epicentr').filter(isToSend)
    expect(waiting).not.toEqual([])
    expect(before - own()).toBe(
      sumOf(
        waiting.flatMap(({ lines }) => lines),
        ({ quantity }) => quantity,
      ),
    )
  })
})

test('a first sync that an earlier version has ended brings no older orders', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const now = clock.now()
    const before = store.order.all()
    startSync(store, 2, { orders: 140, products: GOODS.length })
    bringFirstSyncs({ store, now, at: now.toISOString() } as Parameters<typeof bringFirstSyncs>[0])
    expect(store.order.all()).toBe(before)
    expect(runningFirstSyncs(store)).toEqual([])
  })
})

test('rules choose no other ФОП for what was sent before they could', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const now = clock.now()
    const rule = { marketplace: 'epicentr', delivery: '', payment: '', category: '' } as const
    store.fopRule.put({ ...rule, id: store.fopRule.nextId(), shop_id: 2, position: 0 })
    startSync(store, 3)
    bringFirstSyncs({ store, now, at: now.toISOString() } as Parameters<typeof bringFirstSyncs>[0])
    const loaded = store.order.all().filter(({ shop_id, marketplace }) => shop_id === 3 && marketplace === 'epicentr')
    const routed = (isSent: boolean) =>
      new Set(loaded.filter(({ ttn }) => Boolean(ttn) === isSent).map((one) => one.fulfill_shop_id))
    expect(routed(true)).toEqual(new Set([null]))
    expect(routed(false)).toContain(2)
  })
})

test('an order that a first sync brought has all its pieces on the shelf, and gives them back, also those that were added later', () => {
  records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    const at = clock.now().toISOString()
    const sku = store.stock.all().find(({ qty, is_hidden }) => (qty ?? 0) > 5 && !is_hidden)?.id ?? expect.fail()
    const held = () => store.stock.get(sku)?.qty
    const [before, waiting] = [held() ?? 0, piecesToSend(store, sku)]
    const toSend = () => piecesToSend(store, sku) - waiting
    const lines = [{ sku, name: sku, price: 100, quantity: 1, purchase_id: 7 }]
    const sold = { marketplace: 'rozetka', shop_id: 1, status: 26, loaded_at: at, lines }
    const order = arriveOrder(store, sold, later(at, -60_000))
    const raised = changeQuantities(store, order, new Map([[7, 2]]), later(at, 60_000))
    // Whoever counts the shelf finds both.
    expect([held(), toSend()]).toEqual([before - 1, 2])
    changeStatus(store, raised, 18, later(at, 120_000))
    expect([held(), toSend()]).toEqual([before + 1, 0])
  })
})
