import { useSyncExternalStore } from 'react'
import { makeHearers } from '../hearers'
import { asStored, isSameValue, merged, mergedList, ownChanges } from '../merged'
import { readBefore } from '../seen'
import { wait } from '../time'
import type { Addressed, AnswerTo } from './contract'
import { beginsWith, justBegun, refreshKeys, setRead } from './reads'
import { readOnce } from './requests'
import { SECOND_LOOK_MS, watchSending } from './useWrite'

/** A record that people write. */
export interface Written<T extends object> {
  /** Its address: whoever writes the same record names it alike. */
  key: string
  /** Asks the server, and shows the answer where the record itself is shown. None: somebody has deleted it. */
  read: () => Promise<T | null | undefined>
  /** Reads the lists again that show it too; nobody waits for them. */
  refresh?: () => unknown
}

/** The record at an address, or the part of it that a form has; `lists` show it too. */
export const recordAt = <A extends Addressed<'GET'>, T extends object>(
  address: A,
  partOf: (answer: AnswerTo<'GET', A>) => T,
  ...lists: string[]
): Written<T> => ({
  key: address,
  async read() {
    const answer = await (justBegun(address) ?? readOnce(address))
    await setRead(address, answer)
    return partOf(answer)
  },
  refresh: () => refreshKeys(address, ...lists),
})

interface Change<T, Answer> {
  /** The record as it is to be, from the one that is there now. It asks or fails where a colleague's work would go. */
  make?: (now: T) => T | Promise<T>
  send: (wanted: T, now: T) => Promise<Answer>
  /** After a lost answer: whether the record tells that it was done. By default it has to be as it was `made`. */
  isDone?: (after: T, before: T) => boolean
}

/** By record, what this user's writes have left in its fields, one write after the other. */
const left = new Map<string, object[]>()
/** The same, as long as there may be lists that don't know it yet. */
const unlisted = new Map<string, object>()
const hearers = makeHearers()
/** The end of the last write to a record. */
const turns = new Map<string, Promise<unknown>>()
const LONGEST_LOOK_MS = 10_000
const ignore = () => undefined

function leave(key: string, part: object) {
  left.set(key, [...(left.get(key) ?? []), part])
  list(key, { ...unlisted.get(key), ...part })
}
function list(key: string, part: object | undefined) {
  if (part) unlisted.set(key, part)
  else unlisted.delete(key)
  hearers.tell()
}

/**
 * What somebody knows who saw `seen` and has written since: a field is his own doing when his writes have left there
 * what it holds now. What still differs is somebody else's.
 */
export function knownBy<T extends object>(key: string, seen: T, now: T): T {
  const parts = left.get(key) ?? []
  const isOwn = (name: string) => {
    const lastWith = (record: object) =>
      parts.findLastIndex(
        (part) => name in part && isSameValue(Reflect.get(part, name), Reflect.get(record, name), asStored),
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
/** The record as it is now, with what the user has changed in it. */
export function laidOver<T extends object>(key: string, { opened, typed, lists = [] }: Typed<T>, now: T): T {
  const known = knownBy(key, opened, now)
  const mine: T = { ...known, ...ownChanges(opened, typed) }
  for (const name of lists) {
    const [before, wanted, theirs] = [opened, typed, now].map((one) => (one[name] ?? []) as unknown[])
    mine[name] = mergedList(before ?? [], wanted ?? [], theirs ?? []) as T[typeof name]
    known[name] = now[name]
  }
  const { value, conflicts: fields } = merged(known, mine, now)
  if (fields.length > 0) throw new Conflict({ fields, mine: value, theirs: merged(known, now, mine).value, now })
  return value
}

/** A row as its list shows it, with what this user has written since the list was read. */
export function useWritten<T extends object>(key: string, listed: T): T {
  const read = () => unlisted.get(key)
  return { ...listed, ...useSyncExternalStore(hearers.listen, read, read) }
}

/** Ends when nothing is on its way any more to the records whose keys begin like this. */
export const untilWritten = (beginning: string) =>
  Promise.allSettled([...turns].flatMap(([key, turn]) => (beginsWith(key, [beginning]) ? [turn] : [])))

/**
 * Writes to a record go one after the other. One ends when the record has been read again, or as it is refused. It gives
 * nothing where there was nothing to send, or where the record tells what a lost answer did not.
 */
export function writeRecord<T extends object, Answer>(record: Written<T>, wish: Change<T, Answer>) {
  const turn = (turns.get(record.key) ?? Promise.resolve()).then(ignore, ignore).then(() => inTurn(record, wish))
  turns.set(record.key, turn)
  const end = () => turns.get(record.key) === turn && turns.delete(record.key)
  turn.then(end, end)
  return turn
}

async function inTurn<T extends object, Answer>(
  { key, read, refresh }: Written<T>,
  { make, send, isDone }: Change<T, Answer>,
): Promise<Answer | undefined> {
  const before = await readBefore(read())
  if (!before) throw new Error('Запис тим часом видалили. Скопіюйте введене, якщо воно ще потрібне.')
  const wanted = make ? await make(before) : before
  const own = ownChanges(before, wanted)
  if (make && Object.keys(own).length === 0) return
  const earlier = unlisted.get(key)
  // Already now: its answer may be lost, and the write arrive later.
  leave(key, own)
  async function look() {
    const after = await read()
    if (!after) return
    // A server may keep a text in other words, and change more than it was asked for.
    leave(key, ownChanges(wanted, after))
    return after
  }
  const isThere = async () => {
    const after = await look()
    if (!after) return false
    return isDone ? isDone(after, before) : make !== undefined && isSameValue({ ...after, ...own }, after, asStored)
  }
  const mayHaveCounted = watchSending()
  let listing: unknown
  try {
    const answer = await send(wanted, before)
    listing = refresh?.()
    await Promise.race([look().catch(ignore), wait(LONGEST_LOOK_MS)])
    return answer
  } catch (problem) {
    const lookTwice = () => isThere().then((is) => is || wait(SECOND_LOOK_MS).then(isThere))
    const isFound = mayHaveCounted(problem) && (await lookTwice().catch(ignore))
    listing = refresh?.()
    if (isFound) return
    list(key, earlier)
    throw problem
  } finally {
    void Promise.allSettled([listing, turns.get(key)]).then(() => turns.has(key) || list(key, undefined))
  }
}
