import { useSyncExternalStore } from 'react'
import { whileBusy } from '../events'
import { makeHearers } from '../hearers'
import { forgetting } from '../kept'
import { asStored, isSameValue, merged, mergedList, ownChanges } from '../merged'
import { readBefore } from '../seen'
import { wait } from '../time'
import { addUnsaved, TAB } from '../unsaved'
import type { Addressed, AnswerTo } from './contract'
import { readNow } from './freshReads'
import { beginsWith, refreshKeys } from './reads'
import { SECOND_LOOK_MS, watchSending } from './useWrite'

// How a record is written that several people write. Each write reads it again first and last, so this user's own doing can
// be told from a colleague's. Screens take the forms of it that fit them: `saveForm`, `useRecordForm`, `useRecordChoice`,
// `useSavedNote`.

/** A record that people write. It is declared once, beside its addresses: `recordAt`, `recordIn`. */
export interface Written<T extends object> {
  /** Whoever writes the same record names it alike, and calls its fields alike. */
  key: string
  /** Asks the server itself. None: somebody has deleted it. */
  read: () => Promise<T | null | undefined>
  /** Reads again whatever shows the record; it ends when that is done, and nobody's form waits for it. */
  refresh?: () => Promise<unknown>
}

/**
 * The record that has an address of its own, or the part of it that a form has. `lists` show it too.
 *
 *     export const taskAt = (id: number) => recordAt(at('/api/tasks/:id', { id }), taskFieldsOf, '/api/tasks')
 */
export const recordAt = <A extends Addressed<'GET'>, T extends object>(
  address: A,
  partOf: (answer: AnswerTo<'GET', A>) => T | null | undefined,
  ...lists: string[]
): Written<T> => ({
  key: address,
  read: async () => partOf(await readNow(address)),
  refresh: () => refreshKeys(address, ...lists),
})

/**
 * A record that only its list tells of, or the part of it that a form has.
 *
 *     export const materialIn = (id: number) => recordIn(MATERIALS, id, ({ items }) => items, materialFields, REPORTS)
 */
export const recordIn = <A extends Addressed<'GET'>, Row extends { id: number | string }, T extends object>(
  list: A,
  id: Row['id'],
  rowsOf: (answer: AnswerTo<'GET', A>) => readonly Row[],
  partOf: (row: Row) => T,
  ...lists: string[]
): Written<T> => ({
  key: `${list}#${id}`,
  async read() {
    const row = rowsOf(await readNow(list)).find((one) => one.id === id)
    return row && partOf(row)
  },
  refresh: () => refreshKeys(list, ...lists),
})

interface Change<T, Answer> {
  /** The record as it is to be, from the one that is there now. It throws where a colleague's work would go. */
  make?: (now: T) => T | Promise<T>
  /** Never writes the same record by `writeRecord`: it would wait for itself. */
  send: (wanted: T, now: T) => Promise<Answer>
  /** After a lost answer: whether the record tells that it was done. By default it has to be as it was `made`. */
  isDone?: (after: T, before: T) => boolean
}

/** What one write has left in a record's fields. */
interface Left {
  part: object
  /** The lists tell it by now, or will tell better. */
  isListed?: boolean
}
/** By record, what this user's writes have left in it, one after the other. */
const left = new Map<string, Left[]>()
const MOST_LEFT = 20
/** What has been chosen and is not sent yet, or on its way. */
const wishes = new Map<string, object>()
/** What lies over the lists: what they don't know yet, and the wishes. */
const ahead = new Map<string, object>()
const hearers = makeHearers()
/** The end of the last write to a record. */
const turns = new Map<string, Promise<unknown>>()
const LONGEST_LOOK_MS = 10_000
const ignore = () => undefined

function keepLeft(key: string, all = left.get(key) ?? []) {
  left.set(key, all.slice(-MOST_LEFT))
  const unlisted = all.flatMap(({ part, isListed }) => (isListed ? [] : [part]))
  ahead.set(key, Object.assign({}, ...unlisted, wishes.get(key)))
  hearers.tell()
}
function leave(key: string, part: object): Left {
  const one = { part }
  keepLeft(key, [...(left.get(key) ?? []), one])
  return one
}
function wish(key: string, part: object) {
  wishes.set(key, part)
  keepLeft(key)
}
forgetting.listen(() => {
  for (const known of [left, wishes, ahead]) known.clear()
  hearers.tell()
})

