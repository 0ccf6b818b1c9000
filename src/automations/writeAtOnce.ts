import { mutate } from 'swr'
import type { Addressed, AnswerTo } from '@/core/api/contract'
import { unlessStored } from '@/core/api/freshReads'
import { refreshKeys } from '@/core/api/reads'
import { isSameValue } from '@/core/merged'

/** The writes to one address that overlap: the answer from before the first, and the changes that have not failed. */
interface Overlap<Known> {
  before?: Known
  changes: Set<(known: Known) => Known>
  unanswered: number
}
const overlaps = new Map<string, unknown>()

interface Queue {
  /** Ends with the last request that has joined. */
  end: Promise<unknown>
  /** By what they set: the last one of each is sent, and those before it that still wait are not. */
  latest: Map<string, object>
}
const queues = new Map<string, Queue>()

/** Requests about one thing go one after the other, so that the last choice is what the server keeps. */
async function sendInTurn<Answer>({ thing, part = '' }: Choice, send: () => Promise<Answer>): Promise<Answer | null> {
  const queue = queues.get(thing) ?? { end: Promise.resolve(), latest: new Map() }
  queues.set(thing, queue)
  const turn = {}
  queue.latest.set(part, turn)
  const isLast = () => queue.latest.get(part) === turn
  const sending = queue.end.then(async () => {
    if (!isLast()) return null
    try {
      return await send()
    } catch (problem) {
      if (isLast()) throw problem
      return null
    }
  })
  const end = sending.catch(() => {})
  queue.end = end
  void end.then(() => queue.end === end && queues.delete(thing))
  return sending
}

interface Choice {
  /** What is chosen: "alert:notify_new_orders". */
  thing: string
  /** Where one thing has several settings: which of them. */
  part?: string
}

/**
 * Shows a change before the server has answered, and reads the address anew afterwards. A failure takes it back at
 * once, and it alone: without a connection the new read would not come either. Null: a later choice took its place.
 */
export async function writeAtOnce<A extends Addressed<'GET'>, Answer>(
  address: A,
  change: (known: AnswerTo<'GET', A>) => AnswerTo<'GET', A>,
  choice: Choice,
  send: () => Promise<Answer>,
): Promise<Answer | null | undefined> {
  type Known = AnswerTo<'GET', A>
  const overlap = (overlaps.get(address) as Overlap<Known> | undefined) ?? { changes: new Set(), unanswered: 0 }
  overlaps.set(address, overlap)
  overlap.changes.add(change)
  overlap.unanswered++
  const show = (next: (known?: Known) => Known | undefined) => mutate<Known>(address, next, { revalidate: false })
  await show((known) => {
    overlap.before ??= known
    return known && change(known)
  })
  try {
    const isStored = (now: Known) => isSameValue(change(now), now)
    return await sendInTurn(choice, () => send().catch(unlessStored(address, isStored)))
  } catch (problem) {
    const { before, changes } = overlap
    changes.delete(change)
    if (before) await show(() => [...changes].reduce<Known>((known, kept) => kept(known), before))
    throw problem
  } finally {
    // Read between two answers, the address would show the second change taken back for a moment.
    if (--overlap.unanswered === 0) {
      overlaps.delete(address)
      void refreshKeys(address)
    }
  }
}
