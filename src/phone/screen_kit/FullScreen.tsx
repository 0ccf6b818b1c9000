/*
 * Draws a modal view through a portal and registers it among the open dialogs for as long as it is
 * shown and not leaving. Touch start and touch end work as a pair through a ref: the first notes
 * where and when a gesture began, the second decides whether it was a swipe to the right that
 * closes the view.
 */
import { ChevronLeft } from 'lucide-react'
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { addDialog, levelAbove } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { haptic } from '../native'
import { useIsLeaving } from '../Presence'
import { useKeyboardHeight } from '../useKeyboardHeight'
import { IconButton } from './pieces'
import './FullScreen.css'

/**
 * Either limit is enough to close. A drag of 40 px in 60 ms makes 667 px/s and closes; the same 40
 * px in 200 ms makes 200 px/s and doesn't.
 */
const SWIPE_PX = 70
const SWIPE_PX_PER_S = 500

interface Props {
  label: string
  onClose: () => void
  closesBySwipe?: boolean
  isDark?: boolean
  className?: string
  children: ReactNode
}

/** A view over the whole display; its lower edge stays on top of the keyboard. */
export function FullScreen({ label, onClose, closesBySwipe, isDark, className = '', children }: Props) {
  const keyboard = useKeyboardHeight()
  const isLeaving = useIsLeaving()
  const view = useRef<HTMLDivElement>(null)
  const touched = useRef<{ x: number; y: number; at: number } | null>(null)
  const close = useEffectEvent(onClose)

  // A layout effect sets the level before the first paint. When leaving begins, the cleanup from
  // addDialog runs and nothing is registered again. The close event calls the latest onClose, so a
  // new callback doesn't cause a new registration.
  useLayoutEffect(() => {
    const element = view.current
    if (!element || isLeaving) return
    element.style.zIndex = String(levelAbove(70, element))
    return addDialog({ element, onClose: () => close() })
  }, [isLeaving])

  function handleTouchStart({ touches, target, timeStamp }: React.TouchEvent) {
    const touch = touches[0]
    // React passes events through portals to the parent component, so touches in a view opened
    // from this one arrive here too; the contains check leaves them out. Text areas and players
    // need sideways drags for themselves.
    const isOwn =
      target instanceof Element &&
      view.current?.contains(target) &&
      !target.closest('textarea, audio, video, [data-no-drag]')
    touched.current = touch && isOwn ? { x: touch.clientX, y: touch.clientY, at: timeStamp } : null
  }
  function handleTouchEnd({ changedTouches, timeStamp }: React.TouchEvent) {
    const [start, end] = [touched.current, changedTouches[0]]
    if (!closesBySwipe || !start || !end) return
    const travel = end.clientX - start.x
    // A shaky tap is fast too.
    if (travel <= Math.max(16, Math.abs(end.clientY - start.y))) return
    if (travel <= SWIPE_PX && (travel / (timeStamp - start.at)) * 1000 <= SWIPE_PX_PER_S) return
    haptic()
    onClose()
  }

  return (
    <ThemedPortal>
      <div
        ref={view}
        className={`pw-screen ${className}`}
        data-dark={isDark || undefined}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        inert={isLeaving}
        aria-hidden={isLeaving || undefined}
        data-keyboard={keyboard > 0 || undefined}
        style={{ bottom: keyboard }}
        onTouchStart={handleTouchStart}
        onTouchEnd={handleTouchEnd}
      >
        {children}
      </div>
    </ThemedPortal>
  )
}

export const BackButton = ({ onClick }: { onClick: () => void }) => (
  <IconButton label="Назад" onClick={onClick}>
    <ChevronLeft size={22} />
  </IconButton>
)
