import { merged, mergedList, ownChanges } from '@/core/merged'
import { readBefore } from '@/core/seen'

export type FieldNames<T> = Readonly<Partial<Record<keyof T, string>>>

interface FilledForm<T> {
  /** The record that the form began with. */
  opened: T
  typed: T
  /** The record as it is now; none, when somebody has deleted it. */
  read: () => Promise<T | null | undefined>
  /** Fields whose lists say nothing by their order: what others have added to them stays beside the user's own. */
  lists?: readonly (keyof T & string)[]
  /** Those of them that mean everything when they are empty. Such a list can't be added to or taken from, only replaced. */
  emptyIsAll?: readonly (keyof T & string)[]
  /** How the fields are called in the form. */
  names: FieldNames<T>
  /** How a value reads there, where it isn't a plain text or number. */
  textOf?: (field: keyof T & string, value: unknown, other: unknown) => string | undefined
}

interface Latest<T> {
  whole: T
  changes: Partial<T>
  isAsked: boolean
}

const asText = (value: unknown): string => {
  if (value === null || value === undefined || value === '') return '—'
  if (typeof value === 'boolean') return value ? 'так' : 'ні'
  if (Array.isArray(value)) return value.map(asText).join(', ') || '—'
  if (typeof value === 'object') return Object.values(value).map(asText).join(' · ')
  return String(value)
}

/**
 * What a form may write without undoing a colleague's work: `whole` is the record as it is now with the user's own
 * changes over it, for an address that takes everything; `changes` is what differs from now, for one that takes parts.
 * Where both have changed the same field, the user chooses.
 */
export async function overLatest<T extends object>(form: FilledForm<T>): Promise<Latest<T>> {
  const now = await readBefore(form.read())
  if (!now) throw new Error('Запис тим часом видалили. Скопіюйте введене, якщо воно ще потрібне.')
  const [opened, typed] = [{ ...form.opened }, { ...form.typed }]
  for (const name of form.lists ?? []) {
    const listOf = (one: T) => (one[name] ?? []) as unknown[]
    const lists = [listOf(opened), listOf(typed), listOf(now)] as const
    const both = mergedList(...lists)
    if (form.emptyIsAll?.includes(name) && [...lists, both].some(({ length }) => length === 0)) continue
    typed[name] = both as T[typeof name]
    opened[name] = now[name]
  }
  const { value: whole, conflicts } = merged<T>(opened, typed, now)
  if (conflicts.length === 0) return { whole, changes: ownChanges(now, whole), isAsked: false }

  // Of a field with parts, the user's own stay where nobody else has changed them.
  const { value: theirs } = merged<T>(opened, now, typed)
  const { askWhichStays } = await import('./ConflictDialog')
  const shown = (field: keyof T & string, { [field]: value }: T, { [field]: other }: T) =>
    form.textOf?.(field, value, other) ?? asText(value)
  const mineStay = await askWhichStays(
    conflicts.map((field) => ({
      label: form.names[field] ?? field,
      mine: shown(field, whole, theirs),
      theirs: shown(field, theirs, whole),
    })),
  )
  for (const [index, field] of conflicts.entries()) if (!mineStay[index]) whole[field] = theirs[field]
  // While the question was open, somebody may have saved again.
  return { ...(await overLatest({ ...form, opened: now, typed: whole })), isAsked: true }
}
