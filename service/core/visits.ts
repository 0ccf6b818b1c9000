import type { Store } from './facts'
import type { Device, Session } from './sessions'

/** A stretch of somebody's work in one session. It stays after they sign out. */
interface VisitFacts extends Device {
  id: number
  user: number
  session: string
  signed_in_at: string
  started_at: string
  last_seen_at: string
  requests_count: number
}
declare module './facts' {
  interface Facts {
    visit: VisitFacts
  }
}

const PAUSE_MS = 30 * 60_000

/** Counts one request. An operator who acts as somebody is no visit of theirs. */
export function noteVisit(store: Store, session: Session, device: Device, at: string) {
  if (session.acting_operator) return
  const going = store.visit
    .where('session', session.id)
    .find(({ last_seen_at }) => Date.parse(at) - Date.parse(last_seen_at) < PAUSE_MS)
  const visit = going ?? {
    ...device,
    id: store.visit.nextId(),
    user: session.user,
    session: session.id,
    signed_in_at: session.created_at,
    started_at: at,
    requests_count: 0,
  }
  store.visit.put({ ...visit, last_seen_at: at, requests_count: visit.requests_count + 1 })
}
