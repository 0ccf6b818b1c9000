import { useEffect } from 'react'
import { latinKeys } from './latinKeys'
import { isCovered } from './layers'
import { strayCodes } from './strayCodes'
import { typeInto } from './useCaughtCodes'

const searchInSight = () =>
  [...document.querySelectorAll<HTMLInputElement>('.kx-search input')].find(
    (field) => field.checkVisibility() && !isCovered(field),
  )

/** A list's tick or a filter that was chosen last would lose the code. */
const takesText = (element: Element | null) =>
  element?.matches('textarea, input:not([type="checkbox"], [type="radio"])') === true

/**
 * A code scanned while no text field has the focus goes to the search above the list. It would be lost, and its Enter
 * would press the last button again: print one more label, take a mark off.
 */
export default function ScannedSearch() {
  useEffect(() => {
    const hearCode = strayCodes()
    const catchCode = (event: KeyboardEvent) => {
      const scanned = takesText(document.activeElement) ? null : hearCode(event, '')
      if (!scanned) return
      event.preventDefault()
      event.stopPropagation()
      const search = searchInSight()
      search?.focus({ preventScroll: true })
      if (search) typeInto(search, latinKeys(scanned.code))
    }
    window.addEventListener('keydown', catchCode, true)
    return () => window.removeEventListener('keydown', catchCode, true)
  }, [])
  return null
}
