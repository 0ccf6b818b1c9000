import type { Addressed, AnswerTo } from './contract'
import { readNow } from './freshReads'
import { refreshKeys } from './reads'

/** A record, or a part of it, that several people write. It is declared once, beside its addresses. */
export interface SharedRecord<T extends object> {
  /** Whoever writes the same record names it alike, and calls its fields alike. */
  key: string
  /** Asks the server itself. None: somebody has deleted it. */
  read: () => Promise<T | null | undefined>
  /** Reads again whatever shows the record; it ends when that is done, and nobody's form waits for it. */
  refresh?: () => Promise<unknown>
}

/**
 * The record that has an address of its own, or the part of it that a form has. `lists` show it too.
 *
 *     export const taskAt = (id: number) => recordAt(at('/api/tasks/:id', { id }), taskFieldsOf, '/api/tasks')
 */
export const recordAt = <A extends Addressed<'GET'>, T extends object>(
  address: A,
  partOf: (answer: AnswerTo<'GET', A>) => T | null | undefined,
  ...lists: string[]
): SharedRecord<T> => ({
  key: address,
  read: async () => partOf(await readNow(address)),
  refresh: () => refreshKeys(address, ...lists),
})

/**
 * A record that only its list tells of, or the part of it that a form has.
 *
 *     export const materialIn = (id: number) => recordIn(MATERIALS, id, ({ items }) => items, materialFields, REPORTS)
 */
export const recordIn = <A extends Addressed<'GET'>, Row extends { id: number | string }, T extends object>(
  list: A,
  id: Row['id'],
  rowsOf: (answer: AnswerTo<'GET', A>) => readonly Row[],
  partOf: (row: Row) => T,
  ...lists: string[]
): SharedRecord<T> => ({
  key: `${list}#${id}`,
  async read() {
    const row = rowsOf(await readNow(list)).find((one) => one.id === id)
    return row && partOf(row)
  },
  refresh: () => refreshKeys(list, ...lists),
})
