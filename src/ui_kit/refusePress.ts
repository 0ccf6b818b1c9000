import type { SyntheticEvent } from 'react'

/**
 * The `onClickCapture` of rows that still answer the letter before: marking them as inert would restyle every one of
 * their cells at each key press of a search.
 */
export function refusePress(event: SyntheticEvent) {
  // Presses in a dialog that a row has opened come here too, through its portal.
  if (event.target instanceof Node && !event.currentTarget.contains(event.target)) return
  event.preventDefault()
  event.stopPropagation()
}
