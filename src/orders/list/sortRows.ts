import { parseServerDate } from '@/core/time'
import type { OrderRecord } from '../order'
import type { OrderSort } from './filters'

type SortValue = string | number

const lower = (value: unknown) => String(value ?? '').toLowerCase()

function sortValue(row: OrderRecord, key: string): unknown {
  if (key === 'date_created') return parseServerDate(row.date_created)?.getTime() ?? 0
  if (key === 'client_first_name') return `${row.client_first_name ?? ''} ${row.client_last_name ?? ''}`
  return row[key as keyof OrderRecord]
}

/** Texts by their character codes; a missing figure is the smallest of all. */
function compare(one: unknown, other: unknown): number {
  const isText = typeof one === 'string' || typeof other === 'string'
  const comparable = (value: unknown): SortValue =>
    isText ? lower(value) : value == null ? Number.NEGATIVE_INFINITY : Number(value)
  const [a, b] = [comparable(one), comparable(other)]
  return a < b ? -1 : a > b ? 1 : 0
}

/** Sorts one page; equal rows keep the server's order in both directions. */
export function sortOrderRows(rows: readonly OrderRecord[], { key, direction }: OrderSort): OrderRecord[] {
  const sign = direction === 'asc' ? 1 : -1
  return rows
    .map((row) => ({ row, value: sortValue(row, key) }))
    .sort((one, other) => sign * compare(one.value, other.value))
    .map(({ row }) => row)
}

/**
 * Puts rows that a new answer lacks back where they stood, before those that followed them. At its end they would also
 * come last among rows that sort alike, as by marketplace, and the others would move up.
 */
export function withStaying(rows: OrderRecord[], before: readonly OrderRecord[], stays: (row: OrderRecord) => boolean) {
  const all = [...rows]
  const followers = new Set<number>()
  for (const row of before.toReversed()) {
    if (stays(row) && !rows.some(({ id }) => id === row.id)) {
      const next = all.findIndex(({ id }) => followers.has(id))
      all.splice(next < 0 ? all.length : next, 0, row)
    }
    followers.add(row.id)
  }
  return all.length > rows.length ? all : rows
}
