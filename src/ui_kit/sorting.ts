export interface Sort {
  key: string
  direction: 'asc' | 'desc'
}
export type SortValue = string | number | null | undefined

let collator: Intl.Collator | undefined
function compare(one: string | number, other: string | number): number {
  if (typeof one === 'number' && typeof other === 'number') return one - other
  collator ??= new Intl.Collator('uk', { numeric: true })
  return collator.compare(String(one), String(other))
}

/** Texts by the Ukrainian alphabet. Rows without a value come last and equal ones keep their order, in both directions. */
export function sortedBy<Row>(rows: readonly Row[], sortBy: (row: Row) => SortValue, direction: Sort['direction']) {
  const sign = direction === 'asc' ? 1 : -1
  return rows
    .map((row) => ({ row, value: sortBy(row) }))
    .sort(({ value: one }, { value: other }) =>
      one == null || other == null ? Number(one == null) - Number(other == null) : sign * compare(one, other),
    )
    .map(({ row }) => row)
}

/** After a press on a column's head: the sorted column turns round, another one starts in its `first` direction. */
export function nextSort(now: Sort | null | undefined, key: string, first: Sort['direction']): Sort {
  if (now?.key !== key) return { key, direction: first }
  return { key, direction: now.direction === 'asc' ? 'desc' : 'asc' }
}
