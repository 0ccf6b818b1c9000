import { merged, mergedList, ownChanges } from '../merged'
import { knownToUser } from './ownEdits'

/** A form that somebody has filled in while others may have written the same record. */
export interface TypedForm<T> {
  /** The record that the typing began with. */
  opened: T
  typed: T
  /** Fields whose lists say nothing by their order: what others have added stays beside the user's own. */
  lists?: readonly (keyof T & string)[]
  /** Those of them that mean everything when they are empty. Such a list can't be added to or taken from, only replaced. */
  emptyIsAll?: readonly (keyof T & string)[]
}

/** Two people have changed the same fields, each in another way. */
class Conflict<T> extends Error {
  readonly found: { fields: readonly (keyof T & string)[]; mine: T; theirs: T; now: T }
  constructor(found: Conflict<T>['found']) {
    super('Те саме щойно змінив хтось інший.')
    this.found = found
  }
}
export const isConflict = <T>(problem: unknown): problem is Conflict<T> => problem instanceof Conflict

/** What the user has added to a field's list and taken from it, over the list as it is now. */
export function mergedField<T extends object, Name extends keyof T>(opened: T, typed: T, now: T, name: Name): T[Name] {
  const listOf = (one: T) => (one[name] ?? []) as unknown[]
  return mergedList(listOf(opened), listOf(typed), listOf(now)) as T[Name]
}

/** The record as it is now, with what the user has changed in it. It throws where a colleague has changed the same. */
export function mergedForm<T extends object>(key: string, form: TypedForm<T>, now: T): T {
  const { opened, typed, lists = [], emptyIsAll = [] } = form
  const known = knownToUser(key, opened, now)
  const mine: T = { ...known, ...ownChanges(opened, typed) }
  for (const name of lists) {
    const both = mergedField(opened, typed, now, name)
    const isEmpty = (one: T[typeof name]) => !(one as unknown[] | null | undefined)?.length
    if (emptyIsAll.includes(name) && [opened[name], typed[name], now[name], both].some(isEmpty)) continue
    mine[name] = both
    known[name] = now[name]
  }
  const { value, conflicts: fields } = merged(known, mine, now)
  // Of a field with parts, the user's own stay where nobody else has changed them.
  if (fields.length > 0) throw new Conflict({ fields, mine: value, theirs: merged(known, now, mine).value, now })
  return value
}
