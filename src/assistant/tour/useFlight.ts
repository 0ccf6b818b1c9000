import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { move, springTiming } from '@/ui_kit/movement'
import { pageBox, pageHeight } from '../mascot/pageBox'
import type { Assistant } from '../widget/useAssistant'
import { besideHint, besideStop, type Placement } from './placement'
import type { TourStop } from './tourStops'

type DockRef = RefObject<HTMLElement | null>
const HINT_MS = 14_000

/** Leads to the page of the tour's stop, once: the dock is gone on some pages, and would do it again at each return. */
export function useTourPages({ stop, shell }: Assistant) {
  const goTo = useEffectEvent(({ page }: TourStop) => {
    if (page && page !== shell.page) shell.setPage(page)
  })
  // At once: the panel's own step in the history ends as the tour begins, and would take a later page back with it.
  useLayoutEffect(() => {
    if (stop) goTo(stop)
  }, [stop])
}

/** The dock's place beside the tour's stop or the hint. */
export function useFlight({ panel, update, stop, isNarrow }: Assistant, dock: DockRef): Placement | null {
  const { guideHint, open } = panel
  useEffect(() => {
    if (!guideHint) return
    const timer = setTimeout(() => update({ guideHint: null }), HINT_MS)
    return () => clearTimeout(timer)
  }, [guideHint, update])

  const target = stop ? `[data-nav="${stop.nav}"]` : guideHint?.sel
  const placement = useSpotlight(isNarrow ? undefined : target, Boolean(stop), dock)
  const flight = (open ? stop : guideHint) ? placement : null
  useGlide(flight, dock)
  return flight
}

/** Marks the target, which may come late or move. While it is missing, the last placement stays. */
function useSpotlight(target: string | undefined, isStop: boolean, dock: DockRef) {
  const [placement, setPlacement] = useState<Placement | null>(null)
  useEffect(() => {
    if (!target) return setPlacement(null)
    let marked: Element | undefined
    const placeSpotlight = () => {
      const element = [...document.querySelectorAll(target)].find((one) => one.getClientRects().length > 0)
      if (element !== marked) marked?.removeAttribute('data-gb-spot')
      if (!element) return
      if (!marked) element.scrollIntoView({ block: 'nearest', inline: 'nearest' })
      marked = element
      element.toggleAttribute('data-gb-spot', true)
      const panelHeight = dock.current?.querySelector<HTMLElement>('.gb-panel')?.offsetHeight
      const box = pageBox(element)
      const found = isStop ? besideStop(box, pageHeight(), panelHeight) : besideHint(box, pageHeight())
      setPlacement((known) => (JSON.stringify(known) === JSON.stringify(found) ? known : found))
    }
    placeSpotlight()
    const timer = setInterval(placeSpotlight, 400)
    window.addEventListener('resize', placeSpotlight)
    return () => {
      clearInterval(timer)
      window.removeEventListener('resize', placeSpotlight)
      marked?.removeAttribute('data-gb-spot')
    }
  }, [target, isStop, dock])
  return placement
}

/** The dock is at its new place at once, and is seen springing there from where it stood. */
function useGlide(flight: Placement | null, dock: DockRef) {
  const stood = useRef<{ left: number; top: number }>(undefined)
  useLayoutEffect(() => {
    const element = dock.current
    if (!element) return
    const from = stood.current
    const to = flight ?? { left: element.offsetLeft, top: element.offsetTop }
    stood.current = to
    if (!from || !flight) return
    const start = `translate(${from.left - to.left}px, ${from.top - to.top}px)`
    move(element, [{ transform: start }, { transform: 'none' }], springTiming({ stiffness: 140, damping: 20, mass: 1 }))
  }, [flight, dock])
}
