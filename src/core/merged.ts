const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
/** What is missing, null or empty says the same. */
const filled = (value: unknown) => (value === null || value === '' ? undefined : value)
/** Servers trim the texts that they keep: without their ends, a user's own text is not taken for a colleague's. */
export const asStored = (value: unknown) => filled(typeof value === 'string' ? value.trim() : value)

export function isSameValue(a: unknown, b: unknown, read = filled): boolean {
  const [left, right] = [read(a), read(b)]
  if (Array.isArray(left) && Array.isArray(right))
    return left.length === right.length && left.every((one, index) => isSameValue(one, right[index], read))
  if (isRecord(left) && isRecord(right))
    return Object.keys({ ...left, ...right }).every((name) => isSameValue(left[name], right[name], read))
  return Object.is(left, right) || isNumberAsText(left, right) || isNumberAsText(right, left)
}
/** A form may give 12 for what a server writes as "12.00". */
const isNumberAsText = (a: unknown, b: unknown) => typeof a === 'number' && typeof b === 'string' && Number(b) === a

/** Finds a record by what its fields hold: `shops.some(having({ id, vat_payer }))`. */
export const having =
  <T extends object>(fields: T) =>
  (record: { [Name in keyof T]?: unknown }) =>
    isSameValue({ ...record, ...fields }, record)

/** Only the fields that somebody has changed; one that was taken away is `undefined`. */
export function ownChanges<T extends object>(opened: T, typed: T): Partial<T> {
  const names = Object.keys({ ...opened, ...typed }) as (keyof T)[]
  const changed = names.filter((name) => !isSameValue(typed[name], opened[name]))
  return Object.fromEntries(changed.map((name) => [name, typed[name]])) as Partial<T>
}

interface Merged<T> {
  /** The record as it is now, with the user's own changes over it. */
  value: T
  /** Fields that both have changed, each in another way. */
  conflicts: (keyof T & string)[]
}

/** `opened`: the record that a form began with; `typed`: what stands in it; `now`: what others have made of it since. */
export function merged<T extends object>(opened: T, typed: T, now: T): Merged<T> {
  const value = { ...now }
  const conflicts: Merged<T>['conflicts'] = []
  for (const [name, own] of Object.entries(ownChanges(opened, typed))) {
    const key = name as keyof T & string
    const [before, theirs] = [opened[key], now[key]]
    if (isRecord(before) && isRecord(own) && isRecord(theirs)) {
      const inner = merged<object>(before, own, theirs)
      value[key] = inner.value as T[typeof key]
      if (inner.conflicts.length > 0) conflicts.push(key)
      continue
    }
    if (own === undefined) Reflect.deleteProperty(value, key)
    else value[key] = own as T[typeof key]
    if (!isSameValue(theirs, before, asStored) && !isSameValue(theirs, own, asStored)) conflicts.push(key)
  }
  return { value, conflicts }
}

/** For a list whose order says nothing, as tags: what the user has added and taken away, over the list as it is now. */
export function mergedList<T>(opened: readonly T[], typed: readonly T[], now: readonly T[]): T[] {
  const kept = now.filter((one) => typed.includes(one) || !opened.includes(one))
  return [...kept, ...typed.filter((one) => !opened.includes(one) && !now.includes(one))]
}
