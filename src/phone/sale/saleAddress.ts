import type { Place } from '../screen_kit/NpPlacePicker'

interface Asked {
  city: Place | null
  branch: Place | null
  /** What was searched for and not chosen. */
  cityText: string
}

/** Town and branch count only together; else what was written in words does. */
export function saleAddress({ city, branch, cityText }: Asked, inWords: string): string {
  if (city && branch) return `${city.name}, ${branch.name}`
  const words = inWords.trim()
  if (!words && (city || cityText.trim()))
    throw new Error('Адреса неповна: оберіть місто й відділення або приберіть введене')
  return words
}
