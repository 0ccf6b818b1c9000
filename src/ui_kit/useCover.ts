import { type RefObject, useEffectEvent, useLayoutEffect } from 'react'
import { addDialog, closeTopLayer } from './layers'
import { useModalHistory } from './useModalHistory'

/**
 * For what covers the page without being a dialog of the kit: the keyboard stays in it and returns to where it came
 * from, and Escape and Back close what lies on top.
 */
export function useCover(cover: RefObject<HTMLElement | null>, isCovering: boolean, onClose: () => unknown) {
  const close = useEffectEvent(onClose)
  useModalHistory(isCovering, closeTopLayer)
  useLayoutEffect(() => {
    if (isCovering && cover.current) return addDialog({ element: cover.current, onClose: () => close() })
  }, [cover, isCovering])
}
