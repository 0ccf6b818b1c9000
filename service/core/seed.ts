import { DEMO_ACCOUNTS, type DemoAccount, seedAccounts } from './accounts'
import { DAY, timeBefore } from './days'
import { replaying } from './events'
import { type Common, commonOf, emptyStore, type Store, storeOf } from './facts'
import type { Records } from './store'

interface SeedCall {
  /** Which of the demo accounts is being filled. */
  name: DemoAccount
  account: number
  store: Store
  common: Common
  /** As of when the data is made: at most a day ago. */
  now: Date
  /** An ISO time so many days (also parts of them) before that. */
  ago: (days: number) => string
  /** The same numbers between 0 and 1 in the same order every time. */
  random: () => number
}

/** Demo data of one subsystem, entered in its module.ts. */
export interface Seed {
  name: string
  /** Count it up when the data changes: the demo accounts that it fills are then made anew. */
  version: number
  accounts: readonly DemoAccount[]
  /** Names of seeds whose records it builds on, where their modules are listed after its own. */
  after?: readonly string[]
  /** It builds on the records of all the others. */
  isLast?: boolean
  run: (call: SeedCall) => void
}

declare module './facts' {
  interface Facts {
    seeded: { id: string; version: number }
  }
}

/** The numbers of the people whom only the operator meets: far beyond those of an older folder's sign-ups. */
export const SAMPLE_IDS = { first: 100_001, last: 100_013 }

export const isDemoAccount = (account: number) =>
  (account >= SAMPLE_IDS.first && account <= SAMPLE_IDS.last) ||
  Object.values(DEMO_ACCOUNTS).some((id) => id === account)

/**
 * The data is always made as of this time of day (UTC), so that everybody gets the same orders, moved by whole days.
 * Tests begin at it too.
 */
const MADE_AT = (9.5 / 24) * DAY
const demoTime = (now: Date) => new Date(Math.floor((now.getTime() - MADE_AT) / DAY) * DAY + MADE_AT)

function inOrder(seeds: readonly Seed[]): Seed[] {
  const ordered: Seed[] = []
  const waiting = [...seeds.filter(({ isLast }) => !isLast), ...seeds.filter(({ isLast }) => isLast)]
  const isReady = ({ after = [] }: Seed) => !waiting.some(({ name }) => after.includes(name))
  while (waiting.length > 0) {
    const next = waiting.findIndex(isReady)
    if (next < 0) throw new Error(`Seeds wait for each other: ${waiting.map(({ name }) => name).join(', ')}`)
    ordered.push(...waiting.splice(next, 1))
  }
  return ordered
}

const listOf = (seeds: readonly { name: string; version: number }[]) =>
  seeds
    .map(({ name, version }) => `${name} ${version}`)
    .sort()
    .join()

/**
 * A demo account whose seeds have changed is made anew; no other account is ever touched. Each is filled at once or
 * not at all, so a start that was broken off leaves nothing by halves. Tells which had data before.
 */
export function seed(records: Records, seeds: readonly Seed[], password: string, now: Date): DemoAccount[] {
  records.change((open) => seedAccounts(commonOf(open), password, now))
  const madeAt = demoTime(now)
  const replaced: DemoAccount[] = []
  for (const [name, account] of Object.entries(DEMO_ACCOUNTS) as [DemoAccount, number][])
    records.change((open) => {
      const [store, common] = [storeOf(open, account), commonOf(open)]
      const own = inOrder(seeds).filter((one) => one.accounts.includes(name))
      const done = store.seeded.all().map(({ id, version }) => ({ name: id, version }))
      if (listOf(done) === listOf(own)) return
      if (done.length > 0) replaced.push(name)
      emptyStore(store)
      const ago = (days: number) => timeBefore(madeAt, days)
      for (const one of own) {
        const random = randomFrom(`${one.name} ${name}`)
        replaying(store, () => one.run({ name, account, store, common, now: madeAt, ago, random }))
        store.seeded.put({ id: one.name, version: one.version })
      }
    })
  return replaced
}

/** mulberry32 */
function randomFrom(text: string) {
  let state = 0
  for (const letter of text) state = (Math.imul(state, 31) + letter.charCodeAt(0)) | 0
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296
  }
}
