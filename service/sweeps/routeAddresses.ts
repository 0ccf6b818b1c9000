import { DEMO_ACCOUNTS } from '../core/accounts'
import { type Store, storeOf } from '../core/facts'
import type { Route } from '../core/route'
import type { Records } from '../core/store'

export const nameOf = ({ method, url }: Route) => `${method} ${url}`

/** Addresses for `ask`, with the keys of records that exist, as far as "1" is one. */
export function addressesIn(records: Records) {
  const orders = records.change((open) => storeOf(open, DEMO_ACCOUNTS.owner).order.all())
  const someOrder = orders.findLast(({ ttn, marketplace }) => !ttn && marketplace === 'prom')?.id
  return (one: Route, key = one.url.startsWith('/api/orders/') ? String(someOrder) : '1') =>
    nameOf(one).replace(/:\w+|\*/g, key)
}

/** Whether a record or an answer has a part, however deep, that names other ФОПи and not this one. */
export function isOfOthers(value: unknown, own: number): boolean {
  if (typeof value !== 'object' || value === null) return false
  const shops = Object.entries(value).flatMap(([name, part]) =>
    typeof part === 'number' && /(^|_)shop(_id)?$/.test(name) ? part : [],
  )
  return (shops.length > 0 && !shops.includes(own)) || Object.values(value).some((part) => isOfOthers(part, own))
}

/** Every dropper's parcels go from the first ФОП. */
export function shipFromFirst(store: Store) {
  const sent = { ship_mode: 'seller', ship_shop_id: 1 } as const
  for (const link of store.dropperLink.all()) store.dropperLink.put({ ...link, ...sent })
  for (const { terms, ...order } of store.dropperOrder.all())
    store.dropperOrder.put({ ...order, ship_mode: sent.ship_mode, terms: { ...terms, ship_shop_id: 1 } })
}
