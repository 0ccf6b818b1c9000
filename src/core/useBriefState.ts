import { useEffect, useState } from 'react'
import { afterSeen } from './afterSeen'

/** State that goes back to `rest` once it has been seen for `ms`; a function says how long each value stays, or for ever. */
export function useBriefState<T>(rest: T, ms: number | undefined | ((value: T) => number | false | undefined)) {
  const [value, setValue] = useState(rest)
  const shownMs = typeof ms === 'function' ? ms(value) : ms
  useEffect(() => {
    if (value === rest || !shownMs) return
    return afterSeen(() => setValue(rest), shownMs)
  }, [value, rest, shownMs])
  return [value, setValue] as const
}
