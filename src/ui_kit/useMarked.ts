import { type KeyboardEvent, useId, useState } from 'react'

/**
 * The arrow keys walk through what a field offers while the focus stays in it, and Enter takes the marked one. None is
 * marked at first: Enter then does what it always does there.
 */
export function useMarked<T extends object>(items: readonly T[], onPick: (item: T) => void) {
  const listId = useId()
  // The item, not its place: a late answer puts another one there.
  const [marked, setMarked] = useState<T>()
  if (marked && !items.includes(marked)) setMarked(undefined)
  const at = marked ? items.indexOf(marked) : -1
  const idOf = (index: number) => `${listId}-${index}`

  return {
    listId,
    field: {
      'aria-controls': items.length ? listId : undefined,
      'aria-activedescendant': at < 0 ? undefined : idOf(at),
    },
    optionOf: (index: number) => ({ id: idOf(index), 'aria-selected': index === at }),
    /** True when the list has taken the key. */
    handleKey(event: KeyboardEvent): boolean {
      const next = { ArrowDown: Math.min(at + 1, items.length - 1), ArrowUp: at - 1 }[event.key] ?? -1
      // Typing on, or a step up from the first one, means the text again.
      setMarked(items[next])
      document.getElementById(idOf(next))?.scrollIntoView({ block: 'nearest' })
      const isPicked = event.key === 'Enter' && marked !== undefined
      if (isPicked) onPick(marked)
      const isTaken = isPicked || next >= 0 || (event.key === 'ArrowUp' && at === 0)
      if (isTaken) event.preventDefault()
      return isTaken
    },
  }
}
