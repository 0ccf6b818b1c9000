import { type RefObject, useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { isLayerOpen } from '@/ui_kit/layers'
import type { Assistant } from './useAssistant'

/** So long it can be read, however busy the seller is. */
const READ_MS = 4_000
/** So long the pointer or the focus rests on what it wants; on its way to the mascot it only passes. */
const REST_MS = 300
/** As high as a row or a card: whatever is higher is the page itself. */
const ROW_PX = 200

const WORK = ['pointerdown', 'keydown']

/** An order's card or a dialog has the seller's attention. */
const isPageInUse = () =>
  isLayerOpen(document.querySelector('.gb-dock')) || document.querySelector('.kx-order-panel') !== null
/** Each is a child of the body, or changes its class or style while it is open. */
function onOpenings(look: () => void) {
  const openings = new MutationObserver(look)
  openings.observe(document.body, { childList: true, attributes: true })
  return () => openings.disconnect()
}
export const useIsPageInUse = () => useSyncExternalStore(onOpenings, isPageInUse)

/** What came up unasked folds as soon as the seller works on beside it, or wants to see what it covers. */
export function useMakingRoom({ panel, update }: Assistant, dock: RefObject<HTMLElement | null>) {
  const isUnasked = panel.open && panel.openedByItself && panel.mode === 'step'
  const hasBubble = !panel.open && panel.bubble !== null
  const makeRoom = useEffectEvent(() => update(isUnasked ? { open: false } : { bubble: null }))
  const handleWork = useEffectEvent((event: Event) => {
    const { target } = event
    if (target instanceof Node && dock.current?.contains(target)) return
    // On its way to the mascot, perhaps.
    if (event instanceof KeyboardEvent && event.key === 'Tab') return
    makeRoom()
  })
  const handleRest = useEffectEvent((target: EventTarget | null) => {
    if (target instanceof Element && isCovered(target, dock.current)) makeRoom()
  })
  useEffect(() => {
    if (!isUnasked && !hasBubble) return
    const ending = new AbortController()
    const options = { signal: ending.signal, capture: true, passive: true }
    const listen = () => {
      for (const event of isUnasked ? WORK : [...WORK, 'wheel']) window.addEventListener(event, handleWork, options)
    }
    // A card may also open by itself, for a link that led here.
    const ignoreOpenings = isUnasked ? onOpenings(() => isPageInUse() && makeRoom()) : undefined

    let rest: ReturnType<typeof setTimeout>
    const handleMove = ({ target }: Event) => {
      clearTimeout(rest)
      rest = setTimeout(() => handleRest(target), REST_MS)
    }
    const reading = setTimeout(() => {
      if (hasBubble) listen()
      for (const event of ['pointermove', 'focusin']) window.addEventListener(event, handleMove, options)
    }, READ_MS)
    if (isUnasked) listen()
    return () => {
      clearTimeout(reading)
      clearTimeout(rest)
      ignoreOpenings?.()
      ending.abort()
    }
  }, [isUnasked, hasBubble])
}

/** Whether the row or card that holds this element goes on beneath the panel or the bubble. */
function isCovered(element: Element, dock: Element | null) {
  const cover = dock?.querySelector('.gb-panel, .gb-bubble')?.getBoundingClientRect()
  if (!cover || dock?.contains(element)) return false
  for (let one: Element | null = element; one; one = one.parentElement) {
    const box = one.getBoundingClientRect()
    if (box.height > ROW_PX) return false
    if (box.right > cover.left && box.left < cover.right && box.bottom > cover.top && box.top < cover.bottom)
      return true
  }
  return false
}
