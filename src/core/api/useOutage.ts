import { useEffect, useState } from 'react'
import { mutate, SWRConfig } from 'swr'
import { isCutOff, isRefusal, isUnanswered, isUnclear } from './failures'
import { request } from './requests'

const EVERY_MS = 5_000
const PATIENCE_MS = 10_000

const { cache } = SWRConfig.defaultValue
const problemOf = (key: string): unknown => cache.get(key)?.error
/** A gateway's page, a server that starts anew, no network: none of it is about what was asked for. */
const isPassing = (problem: unknown) =>
  isUnanswered(problem) || isUnclear(problem) || (isRefusal(problem) && [502, 503].includes(problem.status))

async function isServerThere(): Promise<boolean> {
  if (isCutOff()) return false
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), PATIENCE_MS)
  try {
    const answer = await request('/api/auth/me', { signal: patience.signal })
    // A refusal is an answer too; a page is not, whatever its status says.
    return answer.status < 500 && typeof (await answer.json()) === 'object'
  } catch {
    return false
  } finally {
    clearTimeout(timer)
  }
}

/**
 * Since when the server has not answered; null while it does. What failed meanwhile is read again as soon as it is back:
 * one small request asks for all, so that nobody storms a server that has just started.
 */
export function useOutage(): number | null {
  const [since, setSince] = useState<number | null>(null)
  useEffect(() => {
    /** Read again already. What fails for a reason of its own is left alone until it has worked once. */
    const tried = new Set<string>()
    let isAway = false
    let isLooking = false
    async function look() {
      if (isLooking || document.hidden) return
      for (const key of tried) if (!problemOf(key)) tried.delete(key)
      const findMissed = () => [...cache.keys()].filter((key) => !tried.has(key) && isPassing(problemOf(key)))
      if (!isAway && !isCutOff() && findMissed().length === 0) return
      isLooking = true
      const wasAway = isAway
      isAway = !(await isServerThere())
      isLooking = false
      // A computer that has just woken is without a network for a moment: that is nothing to tell.
      if (isAway) {
        tried.clear()
        if (wasAway) setSince((known) => known ?? Date.now() - EVERY_MS)
        return
      }
      setSince(null)
      const missed = new Set(findMissed())
      for (const key of missed) tried.add(key)
      void mutate((key) => missed.has(key as string))
    }
    const timer = setInterval(look, EVERY_MS)
    window.addEventListener('online', look)
    return () => {
      clearInterval(timer)
      window.removeEventListener('online', look)
    }
  }, [])
  return since
}
