import type { SyncState } from '@/core/sync'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { refuse, route } from '../core/route'
import type { Seed } from '../core/seed'
import { chooseDelivery } from '../demo/deliveries'
import { codesOf, firstPayment } from '../demo/marketplaces'
import { hasRozetkaReceipt } from '../demo/orders'
import { clientOf, makeBuyer, pick } from '../demo/people'
import { groupBy } from '../finance/sums'
import { arriveOrder, type OrderFacts } from '../orders/orderFacts'
import { orderIndex } from '../orders/orderIndex'
import { cardPrice, soldCard } from '../stock/cardFacts'
import { receivingShop, unheardText } from './cabinets'
import { buyersOf, runningFirstSyncs } from './firstSync'
import { ENTITIES, endOf, isOver, type SyncFacts, startSync, syncRefusal } from './syncFacts'

/** So many orders are looked at for one whose goods are still there. */
const MOST_TRIES = 60
/** Orders like those of before, some from buyers who come back: where nobody has ever bought, none come. */
function bringOrders(store: Store, id: SyncFacts['id'], now: Date) {
  const synced = orderIndex(store).newestFirst.filter(
    ({ marketplace }) => (marketplace === 'rozetka') === (id === 'rozetka'),
  )
  const cabinets = groupBy(synced, ({ shop_id, marketplace }) => `${shop_id} ${marketplace}`)
  // Of the whole history: the latest are soon copies themselves, of fewer and fewer goods.
  const known = [...cabinets.values()]
    .filter(([order]) => receivingShop(store, order) !== undefined && unheardText(store, order) === null)
    .flat()
  for (let count = 1 + Math.floor(Math.random() * 3); count > 0 && known.length > 0; count--) {
    const picked = Array.from({ length: MOST_TRIES }, () => pick(Math.random, known))
    const like = picked.find((order) => isOnSale(store, order))
    if (like) bringOne(store, like, now)
  }
}

const soldNow = (store: Store, before: Readonly<OrderFacts>) => ({
  ...before,
  shop_id: receivingShop(store, before) ?? before.shop_id,
})
/** No marketplace sells more than its card says is there. */
function isOnSale(store: Store, before: Readonly<OrderFacts>) {
  const like = soldNow(store, before)
  return like.lines.every((line) => (soldCard(store, like, line)?.qty ?? line.quantity) >= line.quantity)
}

function bringOne(store: Store, before: Readonly<OrderFacts>, now: Date) {
  const like = soldNow(store, before)
  const known = Math.random() < 0.3 ? buyersOf(store, before.shop_id) : []
  const buyer = known.length > 0 ? pick(Math.random, known) : makeBuyer(Math.random)
  const lines = like.lines.map((line) => {
    const { name, quantity, sku, channel_sku } = line
    const card = soldCard(store, like, line)
    return { name, price: card ? cardPrice(card, now).price : line.price, quantity, sku, channel_sku }
  })
  arriveOrder(
    store,
    {
      marketplace: like.marketplace,
      shop_id: like.shop_id,
      status: codesOf(like.marketplace).new[0] ?? 'pending',
      ...clientOf(buyer),
      ...chooseDelivery(Math.random, like.marketplace, buyer).order,
      payment_option_name: like.payment_option_name,
      payment_status: firstPayment(Math.random, like.payment_option_name),
      has_fiscal_external: hasRozetkaReceipt(like.marketplace, like.payment_option_name),
      lines,
    },
    now.toISOString(),
  )
}

export const bringSyncedOrders: Due = ({ store, now }) => {
  for (const sync of store.sync.all()) {
    if (sync.hasBrought || !isOver(sync, 'orders', now)) continue
    bringOrders(store, sync.id, now)
    store.sync.put({ ...sync, hasBrought: true })
  }
}

function startSyncs(store: Store, ids: readonly SyncFacts['id'][], now: Date) {
  const refusal = syncRefusal(store, ids)
  if (refusal) refuse(409, refusal)
  for (const id of ids) startSync(store, id, now)
  return { ok: true }
}

export default [
  route('POST /api/sync/all', { right: 'member' }, ({ store, now }) => startSyncs(store, ['general', 'rozetka'], now)),
  route('POST /api/sync/rozetka/all', { right: 'member' }, ({ store, now }) => startSyncs(store, ['rozetka'], now)),
  route('GET /api/sync/state', { right: 'member' }, ({ store, now }): SyncState => {
    const state: SyncState = { is_syncing: false, running: [] }
    for (const sync of store.sync.all()) {
      for (const entity of ENTITIES) {
        const name = sync.id === 'rozetka' ? (`rozetka_${entity}` as const) : entity
        state[name] = { last_synced_at: endOf(sync, entity, now) }
        if (!isOver(sync, entity, now)) state.running?.push({ entity: name })
      }
    }
    state.running?.push(...runningFirstSyncs(store))
    return { ...state, is_syncing: state.running?.length !== 0 }
  }),
]

export const syncSeed: Seed = {
  name: 'sync',
  version: 1,
  accounts: ['owner', 'demo'],
  run: ({ store, ago }) => {
    const before = { products: null, orders: null }
    for (const id of ['general', 'rozetka'] as const)
      store.sync.put({ id, started_at: ago(0.02), before, hasBrought: true })
  },
}
