let lastKey = 0

export type Keyed<Row> = Row & { key: number }
/** A row of a form keeps its fields, and the focus, when one above it is removed. */
export const keyed = <Row extends object>(row: Row): Keyed<Row> => ({ ...row, key: ++lastKey })

export const withChange = <Row extends { key: number }>(
  rows: readonly Row[],
  key: number,
  change: NoInfer<Partial<Row>>,
) => rows.map((row) => (row.key === key ? { ...row, ...change } : row))
export const without = <Row extends { key: number }>(rows: readonly Row[], key: number) =>
  rows.filter((row) => row.key !== key)
