import { X } from 'lucide-react'
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { watchTypedText } from '@/core/typedText'
import { mayLeave, PlaceContext, useOwnPlace } from '@/core/unsaved'
import { addDialog, levelAbove } from '@/ui_kit/layers'
import { FADE, leave, move, type Spring, springTiming } from '@/ui_kit/movement'
import { dragToClose } from '@/ui_kit/sheetDrag'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useResting } from '@/ui_kit/useResting'
import { haptic } from './native'
import { LEAVING_MS, useIsLeaving } from './Presence'
import { useKeyboardHeight } from './useKeyboardHeight'
import './BottomSheet.css'

const SHEET_SPRING: Spring = { stiffness: 380, damping: 36, mass: 1 }
const LEAVING = { duration: LEAVING_MS, easing: 'cubic-bezier(0.4, 0, 1, 1)' }
const DRAG = { give: 0.65, closingTravel: 80, closingSpeed: 500 }
const BELOW = { transform: 'translateY(100%)' }

interface BottomSheetProps {
  /** The cross, the backdrop, a drag, Escape and Android's Back: all ask first about what is typed in it. */
  onClose: () => unknown
  /** It can't be left while a write is on its way: nobody would see the answer. */
  isBusy?: boolean
  /** Closing would lose more than the text in its fields: a choice, what was scanned. */
  isDirty?: boolean
  title?: ReactNode
  subtitle?: ReactNode
  /** Beside the title. */
  actions?: ReactNode
  /** Its name for a screen reader, where the title is no plain text. */
  label?: string
  footer?: ReactNode
  /** At least this; what opens later always lies above. */
  zIndex?: number
  isTall?: boolean
  /** The frame and its grab bar only: the content brings its own title line. */
  isBare?: boolean
  /** A head of its own in place of the title line; the sheet is dragged by it too. */
  header?: ReactNode
  className?: string
  children: ReactNode
}

/** What nearly every dialog of the phone opens in. Mount it while it is open; inside a `Presence` it also slides away. */
export function BottomSheet(props: BottomSheetProps) {
  const { onClose, title, subtitle, actions, label, footer, zIndex = 60, isTall, isBare, className = '' } = props
  const layer = useRef<HTMLDivElement>(null)
  const backdrop = useRef<HTMLDivElement>(null)
  const sheet = useRef<HTMLDivElement>(null)
  const strip = useRef<HTMLDivElement>(null)
  const [opener] = useState(() => document.activeElement)
  const isLeaving = useIsLeaving()
  const place = useOwnPlace(!isLeaving && props.isDirty)
  const leaveSheet = () => !props.isBusy && mayLeave(place) && onClose()
  const close = useRef(leaveSheet)
  close.current = leaveSheet
  const keyboard = useKeyboardHeight()
  useResting(sheet, Boolean(props.isBusy) && !isLeaving, '.ph-sheet-body')

  useLayoutEffect(() => {
    if (!layer.current || !backdrop.current || !sheet.current || !strip.current) return
    if (isLeaving) {
      const away = [move(sheet.current, [BELOW], LEAVING), move(backdrop.current, [{ opacity: 0 }], LEAVING)]
      return leave(away, () => {})
    }
    layer.current.style.zIndex = String(levelAbove(zIndex, layer.current))
    move(sheet.current, [BELOW, { transform: 'none' }], springTiming(SHEET_SPRING))
    move(backdrop.current, [{ opacity: 0 }, { opacity: 1 }], FADE)
    const stopWatching = watchTypedText(sheet.current, place)
    const removeDialog = addDialog({ element: sheet.current, onClose: () => close.current(), opener })
    const endDrag = dragToClose(sheet.current, () => closeByHand(close.current), { ...DRAG, handle: strip.current })
    return () => {
      removeDialog()
      endDrag()
      stopWatching()
    }
  }, [isLeaving, zIndex, opener, place])

  return (
    <ThemedPortal>
      <div ref={layer} className="ph-sheet-layer" inert={isLeaving} aria-hidden={isLeaving || undefined}>
        <div ref={backdrop} className="ph-sheet-backdrop" aria-hidden onClick={leaveSheet} />
        <div
          ref={sheet}
          role="dialog"
          aria-modal
          aria-label={label ?? (typeof title === 'string' ? title : undefined)}
          tabIndex={-1}
          className={`ph-sheet ${className}`}
          data-tall={isTall || undefined}
          data-keyboard={keyboard > 0 || undefined}
          style={{ '--keyboard': `${keyboard}px` } as CSSProperties}
        >
          <div ref={strip} className="ph-sheet-strip">
            {props.header}
            {!isBare && !props.header && (
              <header>
                <div>
                  {title && <h2>{title}</h2>}
                  {subtitle && <p>{subtitle}</p>}
                </div>
                {actions}
                <button type="button" aria-label="Закрити" data-no-drag onClick={() => closeByHand(leaveSheet)}>
                  <X size={20} aria-hidden />
                </button>
              </header>
            )}
          </div>
          <PlaceContext value={place}>
            <div className="ph-sheet-body">{props.children}</div>
            {footer && <footer className="ph-sheet-foot">{footer}</footer>}
          </PlaceContext>
        </div>
      </div>
    </ThemedPortal>
  )
}

function closeByHand(onClose: () => unknown) {
  haptic()
  onClose()
}
