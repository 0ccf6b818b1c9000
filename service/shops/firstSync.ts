import { CONNECTED_KEYS, type ConnectedKey, hasMarketplace } from '@/core/vocab/channels'
import { type Due, progressOf } from '../core/due'
import { emit, replaying } from '../core/events'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { usualFate } from '../demo/fates'
import { GOODS, goodPicture } from '../demo/goods'
import { OrderReplay } from '../demo/orders'
import { type DemoBuyer, makeBuyer, type Random } from '../demo/people'
import { commissionOf } from '../orders/commissions'
import { routeByRules, takeUnsent } from '../orders/orderFacts'
import { numberOrders } from '../orders/orderNumbers'
import type { ListingFacts } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { askForStockMode, followHeard, keepOwnStock } from '../stock/stockMode'
import { printOf, SITES, sourceOf } from './cabinets'
import { isSynced, type ShopFacts, shopRecord } from './shopFacts'
import { endFirstSync } from './syncFacts'

/** The first load of a marketplace's orders and products, from the moment it was connected. */
interface FirstSyncFacts {
  id: string
  shop_id: number
  marketplace: ConnectedKey
  started_at: string
  orders: number
  products: number
  /** The shop that had this cabinet or site before. */
  moved_from?: number
}
declare module '../core/facts' {
  interface Facts {
    firstSync: FirstSyncFacts
  }
}
declare module '../core/events' {
  interface Events {
    /** The first load of a marketplace has ended. */
    'shop.loaded': { shop_id: number; marketplace: ConnectedKey }
  }
}

const ORDERS = 300
const PRODUCTS = GOODS.length
/** So many had come where an earlier version has ended the load: its shop is not to get older ones a year later. */
const EARLIER_ORDERS = 140
const isEnded = ({ orders, products }: FirstSyncFacts) =>
  products === PRODUCTS && (orders === ORDERS || orders === EARLIER_ORDERS)
/** One whose marketplace has been disconnected meanwhile goes on once it is connected again. */
const runningSyncs = (store: Store) =>
  store.firstSync.all().filter((sync) => !isEnded(sync) && isSynced(store.shop.get(sync.shop_id), sync.marketplace))
/** From the connection to the first arrival, and to the last one, in ms. */
const TIMES = { products: [2_000, 40_000], orders: [4_000, 60_000] } as const

/** Its orders would come twice. */
function refuseTwice(store: Store, shop: ShopFacts, marketplace: ConnectedKey, source: string) {
  const other = store.shop.all().find((one) => one.id !== shop.id && sourceOf(one, marketplace) === source)
  const what = SITES[marketplace] ? 'Цей сайт' : 'Цей ключ'
  if (other) refuse(409, `${what} уже підключено у «${other.name}»: спершу відключіть його там`)
}

/**
 * A shop's marketplaces and sites may be others by now. The stock counts what is heard of; each that is new starts its
 * first load, and one that was here before brings nothing anew. One that has moved from another ФОП leaves its past there.
 */
export function followConnections(store: Store, before: ShopFacts | null, shop: ShopFacts, now: Date) {
  const isChanged = ({ marketplace }: ListingFacts) =>
    isSynced(before ?? undefined, marketplace) !== isSynced(shop, marketplace)
  followHeard(store, store.listing.where('shop_id', shop.id).filter(isChanged), now.toISOString())
  const others = store.shop.all().filter(({ id }) => id !== shop.id)
  const connectedWith = (one: ShopFacts | null) =>
    [one ?? undefined, ...others].flatMap((any) => CONNECTED_KEYS.filter((key) => isSynced(any, key))).length
  const isSecond = connectedWith(before) < 2 && connectedWith(shop) >= 2
  if (hasMarketplace(shopRecord(shop))) askForStockMode(store, isSecond, now.toISOString())
  else if (!before && store.shop.all().length === 1) keepOwnStock(store, now.toISOString())
  const had = before && shopRecord(before)
  const has = shopRecord(shop)
  for (const marketplace of CONNECTED_KEYS) {
    const [former, source] = [sourceOf(before, marketplace), sourceOf(shop, marketplace)]
    if (former === source) continue
    const print = former && printOf(marketplace, former)
    if (print && !store.formerSource.get(print)) store.formerSource.put({ id: print, shop_id: shop.id })
    if (source) refuseTwice(store, shop, marketplace, source)
    const id = `${shop.id} ${marketplace}`
    if (!has[`has_${marketplace}`] || had?.[`has_${marketplace}`] || store.firstSync.get(id)) continue
    if (store.order.all().some((order) => order.shop_id === shop.id && order.marketplace === marketplace)) continue
    const started_at = now.toISOString()
    const moved_from = source === null ? undefined : store.formerSource.get(printOf(marketplace, source))?.shop_id
    const orders = moved_from === undefined ? 0 : ORDERS
    store.firstSync.put({ id, shop_id: shop.id, marketplace, started_at, orders, products: 0, moved_from })
  }
}

