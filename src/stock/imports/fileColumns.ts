import { userScopedKey } from '@/core/api/browserSession'
import { readJson, writeJson } from '@/core/storage'
import type { ColumnMapping } from '../stock'

/** A supplier sends the same table each morning: its columns are chosen once. */

const MOST_TABLES = 20
type KnownTables = [titles: string, columns: ColumnMapping][]
const place = () => userScopedKey('kx_file_columns')
const titlesOf = (header: readonly string[]) => header.join('|')

function knownTables(): KnownTables {
  const stored = readJson(place())
  return Array.isArray(stored) ? stored : []
}
export const knownColumns = (header: readonly string[]): ColumnMapping | undefined =>
  knownTables().find(([titles]) => titles === titlesOf(header))?.[1]

export function rememberColumns(header: readonly string[], columns: ColumnMapping) {
  const others = knownTables().filter(([titles]) => titles !== titlesOf(header))
  writeJson(place(), [[titlesOf(header), columns], ...others].slice(0, MOST_TABLES))
}
