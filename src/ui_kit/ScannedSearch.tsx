import { useEffect } from 'react'
import { cleanPasted } from '@/core/pasted'
import { latinKeys } from './latinKeys'
import { isCovered } from './layers'
import { strayCodes } from './strayCodes'
import { typeInto } from './useCaughtCodes'

// It comes with this, after the first rows: nobody pastes before them.
cleanPasted()

const searchInSight = () =>
  [...document.querySelectorAll<HTMLInputElement>('.kx-search input')].find(
    (field) => field.checkVisibility() && !isCovered(field),
  )

/** A list's tick or a filter that was chosen last would lose the code. */
const takesText = (element: Element | null) =>
  element?.matches('textarea, input:not([type="checkbox"], [type="radio"])') === true

/** Goods are counted with a scanner in one hand: the next code would become a part of this one's quantity. */
const FIGURE_IN_ROW = 'input[data-inline][inputmode]'

/**
 * A code scanned while no text field has the focus goes to the search above the list. It would be lost, and its Enter
 * would press the last button again: print one more label, take a mark off. One scanned into a figure in a row goes there
 * too, and the figure is saved as it was typed.
 */
export default function ScannedSearch() {
  useEffect(() => {
    const hearCode = strayCodes()
    const catchCode = (event: KeyboardEvent) => {
      const active = document.activeElement
      const figure = active instanceof HTMLInputElement && active.matches(FIGURE_IN_ROW) ? active : null
      const scanned = takesText(active) && !figure ? null : hearCode(event, figure?.value ?? '')
      if (!scanned) return
      event.preventDefault()
      event.stopPropagation()
      if (figure) typeInto(figure, scanned.before)
      const search = searchInSight()
      search?.focus({ preventScroll: true })
      if (search) typeInto(search, latinKeys(scanned.code))
    }
    window.addEventListener('keydown', catchCode, true)
    return () => window.removeEventListener('keydown', catchCode, true)
  }, [])
  return null
}
