import type { Place } from '../screen_kit/NpPlacePicker'

interface Asked {
  city: Place | null
  branch: Place | null
  /** What was searched for and not chosen. */
  cityText: string
}

/** Town and branch count only together; else what was written in words does. Null while only a part of it is there. */
export function saleAddress({ city, branch, cityText }: Asked, inWords: string): string | null {
  if (city && branch) return `${city.name}, ${branch.name}`
  const words = inWords.trim()
  return !words && (city || cityText.trim()) ? null : words
}
