import { useRef } from 'react'
import { ASK_AGAIN, REREADING_TEXT, UNKNOWN_TEXT, type Write, type WriteCall, watchSending } from '@/core/api/useWrite'
import { wait } from '@/core/time'

/** A gateway may give up before the server does: what was made can show a little later. */
const SECOND_LOOK_MS = 2_000
/** For a look at the records beside a sale or an invoice: a buyer is waiting. */
export const untilLongestLook = () => AbortSignal.timeout(5_000)
/** The same wish again so soon is a second try. Later it may well be another buyer's. */
const RETRY_MS = 10 * 60_000

/** A request that makes a new record, and how to know the record of such a request among the others. */
export interface Making<Body extends object, Known extends { id: number }, Made> {
  body: Body
  send: () => Promise<Made>
  /** The newest records before it was sent; null where they could not be read. */
  before: Promise<readonly Known[] | null>
  readNewest: (body: Body) => Promise<readonly Known[]>
  isMade: (record: Known, body: Body) => boolean
  /** What the lost answer would have said. */
  fromRecord: (record: Known) => Made | Promise<Made>
  nameOf: (record: Known) => string
  /** Said where the answer was lost and nothing has been made. */
  missingText: string
}

/** A request that nobody has seen answered. */
interface Sent<Body> {
  body: Body
  since: number
  /** The records that were there before it. */
  known: readonly number[] | null
}
export interface Unanswered<Body> {
  current: Sent<Body> | null
}

/** Fails where nothing can be said of it. */
async function lookFor<Body extends object, Known extends { id: number }>(
  { readNewest, isMade }: Making<Body, Known, unknown>,
  { body, known }: Sent<Body>,
): Promise<Known | undefined> {
  if (!known) throw new Error('Nothing tells a new record from an old one')
  const newest = await readNewest(body)
  const others = newest.filter(({ id }) => !known.includes(id))
  if (known.length > 0 && others.length === newest.length) throw new Error('So many are new that it may lie beyond')
  return others.find((record) => isMade(record, body))
}

/**
 * For sales and invoices, which a lost answer must not double: the record is looked for before the button works again,
 * and once more before anything else is sent. Where that tells nothing, a repeat is asked about. The function answers
 * nothing where nothing is known to be made. A form that can be filled anew keeps `outliving` beside itself.
 */
export function useMadeOnce<Body extends object>({ write, setError }: Write, outliving?: Unanswered<Body>) {
  const own = useRef<Sent<Body>>(null)
  const unanswered = outliving ?? own

  /** Answers with the record that an earlier request has made, if that is what is wanted now. */
  async function settleEarlier<Known extends { id: number }>(making: Making<Body, Known, unknown>) {
    const earlier = unanswered.current
    if (!earlier) return
    let found: Known | undefined
    try {
      found = await lookFor(making, earlier)
    } catch {
      if (!confirm(ASK_AGAIN)) throw new Error(UNKNOWN_TEXT)
    }
    if (!found) return
    const isSame = JSON.stringify(earlier.body) === JSON.stringify(making.body)
    if (isSame && Date.now() - earlier.since < RETRY_MS) return found
    const text = `Попередня спроба таки спрацювала: ${making.nameOf(found)}.`
    if (!confirm(`${text} Надіслати й цю?`)) throw new Error(text)
    unanswered.current = null
  }

  async function make<Known extends { id: number }, Made>(making: Making<Body, Known, Made>): Promise<Made> {
    const made = await settleEarlier(making)
    if (made) return making.fromRecord(made)
    const known = (await making.before)?.map(({ id }) => id) ?? null
    const earlier = unanswered.current
    const sent = { body: making.body, since: Date.now(), known }
    unanswered.current = sent
    const mayHaveCounted = watchSending()
    try {
      return await making.send()
    } catch (problem) {
      if (!mayHaveCounted(problem)) {
        unanswered.current = earlier
        throw problem
      }
    }
    setError(REREADING_TEXT)
    const look = () => lookFor(making, sent)
    const lookTwice = async () => (await look()) ?? (await wait(SECOND_LOOK_MS).then(look))
    const found = await lookTwice().catch(() => {
      throw new Error(UNKNOWN_TEXT)
    })
    if (!found) throw new Error(making.missingText)
    return making.fromRecord(found)
  }

  return async <Known extends { id: number }, Made>(
    making: Making<Body, Known, Made>,
    call?: WriteCall,
  ): Promise<Made | undefined> => {
    let made: Made | undefined
    await write(async () => (made = await make(making)), call)
    if (made === undefined) return undefined
    unanswered.current = null
    setError(null)
    return made
  }
}
