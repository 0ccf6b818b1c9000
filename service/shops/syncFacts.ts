import { CONNECTED_KEYS } from '@/core/vocab/channels'
import { later } from '../core/days'
import { progressOf } from '../core/due'
import type { Store } from '../core/facts'
import { endedKeyText } from './endedKeys'
import { isSynced } from './shopFacts'

type Entity = 'products' | 'orders'
/** How long each kind of work takes, from the start of the sync. */
const LASTS: Record<Entity, number> = { products: 4_000, orders: 10_000 }
export const ENTITIES = Object.keys(LASTS) as Entity[]

/** The last sync of Rozetka, and that of every other marketplace. */
export interface SyncFacts {
  id: 'general' | 'rozetka'
  started_at: string
  /** When the sync before it ended. */
  before: Record<Entity, string | null>
  hasBrought: boolean
  /** No marketplace has taken its key, so nothing is any newer. */
  is_refused?: boolean
}
declare module '../core/facts' {
  interface Facts {
    sync: SyncFacts
  }
}

export const isOver = ({ started_at }: SyncFacts, entity: Entity, now: Date) =>
  progressOf(started_at, now, LASTS[entity]).isOver
const isRunning = (sync: SyncFacts, now: Date) => ENTITIES.some((entity) => !isOver(sync, entity, now))

export function endOf({ started_at, before, is_refused }: SyncFacts, entity: Entity, now: Date) {
  const progress = progressOf(started_at, now, LASTS[entity])
  return progress.isOver && !is_refused ? progress.ends_at : before[entity]
}

export function startSync(store: Store, id: SyncFacts['id'], now: Date) {
  const last = store.sync.get(id)
  if (last && isRunning(last, now)) return
  store.sync.put({
    id,
    started_at: now.toISOString(),
    before: {
      products: last ? endOf(last, 'products', now) : null,
      orders: last ? endOf(last, 'orders', now) : null,
    },
    hasBrought: false,
    is_refused: syncRefusal(store, [id]) !== null,
  })
}
/** What the first of them says, where every marketplace that is connected refuses its key. */
export function syncRefusal(store: Store, ids: readonly SyncFacts['id'][]): string | null {
  const answers = store.shop
    .all()
    .flatMap((shop) =>
      CONNECTED_KEYS.filter((key) => ids.includes(key === 'rozetka' ? key : 'general') && isSynced(shop, key)).map(
        (key) => endedKeyText(store, shop.id, key),
      ),
    )
  return answers.every(Boolean) ? (answers[0] ?? null) : null
}

/** A marketplace's first load has ended: from now on its usual syncs go on. */
export function endFirstSync(store: Store, id: SyncFacts['id'], now: Date) {
  if (store.sync.get(id)) return
  const started_at = later(now, -LASTS.orders)
  store.sync.put({ id, started_at, before: { products: null, orders: null }, hasBrought: true })
}
