import { createContext, memo, type ReactNode, useId, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { watchTypedText } from '@/core/typedText'
import { type IsUnsaved, mayLeave, PlaceContext, useOwnPlace } from '@/core/unsaved'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { type DialogForm, hideDialog, showDialog } from './dialogMovement'
import { addDialog, holdBodyClass, levelAbove } from './layers'
import { dragToClose } from './sheetDrag'
import { useModalHistory } from './useModalHistory'
import { usePressBeside } from './usePressBeside'
import { useResting } from './useResting'

interface LiquidGlassModalProps {
  open: boolean
  /**
   * Escape, a press beside the card, a sheet pulled down, and Back. What is typed in it is asked about first, as it is
   * by the cross of its `LGHeader`. Answering false keeps it open.
   */
  onClose?: () => unknown
  /** It can't be left while a write is on its way: nobody would see the answer. */
  isBusy?: boolean
  /** Closing would lose more than the text in its fields: a choice, an earlier step. */
  isDirty?: IsUnsaved
  children?: ReactNode
  maxWidth?: number | string
  /** On a phone the card becomes a bottom sheet. */
  mobileSheet?: boolean
  /** Keeps everything as it is, out of sight. */
  hidden?: boolean
  zIndex?: number
  fullscreen?: boolean
  /** Name for screen readers where no `LGHeader` gives one. */
  label?: string
}

interface DialogFrame {
  /** Names the dialog: its header's title takes it. */
  titleId?: string
  /** Closes by `close`, unless something typed or a running write keeps it open. */
  leaveBy: (close: (() => unknown) | undefined) => unknown
}
export const DialogFrameContext = createContext<DialogFrame>({ leaveBy: (close) => close?.() })

/** Owners often drop their content together with `open`: what leaves the page keeps its last look. */
const LastLook = memo(
  ({ children }: { isLive: boolean; children: ReactNode }) => children,
  (_, next) => !next.isLive,
)

export function LiquidGlassModal(props: LiquidGlassModalProps) {
  const { open } = props
  const [last, setLast] = useState({ isOpen: open, isPresent: open, opening: 0 })
  // Each opening begins anew, also while the last one is still leaving: it may have been about something else.
  if (open !== last.isOpen) setLast({ isOpen: open, isPresent: true, opening: last.opening + Number(open) })
  if (!last.isPresent) return null
  return <Dialog key={last.opening} {...props} onGone={() => setLast({ ...last, isPresent: false })} />
}

function Dialog({
  open,
  onClose,
  children,
  maxWidth = 560,
  mobileSheet = true,
  hidden = false,
  zIndex = 1200,
  fullscreen = false,
  label,
  isBusy = false,
  isDirty = false,
  onGone,
}: LiquidGlassModalProps & { onGone: () => void }) {
  const isPhone = useIsMobile()
  const form: DialogForm = fullscreen ? 'fullscreen' : isPhone && mobileSheet ? 'sheet' : 'card'
  const titleId = useId()
  const outer = useRef<HTMLDivElement>(null)
  const inner = useRef<HTMLDivElement>(null)
  const [opener] = useState(() => document.activeElement)
  const place = useOwnPlace(open && isDirty)
  const latest = useRef({ onClose, onGone, form, isBusy })
  latest.current = { onClose, onGone, form, isBusy }
  const frame = useMemo<DialogFrame>(
    () => ({ titleId, leaveBy: (close) => !latest.current.isBusy && mayLeave(place) && close?.() }),
    [titleId, place],
  )
  const leaveDialog = () => frame.leaveBy(latest.current.onClose)

  // On a phone or a tablet Back is the way out of whatever covers the page.
  useModalHistory(open && (isPhone || fullscreen || NO_AUTO_KEYBOARD), leaveDialog)
  useResting(inner, open && isBusy, '.lg-body')
  const beside = usePressBeside(leaveDialog)

  useLayoutEffect(() => {
    const [layer, card] = [outer.current, inner.current]
    if (!layer || !card) return
    const { form } = latest.current
    return open ? showDialog(layer, card, form) : hideDialog(layer, card, form, () => latest.current.onGone())
  }, [open])

  useLayoutEffect(() => {
    const [layer, card] = [outer.current, inner.current]
    if (!open || !layer || !card) return
    layer.style.zIndex = String(levelAbove(zIndex, layer))
    const stopWatching = watchTypedText(card, place)
    const removeDialog = addDialog({ element: card, onClose: () => frame.leaveBy(latest.current.onClose), opener })
    return () => {
      removeDialog()
      stopWatching()
    }
  }, [open, opener, zIndex, place, frame])

  useLayoutEffect(() => {
    if (open && fullscreen) return holdBodyClass('has-fullscreen-modal')
  }, [open, fullscreen])

  // What was open over it could give the focus back to nothing that is out of sight.
  const focused = useRef<Element | null>(null)
  useLayoutEffect(() => {
    const card = inner.current
    if (hidden) focused.current = card?.contains(document.activeElement) ? document.activeElement : card
    else if (document.activeElement === document.body && focused.current instanceof HTMLElement)
      focused.current.focus({ preventScroll: true })
  }, [hidden])

  const coversPhone = open && (form === 'sheet' || (isPhone && fullscreen))
  useLayoutEffect(() => {
    if (coversPhone) return holdBodyClass('kx-sheet-open')
  }, [coversPhone])

  useLayoutEffect(() => {
    if (open && form === 'sheet' && inner.current)
      return dragToClose(inner.current, () => frame.leaveBy(latest.current.onClose))
  }, [open, form, frame])

  const content = (
    // The key keeps what is typed when a narrower window gives the dialog another form.
    <DialogFrameContext key="content" value={frame}>
      <PlaceContext value={place}>
        <LastLook isLive={open}>{children}</LastLook>
      </PlaceContext>
    </DialogFrameContext>
  )
  const shared = {
    ref: inner,
    role: 'dialog',
    'aria-modal': true,
    'aria-label': label,
    'aria-labelledby': label ? undefined : titleId,
    tabIndex: -1,
  } as const
  const outerStyle = { visibility: hidden ? ('hidden' as const) : undefined }

  if (fullscreen)
    return (
      <div ref={outer} className="lg-full-layer" style={outerStyle} inert={!open}>
        <div {...shared} className="lg-fullscreen">
          {content}
        </div>
      </div>
    )
  return (
    <div
      ref={outer}
      role="presentation"
      className="lg-backdrop kx-shade"
      data-form={form}
      style={outerStyle}
      inert={!open}
      {...beside}
    >
      <div {...shared} className="lg-card" style={{ maxWidth: form === 'sheet' ? '100%' : maxWidth }}>
        {form === 'sheet' && <div className="lg-grab" />}
        {content}
      </div>
    </div>
  )
}
