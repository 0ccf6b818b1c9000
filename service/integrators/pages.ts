import { addDays, dayStart, later } from '../core/days'
import { field } from '../core/fields'
import { fail } from './keyRoute'

/** Times leave in whole seconds: "2026-11-05T09:30:00Z". */
export const shownTime = (time: string): string => `${new Date(time).toISOString().slice(0, 19)}Z`
export const shownTimeOrNull = (time: string | null | undefined) => (time ? shownTime(time) : null)

/** Where a list stands: the time of the last change first, then what tells apart those of the same moment. */
type Position = readonly (string | number)[]

const encoded = (position: Position) => Buffer.from(JSON.stringify(position)).toString('base64url')

function compare(one: Position, other: Position): number {
  for (const [index, value] of one.entries()) {
    const against = other[index] ?? ''
    if (value !== against) return value < against ? -1 : 1
  }
  return 0
}

function decoded(cursor: string, like: Position): Position {
  try {
    const position: unknown = JSON.parse(Buffer.from(cursor, 'base64url').toString())
    const isOurs =
      Array.isArray(position) &&
      position.length === like.length &&
      position.every((value, index) => typeof value === typeof like[index] && value === (like[index] || value)) &&
      !Number.isNaN(Date.parse(position[0])) &&
      encoded(position) === cursor
    if (isOurs) return position
  } catch {
    // What is no JSON is no cursor of ours either.
  }
  return fail(422, 'invalid_cursor', 'Некоректний cursor: передайте next_cursor попередньої сторінки без змін')
}

/** The query of every list that comes in pages. */
export const PAGE = {
  limit: field.whole(1, 100).default(50),
  cursor: field.text(1_000).optional(),
}

interface Pages<Item> {
  /** The form of a position, by which a foreign cursor is told: a name in it stands in every position of this list. */
  like: Position
  positionOf: (item: Item) => Position
}
/**
 * One page of a list, the least recently changed first. Whatever changes while somebody pages through it moves on to a
 * later page: it may come twice, but is never left out.
 */
export function pageOf<Item>(
  items: readonly Item[],
  { limit, cursor }: { limit: number; cursor?: string },
  { like, positionOf }: Pages<Item>,
) {
  const after = cursor === undefined ? null : decoded(cursor, like)
  const rest = items
    .map((item) => ({ item, position: positionOf(item) }))
    .filter(({ position }) => !after || compare(position, after) > 0)
    .sort((one, other) => compare(one.position, other.position))
  const shown = rest.slice(0, limit)
  const last = rest.length > limit ? shown.at(-1) : undefined
  return { items: shown.map(({ item }) => item), next_cursor: last ? encoded(last.position) : null }
}

/** A "+" that nobody has encoded arrives as a blank: "2026-11-05T12:30:00 03:00". */
const withPlus = (typed: string) => typed.replace(/(:\d\d(?:\.\d+)?) (\d\d:?\d\d)$/, '$1+$2')
const momentField = (momentOf: (day: string) => string, exactly = (time: string) => time) =>
  field
    .text(40)
    .transform((typed) => (field.day().safeParse(typed).success ? momentOf(typed) : withPlus(typed)))
    .transform((typed) => typed as unknown)
    .pipe(field.time())
    .transform(exactly)
    .optional()

/** A moment; for a day, when it begins in Kyiv. */
export const sinceField = () => momentField(dayStart)
/** A moment with the whole of its second, since times leave without its parts; for a day, its last one in Kyiv. */
export const untilField = () =>
  momentField(
    (day) => later(dayStart(addDays(day, 1)), -1),
    (time) => time.replace('.000Z', '.999Z'),
  )