/**
 * What somebody knows who saw `seen` and has written since: a field is his own doing when his writes have left there
 * what it holds now. What still differs is somebody else's.
 *
 *     const now = await rereadOrder(seen.id)
 *     if (knownBy(orderAddress(seen.id), seen, now).amount_total !== now.amount_total) // a colleague has changed it
 */
export function knownBy<T extends object>(key: string, seen: T, now: T): T {
  const parts = left.get(key) ?? []
  const isOwn = (name: string) => {
    const lastWith = (record: object) =>
      parts.findLastIndex(
        ({ part }) => name in part && isSameValue(Reflect.get(part, name), Reflect.get(record, name), asStored),
      )
    return name in seen && lastWith(now) > lastWith(seen)
  }
  return { ...seen, ...Object.fromEntries(Object.entries(now).filter(([name]) => isOwn(name))) }
}

export interface Typed<T> {
  /** The record that the typing began with. */
  opened: T
  typed: T
  /** Fields whose lists say nothing by their order: what others have added stays beside the user's own. */
  lists?: readonly (keyof T & string)[]
  /** Those of them that mean everything when they are empty. Such a list can't be added to or taken from, only replaced. */
  emptyIsAll?: readonly (keyof T & string)[]
}
/** Two people have changed the same fields, each in another way. */
class Conflict<T> extends Error {
  readonly found: { fields: readonly (keyof T & string)[]; mine: T; theirs: T; now: T }
  constructor(found: Conflict<T>['found']) {
    super('Те саме щойно змінив хтось інший.')
    this.found = found
  }
}
export const isConflict = <T>(problem: unknown): problem is Conflict<T> => problem instanceof Conflict

/** What the user has added to a record's list and taken from it, over the list as it is now. */
function mergedLists<T extends object, Name extends keyof T>(opened: T, typed: T, now: T, name: Name): T[Name] {
  const listOf = (one: T) => (one[name] ?? []) as unknown[]
  return mergedList(listOf(opened), listOf(typed), listOf(now)) as T[Name]
}

/** The record as it is now, with what the user has changed in it. It throws where a colleague has changed the same. */
export function laidOver<T extends object>(key: string, form: Typed<T>, now: T): T {
  const { opened, typed, lists = [], emptyIsAll = [] } = form
  const known = knownBy(key, opened, now)
  const mine: T = { ...known, ...ownChanges(opened, typed) }
  for (const name of lists) {
    const both = mergedLists(opened, typed, now, name)
    const isEmpty = (one: T[typeof name]) => !(one as unknown[] | null | undefined)?.length
    if (emptyIsAll.includes(name) && [opened[name], typed[name], now[name], both].some(isEmpty)) continue
    mine[name] = both
    known[name] = now[name]
  }
  const { value, conflicts: fields } = merged(known, mine, now)
  // Of a field with parts, the user's own stay where nobody else has changed them.
  if (fields.length > 0) throw new Conflict({ fields, mine: value, theirs: merged(known, now, mine).value, now })
  return value
}

/**
 * A row as its list shows it, with what this user has chosen or written since the list was read.
 *
 *     const card = useWritten(cardPrice(listed).key, listed)
 */
export function useWritten<T extends object>(key: string, listed: T): T {
  const read = () => ahead.get(key)
  return { ...listed, ...useSyncExternalStore(hearers.listen, read, read) }
}

/** Whether something is on its way to this record. */
export const isWriting = (key: string) => turns.has(key)
/** Ends when nothing is on its way any more to the records whose keys begin like this. */
export const untilWritten = (...beginnings: string[]) =>
  Promise.allSettled([...turns].flatMap(([key, turn]) => (beginsWith(key, beginnings) ? [turn] : [])))

/**
 * Writes to a record go one after the other. One ends when the record has been read again, ten seconds later at most, or
 * as it is refused. It gives nothing where there was nothing to send, or where the record tells what a lost answer did not.
 * It also goes after what is on its way at the `places` of `writeBeside`.
 *
 *     writeRecord(orderRecord(id), { send: () => sendJson('PUT', address, { qty }), isDone: (now) => now.qty === qty })
 */
export const writeRecord = <T extends object, Answer>(
  record: Written<T>,
  change: Change<T, Answer>,
  ...places: string[]
) => takeTurn(record.key, Promise.allSettled([turns.get(record.key), untilWritten(...places)]), record, change)

/**
 * The same for what somebody outside takes his time over, as a carrier or a register: it goes after the writes before it,
 * and no later one waits for it. Who has to finds it at its `place`, by `untilWritten`.
 */
export const writeBeside = <T extends object, Answer>(place: string, record: Written<T>, change: Change<T, Answer>) =>
  takeTurn(place, untilWritten(place, record.key), record, change)

