import type { SyntheticEvent } from 'react'

/**
 * The `onClickCapture` of rows that still answer the letter before: marking them as inert would restyle every one of
 * their cells at each key press of a search.
 */
export function refusePress(event: SyntheticEvent) {
  event.preventDefault()
  event.stopPropagation()
}