function dueBy(now: Date, { started_at }: FirstSyncFacts, kind: keyof typeof TIMES, all: number): number {
  const [first, last] = TIMES[kind]
  return progressOf(started_at, now, last, first).countOf(all)
}

export const bringFirstSyncs: Due = ({ store, now }) => {
  for (const sync of runningSyncs(store)) {
    const orders = Math.max(sync.orders, dueBy(now, sync, 'orders', ORDERS))
    const products = dueBy(now, sync, 'products', PRODUCTS)
    if (orders <= sync.orders && products <= sync.products) continue
    replaying(store, () => {
      bringProducts(store, sync, products, now)
      if (orders > sync.orders) bringOrders(store, sync, orders, now)
    })
    store.firstSync.put({ ...sync, orders, products })
    if (orders === ORDERS && sync.orders < ORDERS) numberOrders(store)
    if (orders < ORDERS || products < PRODUCTS) continue
    // The first orders have come before their goods, whose category tells what the marketplace keeps.
    for (const order of store.order.all())
      if (order.shop_id === sync.shop_id && order.marketplace === sync.marketplace)
        store.order.put({ ...order, commission: commissionOf(store, order.marketplace, order.lines).commission })
    replaying(store, () => takeUnsent(store, now.toISOString(), sync))
    endFirstSync(store, sync.marketplace === 'rozetka' ? 'rozetka' : 'general', now)
    emit(store, 'shop.loaded', { shop_id: sync.shop_id, marketplace: sync.marketplace }, now.toISOString())
  }
}

/** A cabinet that has moved has the cards of before, with their prices of today. */
function bringProducts(store: Store, sync: FirstSyncFacts, due: number, now: Date) {
  const { moved_from, marketplace, shop_id } = sync
  const held = moved_from === undefined ? [] : store.listing.where('shop_id', moved_from)
  const cards = held.filter((one) => one.marketplace === marketplace)
  const placeOf = (count: number) => Math.ceil((cards.length * count) / PRODUCTS)
  for (const card of cards.slice(placeOf(sync.products), placeOf(due))) {
    const { product_id: _, had: _had, held: _held, ...known } = card
    const moved = addCard(store, { ...known, shop_id }, now.toISOString())
    // Nobody can change the prices of the former card any more.
    const rivalry = store.rivalry.get(card.id)
    if (!rivalry) continue
    store.rivalry.put({ ...rivalry, id: moved.id })
    store.rivalry.remove(card.id)
  }
  if (cards.length === 0) for (let place = sync.products; place < due; place++) bringProduct(store, sync, place, now)
}

function bringProduct(store: Store, { shop_id, marketplace }: FirstSyncFacts, place: number, now: Date) {
  const good = GOODS[place]
  if (!good) return
  const { sku, name, price, category, kg } = good
  const image_url = goodPicture(sku)
  const qty = 3 + ((place * 7) % 38)
  const product_id = shop_id * 1_000_000 + CONNECTED_KEYS.indexOf(marketplace) * 10_000 + place + 1
  const card = { shop_id, marketplace, product_id, sku, name, image_url, price, qty }
  addCard(store, card, now.toISOString(), { category, weight_kg: kg })
}

/** Whoever buys again may want it sent elsewhere. */
export const buyersOf = (store: Store, shop_id: number): DemoBuyer[] =>
  store.order.all().flatMap((order) => {
    if (order.shop_id !== shop_id || !order.phone) return []
    const { client_first_name: first_name, client_last_name: last_name, phone, email } = order
    return { ...makeBuyer(Math.random), first_name, last_name, phone, email }
  })

/** The latest orders come first, the history after them. */
function bringOrders(store: Store, { shop_id, marketplace, orders: known }: FirstSyncFacts, due: number, now: Date) {
  const random: Random = Math.random
  const replay = new OrderReplay(random, now, {
    marketplace,
    shop_id,
    isTaken: (id) => store.order.get(id) !== undefined,
    buyers: buyersOf(store, shop_id),
  })
  for (let place = known; place < due; place++) {
    const daysAgo = 0.1 + 365 * (place / ORDERS) ** 1.7
    replay.add(daysAgo, place < 8 ? (place % 2 ? 'waits' : 'unaccepted') : usualFate(random))
  }
  replay.run(store)
  routeByRules(store, now)
}

/** First loads under way, as the state of the synchronisation names them. */
export function runningFirstSyncs(store: Store): { entity: 'orders' | 'products' }[] {
  const syncs = runningSyncs(store)
  return [
    ...(syncs.some((sync) => sync.orders < ORDERS) ? [{ entity: 'orders' as const }] : []),
    ...(syncs.some((sync) => sync.products < PRODUCTS) ? [{ entity: 'products' as const }] : []),
  ]
}
