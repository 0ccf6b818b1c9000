import { asStored, isSameValue, ownChanges } from '../merged'
import { readBefore } from '../seen'
import { wait } from '../time'
import { addUnsaved, TAB } from '../unsaved'
import { correctEdit, noteEdit, noteListed } from './ownEdits'
import { beginsWith } from './reads'
import type { SharedRecord } from './sharedRecord'
import { SECOND_LOOK_MS, watchSending } from './useWrite'

// How a record is written that several people write. One user's writes to it go one after the other. Each reads it before
// and after, to note what it has left there: by that a colleague's doing is known (`ownEdits.ts`). Screens take the forms of
// it that fit them: `saveForm`, `useRecordForm`, `useRecordChoice`, `useSavedNote`.

interface Change<T, Answer> {
  /** The record as it is to be, from the one that is there now. It throws where a colleague's work would go. */
  make?: (now: T) => T | Promise<T>
  /** Never writes the same record by `writeRecord`: it would wait for itself. */
  send: (wanted: T, now: T) => Promise<Answer>
  /** After a lost answer: whether the record tells that it was done. By default it has to be as it was `made`. */
  isDone?: (after: T, before: T) => boolean
}

/**
 * The last write of each queue, until it ends. A record's key names its queue; what a carrier or a register is asked for
 * has one of its own.
 */
const lastWrites = new Map<string, Promise<unknown>>()

/** Whether something is on its way to this record. */
export const isWriting = (key: string) => lastWrites.has(key)
/** Ends when nothing is on its way any more in the queues whose names begin like this. */
export const untilWritten = (...beginnings: string[]) =>
  Promise.allSettled([...lastWrites].flatMap(([queue, write]) => (beginsWith(queue, beginnings) ? [write] : [])))

/**
 * Writes to a record go one after the other. One ends when the record has been read again, ten seconds later at most, or
 * as it is refused. It gives nothing where there was nothing to send, or where the record tells what a lost answer did not.
 * It also goes after what is on its way in other `queues`.
 *
 *     writeRecord(orderRecord(id), { send: () => sendJson('PUT', address, { qty }), isDone: (now) => now.qty === qty })
 */
export const writeRecord = <T extends object, Answer>(
  record: SharedRecord<T>,
  change: Change<T, Answer>,
  ...queues: string[]
) => writeAfter(Promise.allSettled([lastWrites.get(record.key), untilWritten(...queues)]), record.key, record, change)

/**
 * The same for what somebody outside takes his time over, as a carrier or a register: it goes after the writes before it,
 * and no later one waits for it. Who has to waits for its `queue`, by `untilWritten`.
 */
export const writeBeside = <T extends object, Answer>(
  queue: string,
  record: SharedRecord<T>,
  change: Change<T, Answer>,
) => writeAfter(untilWritten(queue, record.key), queue, record, change)

function writeAfter<T extends object, Answer>(
  earlier: Promise<unknown>,
  queue: string,
  record: SharedRecord<T>,
  change: Change<T, Answer>,
) {
  // A page that closes before it has sent anything would lose it.
  const removeUnsaved = addUnsaved({ place: TAB, isUnsaved: () => true })
  function send(wanted: T, now: T) {
    removeUnsaved()
    return change.send(wanted, now)
  }
  const write = earlier.then(() => writeNow(record, { ...change, send }))
  lastWrites.set(queue, write)
  function end() {
    removeUnsaved()
    if (lastWrites.get(queue) === write) lastWrites.delete(queue)
  }
  write.then(end, end)
  return write
}

async function writeNow<T extends object, Answer>(
  record: SharedRecord<T>,
  { make, send, isDone }: Change<T, Answer>,
): Promise<Answer | undefined> {
  const { key, refresh } = record
  const before = await readFirst(record)
  const wanted = make ? await make(before) : before
  if (make && isSameValue(wanted, before, asStored)) return
  const own = ownChanges(before, wanted)
  // Already now: its answer may be lost, and the write arrive later.
  const edit = noteEdit(key, own)

  async function isThere() {
    const after = await readAfter(record, wanted)
    if (!after) return false
    return isDone ? isDone(after, before) : make !== undefined && isSameValue({ ...after, ...own }, after, asStored)
  }

  const mayHaveCounted = watchSending()
  let listing: unknown
  try {
    const answer = await send(wanted, before)
    const reading = readAfter(record, wanted)
    // In the same moment: where both ask for one address, a single request does.
    listing = refresh?.()
    await reading
    return answer
  } catch (problem) {
    const isLost = mayHaveCounted(problem)
    const isFound = isLost && ((await isThere()) || (await wait(SECOND_LOOK_MS).then(isThere)))
    listing = refresh?.()
    if (isFound) return
    // What was refused has left nothing, and what is lost may still arrive.
    correctEdit(key, edit, isLost ? { isListed: true } : { isListed: true, fields: {} })
    throw problem
  } finally {
    void Promise.allSettled([listing, lastWrites.get(key)]).then(() => {
      if (!lastWrites.has(key)) noteListed(key)
    })
  }
}

async function readFirst<T extends object>({ read, refresh }: SharedRecord<T>): Promise<T> {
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

const LONGEST_LOOK_MS = 10_000
/** The record after a write, and a note of what the server has made of it. None where it can't be read in time. */
function readAfter<T extends object>({ key, read }: SharedRecord<T>, wanted: T): Promise<T | null | undefined> {
  async function look() {
    // Before what another write leaves meanwhile: the answer need not know of that.
    const edit = noteEdit(key, {})
    const after = await read()
    // A server may keep a text in other words, and change more than it was asked for.
    if (after) correctEdit(key, edit, { fields: ownChanges(wanted, after) })
    return after
  }
  const ignore = () => undefined
  return Promise.race([look().catch(ignore), wait(LONGEST_LOOK_MS).then(ignore)])
}
