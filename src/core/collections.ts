/** For keys that come from outside: "constructor" is no entry. */
export const entryOf = <T>(table: Readonly<Record<string, T>>, key: string | null | undefined): T | undefined =>
  key && Object.hasOwn(table, key) ? table[key] : undefined

/** The list without the value when it has it, else with the value at its end. */
export const toggled = <T>(list: readonly T[], value: T): T[] =>
  list.includes(value) ? list.filter((one) => one !== value) : [...list, value]

export const keysOf = <Key extends string>(table: Record<Key, unknown>) => Object.keys(table) as Key[]
/** A table of labels as the options of a choice. */
export const optionsOf = <Key extends string>(table: Record<Key, string>) =>
  keysOf(table).map((key) => [key, table[key]] as const)

/** For a record whose making got no answer: what a list holds now and did not before. Fails where nothing can tell. */
export function addedSince<Known extends { id?: number }>(
  before: readonly { id?: number }[] | undefined,
  now: readonly Known[],
) {
  if (!before) throw new Error('Nothing tells a new record from an old one')
  return now.filter(({ id }) => !before.some((one) => one.id === id))
}
