import { createContext, useContext, useEffect, useState } from 'react'
import { isAwaiting } from '@/core/api'

/** True once the first page shows its content: what nobody waits for starts only then. */
export const Settled = createContext(false)
export const useIsSettled = () => useContext(Settled)

const LONGEST = 10_000

/** Set in motion by the first body on the page; it settles when the body awaits no answer and the browser has time. */
export function useSettling(hasBody: boolean): boolean {
  const [isSettled, setSettled] = useState(false)
  useEffect(() => {
    if (!hasBody) return
    const start = performance.now()
    let timer = 0
    const look = () => {
      timer = window.setTimeout(() => {
        if (isAwaiting() && performance.now() - start < LONGEST) look()
        else whenIdle(() => setSettled(true))
      }, 100)
    }
    look()
    return () => clearTimeout(timer)
  }, [hasBody])
  return isSettled
}

/** Safari has no idle callback. */
const whenIdle = (work: () => void) =>
  'requestIdleCallback' in window ? requestIdleCallback(work, { timeout: 2_000 }) : setTimeout(work, 200)
