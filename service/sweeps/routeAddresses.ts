import { DEMO_ACCOUNTS } from '../core/accounts'
import { storeOf } from '../core/facts'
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
