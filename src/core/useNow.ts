import { useEffect, useState } from 'react'

/** The time, anew every so many milliseconds; null stops it. */
export function useNow(everyMs: number | null): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (everyMs === null) return
    const look = () => setNow(Date.now())
    // After a rest the last time is an old one.
    look()
    const timer = setInterval(look, everyMs)
    return () => clearInterval(timer)
  }, [everyMs])
  return now
}
