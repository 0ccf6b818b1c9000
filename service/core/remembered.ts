import { accountOf, type Store } from './facts'

type Kind = keyof Store
const WAYS = ['get', 'where', 'find', 'alike', 'all'] as const
type Reader = Record<(typeof WAYS)[number], (one?: unknown, other?: unknown) => unknown>
const readerOf = (store: Store, kind: Kind) => store[kind] as unknown as Reader

/** One question to a collection, and what it answered. */
interface Look {
  way: keyof Reader
  one: unknown
  other: unknown
  found: unknown
}

const isSame = (before: unknown, now: unknown) =>
  before === now ||
  (Array.isArray(before) &&
    Array.isArray(now) &&
    before.length === now.length &&
    before.every((record, place) => record === now[place]))

/** Reads like `store`, and notes each look. It writes nothing and leads to no common records: that would go unnoticed. */
function notingStore(store: Store, note: (kind: Kind, look: Look) => void): Store {
  const readers = new Map<Kind, Reader>()
  function notingReader(kind: Kind): Reader {
    const real = readerOf(store, kind)
    const noting = (way: keyof Reader) => (one?: unknown, other?: unknown) => {
      const found = real[way](one, other)
      note(kind, { way, one, other, found })
      return found
    }
    const reader = Object.fromEntries(WAYS.map((way) => [way, noting(way)])) as Reader
    readers.set(kind, reader)
    return reader
  }
  return new Proxy({} as Store, { get: (_target, kind) => readers.get(kind as Kind) ?? notingReader(kind as Kind) })
}

interface Known<Told> {
  looks: { [kind in Kind]?: Look[] }
  told: readonly Told[]
}
interface Remembered<Of, Told> {
  records: readonly Of[]
  each: ReadonlyMap<Of, Known<Told>>
  /** Whole collections, as they were when all looks into them were last true. */
  seen: ReadonlyMap<Kind, unknown>
  told: readonly Told[]
}

/**
 * Like `records.flatMap(…)`, yet a record is reckoned anew only when it, or anything that was looked up for it, is another
 * by now. `tell` has nothing but its store to look in: no source can be forgotten.
 */
export function remembering<Of extends object, Told>(tell: (store: Store, of: Of) => readonly Told[]) {
  const accounts = new Map<number, Remembered<Of, Told>>()
  return (store: Store, records: readonly Of[]): readonly Told[] => {
    const before = accounts.get(accountOf(store))
    const changed = [...(before?.seen ?? [])].flatMap(([kind, all]) => (store[kind].all() === all ? [] : kind))
    if (before?.records === records && changed.length === 0) return before.told

    const holds = (kind: Kind, { way, one, other, found }: Look) =>
      isSame(found, readerOf(store, kind)[way](one, other))
    const isTrue = ({ looks }: Known<Told>) =>
      changed.every((kind) => !looks[kind] || looks[kind].every((look) => holds(kind, look)))
    const kinds = new Set(before?.seen.keys())
    let looks: Known<Told>['looks'] = {}
    const noting = notingStore(store, (kind, look) => {
      kinds.add(kind)
      const own = looks[kind]
      if (own) own.push(look)
      else looks[kind] = [look]
    })
    const each = new Map<Of, Known<Told>>()
    const told: Told[] = []
    for (const record of records) {
      let known = before?.each.get(record)
      if (!known || !isTrue(known)) {
        looks = {}
        known = { told: tell(noting, record), looks }
      }
      each.set(record, known)
      told.push(...known.told)
    }
    const seen = new Map([...kinds].map((kind) => [kind, store[kind].all()]))
    accounts.set(accountOf(store), { records, each, seen, told })
    return told
  }
}
