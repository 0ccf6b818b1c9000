import type { Seed } from '../core/seed'

/** The subsystems' histories are made one after the other; the ledger tells them together, in the order of time. */
export const ledgerSeed: Seed = {
  name: 'ledger',
  version: 1,
  accounts: ['owner', 'demo'],
  isLast: true,
  run({ store }) {
    const entries = store.ledger.all().toSorted((one, other) => one.id - other.id)
    const held = new Map<string, number>()
    for (const { sku, qty_after, delta } of entries) if (!held.has(sku)) held.set(sku, qty_after - delta)
    const inTime = entries.toSorted((one, other) => one.created_at.localeCompare(other.created_at))
    for (const [place, { id }] of entries.entries()) {
      const entry = inTime[place]
      if (!entry) continue
      const qty_after = (held.get(entry.sku) ?? 0) + entry.delta
      held.set(entry.sku, qty_after)
      store.ledger.put({ ...entry, id, qty_after })
    }
  },
}
