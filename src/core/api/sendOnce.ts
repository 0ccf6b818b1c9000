import { wait } from '../time'
import { SECOND_LOOK_MS, watchSending } from './useWrite'

/** A request that nobody has seen answered. */
export interface Sent<Body> {
  body: Body
  /** The records that were there before it; missing where they could not be read. */
  known?: readonly { id: number }[]
}
export interface Unanswered<Body> {
  current: Sent<Body> | null
}

/**
 * For what must not be made twice: after a lost answer `find` looks for it, and once more a little later. It fails where
 * nothing is found, and then what was sent stays in `unanswered`, to be looked for before anything else is sent.
 */
export async function sendOnce<Body, Made>(
  unanswered: Unanswered<Body>,
  sent: Sent<Body>,
  send: () => Promise<Made>,
  find: (problem: unknown) => Promise<Made>,
): Promise<Made> {
  const earlier = unanswered.current
  unanswered.current = sent
  const mayHaveCounted = watchSending()
  const made = await send().catch((problem) => {
    if (!mayHaveCounted(problem)) {
      unanswered.current = earlier
      throw problem
    }
    return find(problem).catch(() => wait(SECOND_LOOK_MS).then(() => find(problem)))
  })
  unanswered.current = null
  return made
}
