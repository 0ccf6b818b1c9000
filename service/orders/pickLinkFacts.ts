import { timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { publishCode } from '../core/publicCodes'

export interface PickLinkFacts {
  id: number
  code: string
  created_at: string
  expires_at: string
  revoked: boolean
  /** The orders as they were chosen; what is in them is read anew each time. */
  orders: number[]
  /** In place of those, droppers' orders: their ids and the ids of their lines are a series of their own. */
  dropper_orders?: number[]
  /** Lines that the storekeeper has laid in, by the line's number. */
  taken: number[]
}
declare module '../core/facts' {
  interface Facts {
    pickLink: PickLinkFacts
  }
}
declare module '../core/publicCodes' {
  interface PublicCodes {
    /** The code in a storekeeper's address leads to its link. */
    pick: number
  }
}

const OPEN_DAYS = 7

export function addPickLink(store: Store, chosen: Pick<PickLinkFacts, 'orders' | 'dropper_orders'>, now: Date) {
  const id = store.pickLink.nextId()
  const code = publishCode(store, 'pick', id)
  const times = { created_at: now.toISOString(), expires_at: timeBefore(now, -OPEN_DAYS) }
  return store.pickLink.put({ ...chosen, ...times, id, code, revoked: false, taken: [] })
}

/** More than a kit has components. */
const MOST_PARTS = 100
/** The storekeeper ticks each piece of a kit, so it needs a number that no line has. */
export const partId = (line: number, place: number) => -(line * MOST_PARTS + place)
/** The order's line that a tick is of. */
const lineTicked = (id: number) => (id < 0 ? Math.floor(-id / MOST_PARTS) : id)

/** These lines are no longer as the storekeeper has laid them in. */
export function untick(store: Store, lines: ReadonlySet<number>) {
  for (const link of store.pickLink.all()) {
    const taken = link.taken.filter((line) => link.dropper_orders || !lines.has(lineTicked(line)))
    if (taken.length < link.taken.length) store.pickLink.put({ ...link, taken })
  }
}
