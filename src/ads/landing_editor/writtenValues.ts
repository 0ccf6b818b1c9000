import { tidied } from '../adsFormat'

/** The last value that the user has sent for each place in a record, as "/block:hero/content/title". */
export type Written = Map<string, string>

const plain = (value: unknown) => tidied(String(value))
const partsOf = (value: unknown) =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : undefined

/** Numbers are left out: a photo's changes with the others. */
function valuesOf(value: unknown, place = ''): [place: string, value: string][] {
  const parts = partsOf(value)
  if (parts) return Object.entries(parts).flatMap(([name, part]) => valuesOf(part, `${place}/${name}`))
  return typeof value === 'number' ? [] : [[place, plain(value)]]
}

export function noteWritten(written: Written, sent: object, known: object) {
  const before = new Map(valuesOf(known))
  for (const [place, value] of valuesOf(sent)) if (before.get(place) !== value) written.set(place, value)
}

/**
 * What the user's work and that of others began from. Where what he has written is there no longer, a save begun earlier
 * may have undone it: without a common beginning, he is asked.
 */
export function baseOf(known: unknown, now: unknown, written: Written, place = ''): unknown {
  const [before, latest] = [partsOf(known), partsOf(now)]
  if (!before) return written.get(place) === plain(known) && plain(now) !== plain(known) ? undefined : known
  const parts = Object.entries(before)
    .map(([name, part]) => [name, baseOf(part, latest?.[name], written, `${place}/${name}`)] as const)
    .filter(([, part]) => part !== undefined)
  return Array.isArray(before) ? parts.map(([, part]) => part) : Object.fromEntries(parts)
}
