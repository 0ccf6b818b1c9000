import { wait } from '../time'
import { useIsGone } from '../useIsGone'
import { isUnanswered } from './failures'

const AGAIN_MS = 3_000

export const CODE_WAITS = 'Немає звʼязку: код почекає й додасться сам'

/**
 * For a read that nobody would notice missing: who scans one piece after another looks at the goods, not at the screen.
 * Without a network it is asked for until it is answered, as long as the component is there.
 */
export function useUntilAnswered(onSilence: () => void) {
  const isGone = useIsGone()
  return async function ask<T>(read: () => Promise<T>): Promise<T> {
    for (;;) {
      try {
        return await read()
      } catch (problem) {
        if (!isUnanswered(problem) || isGone.current) throw problem
        onSilence()
        await wait(AGAIN_MS)
      }
    }
  }
}
