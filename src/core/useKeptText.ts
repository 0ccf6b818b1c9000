import { useRef, useState } from 'react'
import { readKept } from './kept'
import { useKept } from './useKept'

/**
 * `useKept` for a text with choices beside it, such as a date or a colour. Until the text is begun they are the form's
 * own: they go with it, and no way out asks about them.
 */
export function useKeptText<T extends object>(key: string, start: T, isBegun: (value: T) => boolean) {
  const [kept, setKept, drop] = useKept(key, start)
  const [choices, setChoices] = useState<T>()
  // A late answer may change the form as well, long after it was drawn.
  const latest = useRef(choices)
  function setValue(next: T | ((now: T) => T)) {
    const value = next instanceof Function ? next(readKept<T>(key) ?? latest.current ?? start) : next
    latest.current = isBegun(value) ? undefined : value
    setChoices(latest.current)
    setKept(isBegun(value) ? value : start)
  }
  return [kept === start ? (choices ?? start) : kept, setValue, drop] as const
}
