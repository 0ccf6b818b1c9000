import { X } from 'lucide-react'
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { focusInPlaceOf } from '@/ui_kit/focusPlace'
import { prefersStillness } from '@/ui_kit/movement'

interface Props {
  title: string
  /** Another one each time that it is asked for: it then comes into sight again. */
  opened: object
  onClose: () => void
  children: ReactNode
}
/** What scrolls: on a phone the whole panel. */
const SCROLLER = '.kx-order-panel.mobile, .kx-order-panel:not(.mobile) > .kx-op-body'

/** A form that stands on the card itself. */
export function Sheet({ title, opened, onClose, children }: Props) {
  const box = useRef<HTMLElement>(null)
  const opener = useRef<Element>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked for again, it scrolls into sight again
  useEffect(() => {
    // A little later: the menu that it was chosen from gives the focus back first.
    const timer = setTimeout(() => {
      if (!box.current?.contains(document.activeElement)) {
        opener.current = document.activeElement
        box.current?.focus({ preventScroll: true })
      }
      box.current?.scrollIntoView({ block: 'start', behavior: prefersStillness() ? 'auto' : 'smooth' })
    }, 30)
    return () => clearTimeout(timer)
  }, [opened])
  // It has scrolled the next step away, which is wanted again afterwards. Who has scrolled on meanwhile stays there.
  useLayoutEffect(() => {
    const sheet = box.current
    const card = sheet?.closest(SCROLLER)
    if (!sheet || !card) return
    const before = card.scrollTop
    // Whoever is quick has pressed something in the sheet before the focus comes there.
    if (!sheet.contains(document.activeElement)) opener.current = document.activeElement
    return () => {
      // The button that saved rests by now, and has left the focus to nobody.
      const isFocusFree = document.activeElement === document.body || sheet.contains(document.activeElement)
      if (isFocusFree && opener.current instanceof HTMLElement) {
        opener.current.focus({ preventScroll: true })
        // With the new status another button stands there.
        if (document.activeElement !== opener.current) focusInPlaceOf(opener.current)
      }
      if (sheet.getBoundingClientRect().bottom > card.getBoundingClientRect().top) card.scrollTop = before
    }
  }, [])
  return (
    <section ref={box} className="ocard-sheet" aria-label={title} tabIndex={-1}>
      <header>
        <h3>{title}</h3>
        <button type="button" className="lg-close" title="Сховати" aria-label="Сховати" onClick={onClose}>
          <X size={15} aria-hidden="true" />
        </button>
      </header>
      {children}
    </section>
  )
}
