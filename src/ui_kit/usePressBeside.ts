import { type PointerEvent, type SyntheticEvent, useRef } from 'react'
import { isPressTaken } from './layers'

/**
 * For the ground that a dialog lies on: a press there closes it. One that began inside does not count, as when
 * somebody selects text in a field and lets go beside the card, nor does one that puts away a list or calendar.
 */
export function usePressBeside(close: (() => unknown) | undefined) {
  const beganBeside = useRef(false)
  const isBeside = (event: SyntheticEvent) => event.target === event.currentTarget
  return {
    onPointerDown: (event: PointerEvent) => {
      beganBeside.current = isBeside(event) && !isPressTaken()
    },
    onClick: (event: SyntheticEvent) => {
      event.stopPropagation() // else a dialog opened from a row would press the row
      if (isBeside(event) && beganBeside.current) close?.()
    },
  }
}
