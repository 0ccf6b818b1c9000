import { type MouseEvent, type PointerEvent, type SyntheticEvent, useRef } from 'react'
import { isFirstClick } from './atFirstClick'

/**
 * For what a press opens over the page: the second half of a double click was meant for what stood there before. It
 * neither closes what the first half has opened, nor presses anything in it.
 */
export function useOwnPresses() {
  const wasPressed = useRef(false)
  return {
    onClickCapture: (event: MouseEvent) => {
      if (isFirstClick(event)) wasPressed.current = true
      if (wasPressed.current) return
      event.preventDefault()
      event.stopPropagation()
    },
  }
}

/**
 * For the ground that a dialog lies on: a press there closes it. One that began inside does not count, as when
 * somebody selects text in a field and lets go beside the card.
 */
export function usePressBeside(close: (() => unknown) | undefined) {
  const beganBeside = useRef(false)
  const isBeside = (event: SyntheticEvent) => event.target === event.currentTarget
  return {
    ...useOwnPresses(),
    onPointerDown: (event: PointerEvent) => {
      beganBeside.current = isBeside(event)
    },
    onClick: (event: SyntheticEvent) => {
      event.stopPropagation() // else a dialog opened from a row would press the row
      if (isBeside(event) && beganBeside.current) close?.()
    },
  }
}
