import { accountOf, openOf, type Store, storeOf } from './facts'
import type { Doc } from './store'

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

const MOST_COMPARED = 30
/** The records that have changed, as they were and as they are; nothing where they are many, or some are gone. */
function changedRecords(before: readonly Doc[] = [], now: readonly Doc[]): readonly Doc[] | undefined {
  const changed: Doc[] = []
  for (let place = 0; place < now.length; place++) {
    const [old, one] = [before[place], now[place]]
    if (old === one) continue
    if (old) changed.push(old)
    if (one) changed.push(one)
    if (changed.length > MOST_COMPARED) return undefined
  }
  return before.length > now.length ? undefined : changed
}
/** Far quicker than to look again: nearly all looks were for other records. */
function mayFindOthers({ way, one, other }: Look, changed: readonly Doc[] | undefined): boolean {
  if (!changed) return true
  if (way === 'get') return changed.some(({ id }) => id === one)
  return way === 'where' || way === 'find' ? changed.some((doc) => Reflect.get(doc, String(one)) === other) : true
}

/** What was reckoned for one record, and all the looks that it rests on. */
interface Reckoned<Part> {
  parts: readonly Part[]
  looks: { [kind in Kind]?: Look[] }
  /** The last answer that it was a part of. */
  turn: number
}
/** What an account was told last. */
interface Answer<Of, Part> {
  turn: number
  records: readonly Of[]
  /** At the place of its record. */
  reckoned: readonly Reckoned<Part>[]
  parts: readonly Part[]
  /** All that was looked into, as it was then. A collection that is still the same needs no look again. */
  collections: ReadonlyMap<Kind, readonly Doc[]>
}

/**
 * Like `records.flatMap((record) => reckon(store, record))`, yet a record is reckoned anew only when it, or anything that
 * was looked up for it, is another by now. `reckon` has nothing but its store to look in: no source can be forgotten.
 *
 *     const rememberedLines = remembering((store, order: OrderFacts) => linesOf(store, order))
 *     rememberedLines(store, store.order.all())
 */
export function remembering<Of extends object, Part>(reckon: (store: Store, record: Of) => readonly Part[]) {
  const answers = new Map<number, Answer<Of, Part>>()
  const reckonedFor = new WeakMap<Of, Reckoned<Part>>()
  let turn = 0
  return (store: Store, records: readonly Of[]): readonly Part[] => {
    const last = answers.get(accountOf(store))
    const changed = [...(last?.collections ?? [])].flatMap(([kind, all]) => (store[kind].all() === all ? [] : kind))
    if (last?.records === records && changed.length === 0) return last.parts

    const news = changed.map((kind) => {
      const [reader, records] = [readerOf(store, kind), changedRecords(last?.collections.get(kind), store[kind].all())]
      const findsTheSame = (look: Look) =>
        !mayFindOthers(look, records) || isSame(look.found, reader[look.way](look.one, look.other))
      return { kind, findsTheSame }
    })
    const stillHolds = ({ looks }: Reckoned<Part>) =>
      news.every(({ kind, findsTheSame }) => looks[kind]?.every(findsTheSame) ?? true)

    turn++
    const kinds = new Set(last?.collections.keys())
    /** Those for the record that is being reckoned. */
    let looks: Reckoned<Part>['looks'] = {}
    const noting = notingStore(store, (kind, look) => {
      kinds.add(kind)
      const earlier = looks[kind]
      if (earlier) earlier.push(look)
      else looks[kind] = [look]
    })
    function reckonAnew(record: Of): Reckoned<Part> {
      looks = {}
      const anew = { parts: reckon(noting, record), looks, turn }
      reckonedFor.set(record, anew)
      return anew
    }

    const parts: Part[] = []
    const reckoned = records.map((record, place) => {
      // Nearly all are where they were: to look up each of many thousands takes far longer than all the rest.
      const known = last?.records[place] === record ? last.reckoned[place] : reckonedFor.get(record)
      const one = known && known.turn === last?.turn && stillHolds(known) ? known : reckonAnew(record)
      one.turn = turn
      parts.push(...one.parts)
      return one
    })
    const collections = new Map([...kinds].map((kind) => [kind, store[kind].all()]))
    answers.set(accountOf(store), { turn, records, reckoned, parts, collections })
    return parts
  }
}

/** A collection, whose it is, and its records as they were then. */
interface Opened {
  account: number
  kind: string
  all: readonly Doc[]
}

/**
 * Like `reckon(store, ...asked)`, yet an account's last answer holds until something else is asked, or until any collection
 * that was opened for it, a common one too, has changed. For what rests on nearly all records at once.
 */
export function rememberingLast<Asked extends readonly unknown[], Answer>(
  reckon: (store: Store, ...asked: Asked) => Answer,
) {
  const answers = new Map<number, { asked: Asked; opened: readonly Opened[]; answer: Answer }>()
  return (store: Store, ...asked: Asked): Answer => {
    const open = openOf(store)
    const isUnchanged = ({ account, kind, all }: Opened) => open(account, kind).all() === all
    const last = answers.get(accountOf(store))
    if (last && isSame(last.asked, asked) && last.opened.every(isUnchanged)) return last.answer

    // Once each: what is remembered in turn opens its collections at every question.
    const opened = new Map<string, Opened>()
    function noting<T extends Doc>(account: number, kind: string) {
      const collection = open<T>(account, kind)
      const key = `${account} ${kind}`
      if (!opened.has(key)) opened.set(key, { account, kind, all: collection.all() })
      return collection
    }
    const answer = reckon(storeOf(Object.assign(noting, { empty: open.empty }), accountOf(store)), ...asked)
    answers.set(accountOf(store), { asked, opened: [...opened.values()], answer })
    return answer
  }
}
