import { kyivDay } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { type Alert, alertSeller, hasAlertChannel, isAlertOn } from './alerts'
import { byDay } from './dayNews'

/** Something outside that goes on failing. */
interface OutageFacts {
  /** "stock", "feed 3", or a refusal's text with its shop. */
  id: string
  since: string
  tried_at?: string
  told_at?: string
  /** What is to be told of this run. */
  waits?: FailureNews
}
type FailureNews = Pick<Alert, 'rights' | 'shop_id'> & { text: string; run: number }
declare module '../core/facts' {
  interface Facts {
    outage: OutageFacts
  }
}

export const endOutage = (store: Store, id: string) => {
  if (store.outage.get(id)) store.outage.remove(id)
}

/** The seller hears of it when it begins, and each morning while it lasts. */
function tellOutage(store: Store, id: string, alert: Alert, at: string) {
  const outage = store.outage.get(id) ?? { id, since: at }
  const isKnown = outage.told_at && (kyivDay(outage.told_at) === kyivDay(at) || byDay(at) > at)
  if (isKnown || !hasAlertChannel(store)) return
  store.outage.put({ ...outage, told_at: at })
  alertSeller(store, alert, at)
}

/** For what is tried again by itself, and wakes nobody: it is told by day, unless it has worked by then. */
export const tellFailure = (store: Store, id: string, waits: FailureNews, at: string) =>
  store.outage.put({ ...(store.outage.get(id) ?? { id, since: at }), waits })
export const tellFailures: Due = ({ store, at }) => {
  if (byDay(at) > at) return
  for (const { waits, ...outage } of store.outage.all()) {
    if (!waits) continue
    store.outage.put(outage)
    const isFailing = store.automationRun.get(waits.run)?.steps.some(({ status }) => status === 'failed')
    if (isFailing) tellOutage(store, outage.id, waits, at)
  }
}

/** What keeps Kordyx and another party out of step: the seller may have switched such alerts off. */
export function tellSyncError(store: Store, id: string, alert: Alert, at: string) {
  if (isAlertOn(store, 'notify_sync_errors')) tellOutage(store, id, alert, at)
}

/** A warning before it begins, which wakes nobody. */
export function tellOnce(store: Store, id: string, alert: Alert, at: string) {
  if (!store.outage.get(id)?.told_at && byDay(at) === at) tellSyncError(store, id, alert, at)
}
