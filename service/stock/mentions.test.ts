import { expect, test } from 'vitest'
import { normKey } from '@/core/format'
import { DEMO_ACCOUNTS } from '../core/accounts'
import type { Store } from '../core/facts'
import type { Collection, Doc, Open } from '../core/store'
import { startTestService } from '../testService'
import { addCard } from './cardLinks'
import { ensureRow } from './stockFacts'

const { records, inStore } = startTestService()

/** What may go on naming an article that other goods have taken. */
const KEPT = [
  // Those other goods.
  /^(stock|listing|ledger)\./,
  /^kit\.id$/,
  // Others' own articles, and those of raw material.
  /^order\.lines\.channel_sku$/,
  /^supplierOffer\.sku$/,
  /^productionOrder\.consumption\./,
  // What is made already, and what buyers read.
  /^productionOrder\.finished_sku$/,
  /^landing\./,
]

/** The owner's collections. They are told to whoever empties them; here nobody does. */
function collectionNames(): string[] {
  const names = new Set<string>()
  const listen = (_account: number, name: string) => ({ remove: () => void names.add(name) })
  records.empty(DEMO_ACCOUNTS.owner, listen as unknown as Open)
  return [...names]
}

/** Every text of a record by its place: "order.lines.sku". */
const textsIn = (value: unknown, place: string): [place: string, text: string][] => {
  if (typeof value === 'string') return [[place, value]]
  if (Array.isArray(value)) return value.flatMap((one) => textsIn(one, place))
  if (typeof value !== 'object' || value === null) return []
  return Object.entries(value).flatMap(([name, one]): [string, string][] => [
    [place, name],
    ...textsIn(one, `${place}.${name}`),
  ])
}

// It sees what the demo data names.
test('all that names goods by their article follows them when other goods take it', () => {
  const names = collectionNames()
  const textsOf = (store: Store) =>
    names
      .flatMap((name) => (store as unknown as Record<string, Collection<Doc>>)[name]?.all().map((one) => [name, one]))
      .flatMap((found) => (found ? textsIn(found[1], String(found[0])) : []))
      .filter(([place]) => !KEPT.some((kept) => kept.test(place)))

  const articles = inStore((store) => new Set(store.stock.all().map(({ id }) => normKey(id))))
  const named = new Map(inStore(textsOf).filter(([, text]) => articles.has(normKey(text))))
  expect(named.size).toBeGreaterThan(10)
  const taken = new Set([...named.values()].map(normKey))
  inStore((store, at) => {
    ensureRow(store, 'PRESENT')
    for (const sku of taken) {
      store.joinedArticle.put({ id: sku, sku: 'PRESENT' })
      addCard(store, { shop_id: 2, marketplace: 'kasta', sku, name: 'Інший товар', price: 90, qty: 1 }, at)
    }
  })
  const left = inStore(textsOf).flatMap(([place, text]) => (taken.has(normKey(text)) ? place : []))
  expect([...new Set(left)]).toEqual([])
})
