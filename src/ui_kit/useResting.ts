import { type RefObject, useLayoutEffect } from 'react'

/**
 * While a form is saved its fields rest: what somebody changed in them would go unsaved when it closes. They look as
 * before, and the focus comes back to where it was. Without `fields` the whole frame rests.
 */
export function useResting(frame: RefObject<HTMLElement | null>, isBusy: boolean, fields?: string) {
  useLayoutEffect(() => {
    if (!isBusy || !frame.current) return
    const focused = document.activeElement
    const resting = fields ? [...frame.current.querySelectorAll<HTMLElement>(fields)] : [frame.current]
    for (const one of resting) one.inert = true
    return () => {
      for (const one of resting) one.inert = false
      if (document.activeElement === document.body && focused instanceof HTMLElement && focused.isConnected)
        focused.focus({ preventScroll: true })
    }
  }, [frame, isBusy, fields])
}
