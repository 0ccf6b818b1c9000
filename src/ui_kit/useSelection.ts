import { useCallback, useState } from 'react'

export interface Selection<Key> {
  /** In the order in which they were ticked. */
  selected: ReadonlySet<Key>
  has: (key: Key) => boolean
  /** Always the same function, so a row that is kept may hold it. */
  toggle: (key: Key) => void
  set: (keys: Iterable<Key>) => void
  clear: () => void
}

/** The ticked rows of a list. */
export function useSelection<Key>(initial: Iterable<Key> = []): Selection<Key> {
  const [selected, setSelected] = useState<ReadonlySet<Key>>(() => new Set(initial))
  const toggle = useCallback((key: Key) => {
    setSelected((before) => {
      const next = new Set(before)
      if (!next.delete(key)) next.add(key)
      return next
    })
  }, [])
  return {
    selected,
    has: (key) => selected.has(key),
    toggle,
    set: (keys) => setSelected(new Set(keys)),
    clear: () => setSelected(new Set()),
  }
}
