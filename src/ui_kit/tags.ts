export interface PopularTag {
  tag: string
  count?: number
}

const LONGEST = 32
const SUGGESTED = 6
const lower = (text: string) => text.toLowerCase()
const holds = (tags: readonly string[], tag: string) => tags.some((one) => lower(one) === lower(tag))

/** The list with one more tag; the same list when there is nothing to add. */
export function withTag(tags: readonly string[], typed: string): readonly string[] {
  const tag = typed.trim().slice(0, LONGEST).trim()
  return !tag || holds(tags, tag) ? tags : [...tags, tag]
}

export function suggestedTags(popular: readonly PopularTag[], tags: readonly string[], typed: string): PopularTag[] {
  const words = lower(typed.trim())
  return popular.filter(({ tag }) => !holds(tags, tag) && lower(tag).includes(words)).slice(0, SUGGESTED)
}
