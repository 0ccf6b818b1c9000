import { on } from '../core/events'
import { rounded } from '../core/money'

/** What was paid too much is told with the newest transfers: the buyer has sent those for what he doesn't get. */
export const tellSurplus = on('order.overpaid', ({ store, order, surplus }) => {
  let rest = surplus
  const credited = store.bankIncoming.all().filter(({ paid }) => paid?.order === order.id)
  for (const incoming of credited.sort((one, other) => other.at.localeCompare(one.at))) {
    const { amount, paid } = incoming
    if (!paid || rest === 0) return
    const known = paid.surplus ?? 0
    const more = Math.min(rest, rounded(amount - known))
    store.bankIncoming.put({ ...incoming, paid: { ...paid, surplus: rounded(known + more) } })
    rest = rounded(rest - more)
  }
})
