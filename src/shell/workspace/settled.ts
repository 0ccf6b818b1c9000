import { createContext, useCallback, useContext, useEffect, useRef, useState } from 'react'
import { isAwaiting } from '@/core/api/requests'
import { whenIdle } from '@/core/loading/idle'
import { kyivToday } from '@/core/time'

/** True once the first page shows its content: what nobody waits for starts only then. */
export const Settled = createContext(false)
export const useIsSettled = () => useContext(Settled)

const LONGEST = 10_000

/** The first body says that it is on the page; it settles when no answer is awaited any more and the browser has time. */
export function useSettling() {
  const [isSettled, setSettled] = useState(false)
  const hasBody = useRef(false)
  useEffect(() => {
    const start = performance.now()
    const timer = setInterval(() => {
      // A page that fails or never ends must not keep the rest away.
      if ((!hasBody.current || isAwaiting()) && performance.now() - start < LONGEST) return
      clearInterval(timer)
      whenIdle(() => {
        // Its first day takes longer than drawing ten orders: the next page shall not wait for that.
        kyivToday()
        setSettled(true)
      }, 2_000)
    }, 100)
    return () => clearInterval(timer)
  }, [])
  const onBody = useCallback(() => {
    hasBody.current = true
  }, [])
  return { isSettled, onBody }
}
