import type { KeyboardEvent } from 'react'

/**
 * For a list that saves each choice: on Windows the arrow keys change a closed one at every step, and whoever goes from
 * the first to the third would save the second as well. Here they open it, and Enter saves one.
 */
export function openList(event: KeyboardEvent<HTMLSelectElement>) {
  const { key, altKey, currentTarget: list } = event
  if (altKey || (key !== 'ArrowDown' && key !== 'ArrowUp') || !('showPicker' in list)) return
  event.preventDefault()
  list.showPicker()
}
