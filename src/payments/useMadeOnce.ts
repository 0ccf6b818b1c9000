import { useRef } from 'react'
import { type Sent, sendOnce, type Unanswered } from '@/core/api/sendOnce'
import { ASK_AGAIN, REREADING_TEXT, UNKNOWN_TEXT, type Write, type WriteCall } from '@/core/api/useWrite'
import { addedSince } from '@/core/collections'
import { formatUah } from '@/core/format'

/** For a look at the records beside a sale or an invoice: a buyer is waiting. */
export const untilLongestLook = () => AbortSignal.timeout(5_000)

const MISSING_TEXT = 'Відповідь сервера не дійшла, і нічого нового не створено. Спробуйте ще раз.'

/** A request that makes a new record, and how to know the record of such a request among the others. */
export interface Making<Body extends object, Known extends { id: number }, Made> {
  body: Body
  send: () => Promise<Made>
  /** The newest records before it was sent; null where they could not be read. */
  before: Promise<readonly Known[] | null>
  readNewest: (body: Body) => Promise<readonly Known[]>
  isMade: (record: Known, body: Body) => boolean | Promise<boolean>
  /** What the lost answer would have said. */
  fromRecord: (record: Known) => Made | Promise<Made>
  nameOf: (record: Known) => string
  sumOf: (body: Body) => number
}

class SeveralAlike extends Error {}

/** Fails where nothing can be said of it. */
async function lookFor<Body extends object, Known extends { id: number }>(
  { readNewest, isMade, nameOf }: Making<Body, Known, unknown>,
  { body, known }: Sent<Body>,
): Promise<Known | undefined> {
  const newest = await readNewest(body)
  const added = addedSince(known, newest)
  if (known?.length && added.length === newest.length) throw new Error('So many are new that it may lie beyond')
  const isAlike = await Promise.all(added.map((record) => isMade(record, body)))
  const alike = added.filter((_, index) => isAlike[index])
  // A colleague has just made the same: taken for ours, it would get the other buyer's receipt.
  if (alike.length > 1)
    throw new SeveralAlike(
      `Відповідь не дійшла. Схожих записів тепер кілька: ${alike.map(nameOf).join(', ')}. Перевірте, чи є серед них ваш.`,
    )
  return alike[0]
}

/**
 * For sales and invoices, which a lost answer must not double: the record is looked for before the button works again,
 * and once more before anything else is sent. The function answers nothing where nothing is known to be made.
 *
 * A request without an answer is remembered as long as its form is there. Where the same may be typed into a new form, as
 * at the till, `lasting` remembers it in place of that; such a form reads the records `before` as it is begun.
 */
export function useMadeOnce<Body extends object>({ write, setError }: Write, lasting?: Unanswered<Body>) {
  const own = useRef<Sent<Body>>(null)
  const unanswered = lasting ?? own

  /** Answers with the record that an earlier request has made, if that is what is wanted now. */
  async function settleEarlier<Known extends { id: number }>(making: Making<Body, Known, unknown>, next: Sent<Body>) {
    const earlier = unanswered.current
    const found = earlier && (await lookFor(making, earlier).catch(() => null))
    if (!earlier || found === undefined) return
    const isSame = JSON.stringify(earlier.body) === JSON.stringify(next.body)
    // What has come since the form was begun is its own. The same goods in a new one may be the next buyer's.
    if (found && isSame && (!lasting || next.known?.every(({ id }) => id !== found.id))) return found
    const attempt = `попередня спроба на ${formatUah(making.sumOf(earlier.body), { digits: 'exact' })}`
    const text = found ? `Таки спрацювала ${attempt}: ${making.nameOf(found)}.` : `Невідомо, чи спрацювала ${attempt}.`
    if (confirm(isSame && !found ? ASK_AGAIN : `${text} Надіслати й цю?`)) unanswered.current = null
    else if (found && isSame) return found
    else throw new Error(text)
  }

  async function make<Known extends { id: number }, Made>(making: Making<Body, Known, Made>): Promise<Made> {
    const sent = { body: making.body, known: (await making.before)?.map(({ id }) => ({ id })) }
    const earlier = await settleEarlier(making, sent)
    if (earlier) {
      const made = await making.fromRecord(earlier)
      unanswered.current = null
      return made
    }
    return sendOnce(unanswered, sent, making.send, async () => {
      setError(REREADING_TEXT)
      const found = await lookFor(making, sent).catch((problem) => {
        throw problem instanceof SeveralAlike ? problem : new Error(UNKNOWN_TEXT)
      })
      if (!found) throw new Error(MISSING_TEXT)
      return making.fromRecord(found)
    })
  }

  return async <Known extends { id: number }, Made>(
    making: Making<Body, Known, Made>,
    call?: WriteCall,
  ): Promise<Made | undefined> => {
    let made: Made | undefined
    await write(async () => (made = await make(making)), call)
    if (made !== undefined) setError(null)
    return made
  }
}
