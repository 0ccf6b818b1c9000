/*
 * Imitates the syncs with marketplaces by the clock alone. Starting one only stores its time, and
 * whether it is running or when it ended is worked out from that at each question. Nothing happens
 * in the background: new orders come in when the state is read after a sync is over, and a flag in
 * its record keeps them from coming twice. Rozetka has a record of its own, and the other
 * marketplaces share one.
 */
import type { SyncState } from '@/core/sync'
import { byNovaPoshta } from './demo/deliveries'
import { codesOf } from './demo/marketplaces'
import { clientOf, makeBuyer, pick } from './demo/people'
import type { Store } from './facts'
import { arriveOrder, type OrderFacts } from './orderFacts'
import { route } from './route'
import type { Seed } from './seed'
import { runningFirstSyncs } from './shopsSync'

type Entity = 'products' | 'orders'
/** How long each kind of work takes, from the start of the sync. */
const LASTS: Record<Entity, number> = { products: 4_000, orders: 10_000 }
const ENTITIES = Object.keys(LASTS) as Entity[]

/** The last sync of Rozetka, and that of every other marketplace. */
interface SyncFacts {
  id: 'general' | 'rozetka'
  started_at: string
  /** When the sync before it ended. */
  before: Record<Entity, string | null>
  /**
   * Whether the orders of this sync have been dealt with. It is also set where none are to come.
   */
  hasBrought: boolean
}
declare module './facts' {
  interface Facts {
    sync: SyncFacts
  }
}

const isOver = ({ started_at }: SyncFacts, entity: Entity, now: Date) =>
  now.getTime() - Date.parse(started_at) >= LASTS[entity]
/**
 * As orders take longest, a sync runs for ten seconds in all.
 */
const isRunning = (sync: SyncFacts, now: Date) => ENTITIES.some((entity) => !isOver(sync, entity, now))

/**
 * For a sync started at 12:00:00 and asked about at 12:00:06, products ended at 12:00:04, while
 * orders still show the end of the sync before.
 */
const endOf = (sync: SyncFacts, entity: Entity, now: Date) =>
  isOver(sync, entity, now) ? new Date(Date.parse(sync.started_at) + LASTS[entity]).toISOString() : sync.before[entity]

function start(store: Store, id: SyncFacts['id'], now: Date) {
  const last = store.sync.get(id)
  // A second start during a sync changes nothing, so repeated requests cannot put off its end.
  if (last && isRunning(last, now)) return
  // The last sync is over at this point, so both of its ends are known and move into `before`. On
  // the very first sync they are null.
  store.sync.put({
    id,
    started_at: now.toISOString(),
    before: {
      products: last ? endOf(last, 'products', now) : null,
      orders: last ? endOf(last, 'orders', now) : null,
    },
    hasBrought: false,
  })
}

/** A marketplace's first load has ended: from now on its usual syncs go on. */
export function endFirstSync(store: Store, id: SyncFacts['id'], now: Date) {
  // A marketplace that already has a sync record keeps it, with its times.
  if (store.sync.get(id)) return
  // The start is set back by ten seconds so that orders end exactly now, and products six seconds
  // earlier.
  const started_at = new Date(now.getTime() - LASTS.orders).toISOString()
  store.sync.put({ id, started_at, before: { products: null, orders: null }, hasBrought: true })
}

const NOT_SYNCED = new Set(['manual', 'pos'])

/** Orders like the latest ones, from new buyers: where nobody has ever bought, none come. */
function bringOrders(store: Store, id: SyncFacts['id'], now: Date, isNumbered: boolean) {
  // The two comparisons must agree: Rozetka's sync copies only Rozetka orders, the general one
  // only the others. Dates are compared as text, newest first, so they need one sortable format.
  const latest = store.order
    .all()
    .filter(({ marketplace }) => !NOT_SYNCED.has(marketplace) && (marketplace === 'rozetka') === (id === 'rozetka'))
    .sort((one, other) => other.date_created.localeCompare(one.date_created))
    .slice(0, 60)
  if (latest.length === 0) return
  // One to three orders: a random 0.5 gives 1 + 1 = 2.
  for (let count = 1 + Math.floor(Math.random() * 3); count > 0; count--)
    bringOne(store, pick(Math.random, latest), now, isNumbered)
}

function bringOne(store: Store, like: Readonly<OrderFacts>, now: Date, isNumbered: boolean) {
  const buyer = makeBuyer(Math.random)
  // Only these fields are copied, so whatever else the old order's lines have gathered stays
  // behind.
  const lines = like.lines.map(({ name, price, quantity, sku, channel_sku, product_id }) => {
    return { name, price, quantity, sku, channel_sku, product_id }
  })
  // Shop, goods and payment come from the old order; buyer and delivery are new. The status is the
  // marketplace's first code for new orders, or `pending` where it has none.
  arriveOrder(
    store,
    {
      marketplace: like.marketplace,
      shop_id: like.shop_id,
      status: codesOf(like.marketplace).new[0] ?? 'pending',
      ...clientOf(buyer),
      ...byNovaPoshta(Math.random, buyer).order,
      payment_option_name: like.payment_option_name,
      lines,
    },
    now.toISOString(),
    isNumbered,
  )
}

export default [
  route('POST /api/sync/all', ({ store, now }) => {
    // The two are started apart, so one that is still running does not hold back the other.
    start(store, 'general', now)
    start(store, 'rozetka', now)
    return { ok: true }
  }),
  route('POST /api/sync/rozetka/all', ({ store, now }) => {
    start(store, 'rozetka', now)
    return { ok: true }
  }),
  route('GET /api/sync/state', ({ store, common, user, now }): SyncState => {
    const state: SyncState = { is_syncing: false, running: [] }
    for (const sync of store.sync.all()) {
      // This read changes the store. The flag is set even when no order could be brought, so the
      // next read does not try again.
      if (!sync.hasBrought && isOver(sync, 'orders', now)) {
        bringOrders(store, sync.id, now, common.account.get(user.owner)?.ui_prefs?.order_numbers === true)
        store.sync.put({ ...sync, hasBrought: true })
      }
      for (const entity of ENTITIES) {
        // The general sync keeps the bare names, and Rozetka's become `rozetka_products` and
        // `rozetka_orders`.
        const name = sync.id === 'rozetka' ? (`rozetka_${entity}` as const) : entity
        state[name] = { last_synced_at: endOf(sync, entity, now) }
        if (!isOver(sync, entity, now)) state.running?.push({ entity: name })
      }
    }
    state.running?.push(...runningFirstSyncs(store))
    // Worked out last, once the first loads are in the list too, and placed after the spread to
    // replace the initial false.
    return { ...state, is_syncing: state.running?.length !== 0 }
  }),
]

export const syncSeed: Seed = {
  name: 'sync',
  version: 1,
  accounts: ['owner', 'demo'],
  run: ({ store, ago }) => {
    const before = { products: null, orders: null }
    // With the flag already set, reading the state brings no orders until somebody starts a sync.
    for (const id of ['general', 'rozetka'] as const)
      store.sync.put({ id, started_at: ago(0.02), before, hasBrought: true })
  },
}