function takeTurn<T extends object, Answer>(
  place: string,
  earlier: Promise<unknown>,
  record: Written<T>,
  change: Change<T, Answer>,
) {
  // A page that closes before it has sent anything would lose it.
  const letGo = addUnsaved({ place: TAB, isUnsaved: () => true })
  function send(wanted: T, now: T) {
    letGo()
    return change.send(wanted, now)
  }
  const turn = earlier.then(() => writeNow(record, { ...change, send }))
  turns.set(place, turn)
  function end() {
    letGo()
    if (turns.get(place) === turn) turns.delete(place)
  }
  turn.then(end, end)
  return turn
}

async function readFirst<T extends object>({ read, refresh }: Written<T>): Promise<T> {
  try {
    const before = await readBefore(read())
    if (before) return before
    throw new Error('Запис тим часом видалили. Скопіюйте введене, якщо воно ще потрібне.')
  } catch (problem) {
    // The screen still shows what somebody has deleted.
    void refresh?.()
    throw problem
  }
}

async function writeNow<T extends object, Answer>(
  record: Written<T>,
  { make, send, isDone }: Change<T, Answer>,
): Promise<Answer | undefined> {
  const { key, read, refresh } = record
  const before = await readFirst(record)
  const wanted = make ? await make(before) : before
  if (make && isSameValue(wanted, before, asStored)) return
  const own = ownChanges(before, wanted)
  // Already now: its answer may be lost, and the write arrive later.
  const sent = leave(key, own)

  const readAfter = async () => {
    // Before what another write leaves meanwhile: the answer need not know of that.
    const found = leave(key, {})
    const after = await read()
    // A server may keep a text in other words, and change more than it was asked for.
    if (after) found.part = ownChanges(wanted, after)
    keepLeft(key)
    return after
  }
  const look = () => Promise.race([readAfter().catch(ignore), wait(LONGEST_LOOK_MS).then(ignore)])
  const isThere = async () => {
    const after = await look()
    if (!after) return false
    return isDone ? isDone(after, before) : make !== undefined && isSameValue({ ...after, ...own }, after, asStored)
  }

  const mayHaveCounted = watchSending()
  let listing: unknown
  try {
    const answer = await send(wanted, before)
    const looked = look()
    // In the same moment: where both ask for one address, a single request does.
    listing = refresh?.()
    await looked
    return answer
  } catch (problem) {
    const isLost = mayHaveCounted(problem)
    const isFound = isLost && ((await isThere()) || (await wait(SECOND_LOOK_MS).then(isThere)))
    listing = refresh?.()
    if (isFound) return
    sent.isListed = true
    // What was refused has left nothing, and what is lost may still arrive.
    if (!isLost) sent.part = {}
    keepLeft(key)
    throw problem
  } finally {
    void Promise.allSettled([listing, turns.get(key)]).then(() => {
      if (turns.has(key)) return
      for (const one of left.get(key) ?? []) one.isListed = true
      keepLeft(key)
    })
  }
}

/**
 * For what is saved as it is chosen, over what colleagues have chosen meanwhile. `useWritten` shows it at once; of quick
 * choices the last one is stored. `choose` gets the record as the screen has it, with what was chosen before.
 *
 *     saveChoice(chatTags(id), thread, ({ tags }) => ({ tags: toggled(tags, tag) }), saveTags, ['tags'])
 */
export async function saveChoice<T extends object>(
  record: Written<NoInfer<T>>,
  listed: T,
  choose: (shown: T) => Partial<T>,
  send: (whole: T) => Promise<unknown>,
  lists: Typed<T>['lists'] = [],
) {
  const { key } = record
  const shown: T = { ...listed, ...ahead.get(key) }
  // What stays as it was shown is no choice: a colleague may have changed it since.
  const part = ownChanges(shown, { ...shown, ...choose(shown) })
  wish(key, { ...wishes.get(key), ...part })
  function make(now: T) {
    const wanted: T = { ...now, ...wishes.get(key) }
    // What an earlier choice has stored since is the user's own to take away.
    const known = knownBy(key, shown, now)
    for (const name of lists) wanted[name] = mergedLists(known, wanted, now, name)
    return wanted
  }
  try {
    await whileBusy(writeRecord(record, { make, send }))
  } finally {
    const isLater = ([name, wished]: [string, unknown]) => !(name in part) || wished !== Reflect.get(part, name)
    wish(key, Object.fromEntries(Object.entries(wishes.get(key) ?? {}).filter(isLater)))
  }
}
