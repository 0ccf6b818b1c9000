import { useEffect } from 'react'
import { latinKeys } from './latinKeys'
import { isCovered } from './layers'
import { strayCodes } from './strayCodes'
import { isField, typeInto } from './useCaughtCodes'

const searchInSight = () =>
  [...document.querySelectorAll<HTMLInputElement>('.kx-search input')].find(
    (field) => field.checkVisibility() && !isCovered(field),
  )

/**
 * A code scanned while no field has the focus goes to the search above the list. It would be lost, and its Enter would
 * press the last button again: print one more label, take a mark off.
 */
export default function ScannedSearch() {
  useEffect(() => {
    const hearCode = strayCodes()
    const catchCode = (event: KeyboardEvent) => {
      const scanned = isField(document.activeElement) ? null : hearCode(event, '')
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
