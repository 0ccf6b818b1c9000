import { type RefObject, useEffect, useEffectEvent } from 'react'
import { isLayerOpen } from '@/ui_kit/layers'
import type { Assistant } from './useAssistant'

/** So long a bubble can be read, however busy the seller is. */
const READ_MS = 4_000

const WORK = ['pointerdown', 'keydown']

/** An order's card or a dialog has the seller's attention. */
export const isPageInUse = () => isLayerOpen() || document.querySelector('.kx-order-panel') !== null

/** What came up unasked folds as soon as the seller works on beside it. */
export function useMakingRoom({ panel, update }: Assistant, dock: RefObject<HTMLElement | null>) {
  const isUnasked = panel.open && panel.openedByItself && panel.mode === 'step'
  const hasBubble = !panel.open && panel.bubble !== null
  const handle = useEffectEvent((event: Event) => {
    const { target } = event
    if (target instanceof Node && dock.current?.contains(target)) return
    // On its way to the mascot, perhaps.
    if (event instanceof KeyboardEvent && event.key === 'Tab') return
    update(isUnasked ? { open: false } : { bubble: null })
  })
  useEffect(() => {
    if (!isUnasked && !hasBubble) return
    const ending = new AbortController()
    const options = { signal: ending.signal, capture: true, passive: true }
    const listen = () => {
      for (const event of isUnasked ? WORK : [...WORK, 'wheel']) window.addEventListener(event, handle, options)
    }
    const timer = setTimeout(listen, isUnasked ? 0 : READ_MS)
    return () => {
      clearTimeout(timer)
      ending.abort()
    }
  }, [isUnasked, hasBubble])
}
