import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { DEMO_ACCOUNTS } from './core/accounts'
import { storeOf } from './core/facts'
import { seed } from './core/seed'
import { moveDates } from './core/store'
import { openDataFolder } from './dataFolder'
import { SEEDS } from './modules'

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-seed-'))
afterAll(() => rmSync(folder, { recursive: true }))

function demoDataOf(start: string) {
  const now = new Date(start)
  const records = openDataFolder(mkdtempSync(path.join(folder, 'data-')), () => now.getTime())
  seed(records, SEEDS, 'kordyx-demo', now)
  const data = records.change((open) => {
    const store = storeOf(open, DEMO_ACCOUNTS.owner)
    return [store.order, store.receipt, store.customer, store.stock, store.npWaybill, store.bankIncoming].map((kind) =>
      kind.all(),
    )
  })
  records.close()
  return data
}

test('whenever a data folder begins, its demo data is the same, but for whole days', () => {
  const first = demoDataOf('2026-12-15T09:40:00Z')
  expect(moveDates(demoDataOf('2027-06-16T08:00:00Z'), -182)).toEqual(first)
}, 180_000)
