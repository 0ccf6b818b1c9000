import { useEffect, useState } from 'react'

/** State that goes back to `rest` by itself after `ms`; a function says how long each value stays, or for ever. */
export function useBriefState<T>(rest: T, ms: number | undefined | ((value: T) => number | false | undefined)) {
  const [value, setValue] = useState(rest)
  const shownMs = typeof ms === 'function' ? ms(value) : ms
  useEffect(() => {
    if (value === rest || !shownMs) return
    const timer = setTimeout(() => setValue(rest), shownMs)
    return () => clearTimeout(timer)
  }, [value, rest, shownMs])
  return [value, setValue] as const
}
