import { isSameValue } from '../merged'
import type { Addressed, AnswerTo } from './contract'
import { apiFetcher, begunAmong, patchReads, readingAnew, refreshKeys, setRead } from './reads'
import { watchSending } from './useWrite'

/** A record as it is now, past whatever is kept of it. Who shows it then shows this answer, without a request of his own. */
export async function readNow<A extends Addressed<'GET'>>(address: A): Promise<AnswerTo<'GET', A>> {
  const answer = await readingAnew(() => apiFetcher<AnswerTo<'GET', A>>(address))
  await setRead(address, answer)
  return answer
}

/**
 * For what is new in a list, gone from it, or changed there without a form: it ends when the `lists` show it, or as it is
 * refused. `others` tell of it too, and nobody waits for them.
 *
 *     export const addTask = (task: TaskFields) => thenRefreshed(sendJson('POST', '/api/tasks', task), '/api/tasks')
 */
export async function thenRefreshed<T>(
  write: Promise<T>,
  lists: string | readonly string[],
  ...others: string[]
): Promise<T> {
  function refresh() {
    const shown = refreshKeys(...[lists].flat())
    if (others.length > 0) void refreshKeys(...others)
    return shown
  }
  const answer = await write.catch((problem) => {
    // News as well: what it was about may have been changed by somebody else.
    void refresh()
    throw problem
  })
  await refresh()
  return answer
}

/**
 * For what is sent as it is chosen: one that is stored has not failed, though its answer was lost. `address` tells it.
 *
 *     sendJson('PUT', PREFS, { kopecks }).catch(unlessStored(PREFS, having({ kopecks })))
 */
export function unlessStored<A extends Addressed<'GET'>>(address: A, isStored: (now: AnswerTo<'GET', A>) => boolean) {
  const mayHaveCounted = watchSending()
  const look = async () => isStored(await readingAnew(() => apiFetcher<AnswerTo<'GET', A>>(address)))
  return async (problem: unknown): Promise<undefined> => {
    if (!mayHaveCounted(problem) || !(await look().catch(() => false))) throw problem
  }
}

/** As `refreshKeys`, but fails unless the screen then shows fresh answers: the `reread` of a write whose answer was lost. */
export async function rereadKeys(...prefixes: string[]) {
  const refreshed = readingAnew(() => refreshKeys(...prefixes))
  // The cache keeps its reads' failures to itself; they have all begun by now.
  const reads = begunAmong(prefixes).map(([, answer]) => answer)
  if (reads.length === 0) throw new Error(`Nothing on the screen reads ${prefixes.join(', ')}`)
  await Promise.all([refreshed, ...reads])
}

/**
 * For a switch that `address` tells of: `change` turns it in an answer. That also tells whether a write is stored whose own
 * answer was lost, and shows it where the address can't be read again.
 *
 *     turnedIn(PREFS, (prefs) => ({ ...prefs, [key]: isOn }), sendJson('POST', PREFS, { [key]: isOn }))
 */
export function turnedIn<A extends Addressed<'GET'>, T>(
  address: A,
  change: (known: AnswerTo<'GET', A>) => AnswerTo<'GET', A>,
  write: Promise<T>,
  ...others: string[]
) {
  async function turn() {
    const answer = await write.catch(unlessStored(address, (now) => isSameValue(change(now), now)))
    await patchReads(address, change)
    return answer
  }
  return thenRefreshed(turn(), address, ...others)
}
