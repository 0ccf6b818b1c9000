import { useRef } from 'react'
import type { Write, WriteCall } from '@/core/api/useWrite'
import { wait } from '@/core/time'

/** A gateway may give up before the server does: what was made can show a little later. */
const SECOND_LOOK_MS = 2_000
/** For a look at the records beside a sale or an invoice: a buyer is waiting. */
export const untilLongestLook = () => AbortSignal.timeout(5_000)

/** A request that makes a new record, and how to know that record among the others. */
export interface Making<Known extends { id: number }, Made> {
  /** What is sent: the same again is a second try, anything else a new wish. */
  body: object
  send: () => Promise<Made>
  /** The newest records before it was sent; null where they could not be read. */
  before: Promise<readonly Known[] | null>
  readNewest: () => Promise<readonly Known[]>
  isMade: (record: Known) => boolean
  /** What the lost answer would have said. */
  fromRecord: (record: Known) => Made | Promise<Made>
  /** Said where the answer was lost and nothing has been made. */
  missingText: string
}

/** The last request that nobody has seen answered. */
export interface Unanswered<Known extends { id: number }, Made> {
  current: Making<Known, Made> | null
}

async function lookFor<Known extends { id: number }, Made>(making: Making<Known, Made>): Promise<Known | undefined> {
  const before = await making.before
  if (!before) throw new Error('Nothing tells a new record from an old one')
  const newest = await making.readNewest()
  return newest.find((record) => making.isMade(record) && !before.some(({ id }) => id === record.id))
}

/**
 * For sales and invoices, which a lost answer must not double: the record is looked for before the button works again,
 * and once more before the same is sent again. The function answers nothing where nothing is known to be made.
 * A form that stands as it was when somebody comes back to it keeps `outliving` beside itself.
 */
export function useMadeOnce<Known extends { id: number }, Made>(
  { write, setError }: Write,
  outliving?: Unanswered<Known, Made>,
) {
  const own = useRef<Making<Known, Made>>(null)
  const unanswered = outliving ?? own

  return async (making: Making<Known, Made>, call?: WriteCall): Promise<Made | undefined> => {
    let made: Made | undefined
    let isMissing = false

    async function send() {
      const earlier = unanswered.current
      const isRetry = earlier && JSON.stringify(earlier.body) === JSON.stringify(making.body)
      const found = isRetry ? await lookFor(earlier).catch(() => undefined) : undefined
      await making.before
      made = await (found ? making.fromRecord(found) : making.send())
    }
    async function reread() {
      unanswered.current = making
      const lookLater = () => wait(SECOND_LOOK_MS).then(() => lookFor(making))
      const found = (await lookFor(making)) ?? (await lookLater())
      if (found) made = await making.fromRecord(found)
      else isMissing = true
    }

    await write(send, { ...call, reread })
    if (isMissing) setError(making.missingText)
    if (made === undefined) return undefined
    unanswered.current = null
    setError(null)
    return made
  }
}
