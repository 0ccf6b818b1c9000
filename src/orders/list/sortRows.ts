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
 * The rows that are `shown`, each in its place and as it now is, and what a new answer brings below them. `left` has those
 * that it lacks.
 */
export function heldRows(shown: readonly OrderRecord[], rows: OrderRecord[], left: Iterable<OrderRecord>) {
  const now = new Map([...left, ...rows].map((row) => [row.id, row]))
  const known = new Set(shown.map(({ id }) => id))
  const below = rows.slice(rows.findLastIndex(({ id }) => known.has(id)) + 1)
  const held = [...shown.map((row) => now.get(row.id) ?? row), ...below]
  return held.length === rows.length && held.every((row, place) => row === rows[place]) ? rows : held
}
