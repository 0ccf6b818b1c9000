import { z } from 'zod'
import { refuse } from './refusal'

/** The fields of a body or a query by their names; or a whole schema, where that is not enough. */
export type Shape = z.ZodType | z.ZodRawShape
/** What a route gets of an input that fits. */
export type Input<S extends Shape> = S extends z.ZodType
  ? z.output<S>
  : S extends z.ZodRawShape
    ? z.output<z.ZodObject<S>>
    : never

export const schemaOf = (shape: Shape): z.ZodType => (shape instanceof z.ZodType ? shape : z.object(shape))

const LARGEST_SUM = 1_000_000_000
const MOST_PROBLEMS = 10

const EXPECTED: Readonly<Record<string, string>> = {
  string: 'Тут має бути текст',
  number: 'Тут має бути число',
  int: 'Тут має бути ціле число',
  boolean: 'Тут має бути «так» або «ні»',
  array: 'Тут має бути список',
}

/** Screens show these words to the seller, so they are ours and not the library's. */
function problemText(issue: z.core.$ZodRawIssue): string {
  if (issue.input === undefined) return 'Не заповнено обовʼязкове поле'
  switch (issue.code) {
    case 'invalid_type':
      return EXPECTED[issue.expected] ?? 'Некоректний запит'
    case 'too_big':
      if (issue.origin === 'string') return `Задовгий текст: до ${issue.maximum} символів`
      if (issue.origin === 'array') return `Задовгий список: до ${issue.maximum}`
      return `Число має бути не більшим за ${issue.maximum}`
    case 'too_small':
      if (issue.origin === 'string') return `Закороткий текст: від ${issue.minimum} символів`
      if (issue.origin === 'array') return `Закороткий список: від ${issue.minimum}`
      return `Число має бути не меншим за ${issue.minimum}`
    default:
      return 'Недопустиме значення'
  }
}

/** The input as its schema gives it; what doesn't fit is refused with 422 and a list of `{loc, msg}`. */
export function readInput<T>(schema: z.ZodType<T>, input: unknown, place: 'body' | 'query'): T {
  const { success, data, error } = schema.safeParse(input, { error: problemText })
  if (success) return data
  const problems = error.issues.slice(0, MOST_PROBLEMS)
  return refuse(
    422,
    problems.map(({ path, message }) => ({ loc: [place, ...path], msg: message })),
  )
}

/** Why one value doesn't fit, where the others of its request count all the same. */
export const problemOf = (schema: z.ZodType, value: unknown): string | undefined =>
  schema.safeParse(value, { error: problemText }).error?.issues[0]?.message

const asText = (value: unknown) => (value === null ? '' : typeof value === 'number' ? String(value) : value)

function asNumber(value: unknown) {
  if (typeof value !== 'string') return value
  const digits = value.replace(/\s/g, '').replace(',', '.')
  return /^-?\d{1,20}(\.\d{0,20})?$/.test(digits) ? Number(digits) : value
}

const FLAGS = new Map<unknown, boolean>([
  ['true', true],
  ['1', true],
  [1, true],
  ['false', false],
  ['0', false],
  [0, false],
  [null, false],
])

const isDay = (text: string) => /^[12]\d{3}-\d\d-\d\d$/.test(text) && new Date(text).toJSON()?.slice(0, 10) === text

function isPeriod(text: string) {
  const [kind, ...days] = text.split(':')
  return kind !== 'r' || (days.length === 2 && days.every(isDay))
}

/** Unlike `JSON.stringify`, it also stands a value that is nested without end. */
function fitsAsJson(value: unknown, longest: number) {
  try {
    return JSON.stringify(value).length <= longest && depthOf(value) <= 32
  } catch {
    return false
  }
}
const depthOf = (value: unknown): number =>
  typeof value === 'object' && value !== null
    ? 1 + Object.values(value).reduce((deepest: number, part) => Math.max(deepest, depthOf(part)), 0)
    : 0

const text = (longest = 200) => z.preprocess(asText, z.string().trim().max(longest))
const number = (least: number, most: number) => z.preprocess(asNumber, z.number().min(least).max(most))
const whole = (least: number, most: number, outside?: string) =>
  z.preprocess(asNumber, z.number().int(outside).min(least, outside).max(most, outside))

/**
 * What a body or a query is made of: every text has a length, every number a range. Each is a `zod` schema, and is
 * required unless it says `.optional()` or `.default(…)`. The body of a PATCH has no defaults.
 */
export const field = {
  /** Trimmed. `null` is an emptied field, and a number counts as its digits. */
  text,
  /** A text that must not be empty; `missing` is what the seller reads when it is. */
  filled: (longest = 200, missing = 'Не заповнено обовʼязкове поле') =>
    z.preprocess((value) => asText(value ?? null), z.string().trim().min(1, missing).max(longest)),
  /** For what is not worth a refusal (a search, a referrer): what is too long is cut off, what is missing is "". */
  cut: (longest: number) =>
    z
      .preprocess(
        asText,
        z
          .string()
          .trim()
          .overwrite((typed) => typed.slice(0, longest)),
      )
      .default(''),
  /** Letter by letter, as a password is. */
  exact: (longest = 200) => z.preprocess(asText, z.string().max(longest)),
  /** Also as text: "12,5". */
  number,
  whole,
  id: () => whole(0, Number.MAX_SAFE_INTEGER),
  /** A sum of money that is not below zero. */
  amount: () => number(0, LARGEST_SUM),
  /** Also as a query has it: "1", "true". */
  flag: () => z.preprocess((value) => FLAGS.get(value) ?? value, z.boolean()),
  oneOf: <const T extends string>(values: readonly T[], unknown?: string) => z.enum(values, unknown),
  /** "2026-03-05". */
  day: () => text(10).refine(isDay, 'Некоректна дата'),
  /** A moment in any ISO form, UTC unless it names its zone; given as `toISOString()` writes it. */
  time: () =>
    text(40)
      .transform((typed) => (/[T ][\d:.]+$/.test(typed) ? `${typed}Z` : typed))
      .refine((typed) => isDay(typed.slice(0, 10)) && !Number.isNaN(Date.parse(typed)), 'Некоректний час')
      .transform((typed) => new Date(typed).toISOString()),
  /** What `spanOf` reads: "all", "30d" or "r:<first day>:<last day>". */
  period: () => text(40).refine(isPeriod, 'Некоректний період'),
  list: <T extends z.ZodType>(item: T, longest = 1_000) => z.array(item).max(longest),
  object: <S extends z.ZodRawShape>(shape: S) => z.object(shape),
  /** Values under names that the caller chooses. */
  record: <T extends z.ZodType>(value: T, most = 1_000) =>
    z.record(z.string().max(200), value).refine((all) => Object.keys(all).length <= most, `Забагато полів: до ${most}`),
  /** Whatever the client keeps here for itself. */
  json: (longest = 20_000) => z.unknown().refine((value) => fitsAsJson(value ?? null, longest), 'Забагато даних'),
  /** Left out (`undefined`), emptied (`null`, also sent as ""), or given. */
  maybe: <T extends z.ZodType>(given: T) =>
    z.preprocess((value) => (value === '' ? null : value), given.nullable()).optional(),
}

/** The same field under each of these names. */
export const fieldsOf = <const Name extends string, T extends z.ZodType>(names: readonly Name[], each: T) =>
  Object.fromEntries(names.map((name) => [name, each])) as Record<Name, T>
