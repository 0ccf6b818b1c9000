import type { AccountFacts } from './accounts'
import { isReplaying } from './events'
import { circumstancesOf, type Store } from './facts'

/** One line of "who changed what". */
interface ActionFacts {
  id: number
  /** What was changed: "stock", "product", "order", or another kind. */
  entity: string
  /** A whole sentence in Ukrainian. */
  summary: string
  /** None for what happened by itself. */
  actor_id: number | null
  actor: string
  ts: string
  /** The ФОП that it is about: members who are kept to others don't read it. */
  shop_id?: number
}
declare module './facts' {
  interface Facts {
    action: ActionFacts
  }
}

const KEPT = 2_000

/** From here on this person is behind what the transaction does. A signed-in request has said so already. */
export function actAs(store: Store, { id, full_name, email }: Pick<AccountFacts, 'id' | 'full_name' | 'email'>) {
  circumstancesOf(store).actor = { id, name: full_name || email }
}

/** Who is behind this transaction; nobody for due work and public pages. */
export const actorOf = (store: Store) => circumstancesOf(store).actor

/** Every member reads the log, so it names no secret, cost or profit. Replayed history is nobody's action, and is left out. */
export function logAction(store: Store, entity: string, summary: string, at: string, shop_id?: number) {
  if (isReplaying(store)) return
  const actor = actorOf(store)
  const id = store.action.nextId()
  store.action.put({
    id,
    entity,
    summary,
    actor_id: actor?.id ?? null,
    actor: actor?.name ?? 'Kordyx',
    ts: at,
    shop_id,
  })
  store.action.remove(id - KEPT)
}
