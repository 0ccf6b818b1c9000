let lastKey = 0

export type Keyed<Row> = Row & { key: number }
/** A row of a form keeps its fields, and the focus, when one above it is removed. */
export const keyed = <Row extends object>(row: Row): Keyed<Row> => ({ ...row, key: ++lastKey })

/** Whether somebody has filled in anything: a row that then lacks something must not be left out without a word. */
export const isBegun = <Row extends object>(row: NoInfer<Partial<Row>>, blank: Row) =>
  (Object.keys(blank) as (keyof Row)[]).some((name) => {
    const text = row[name]
    return typeof text === 'string' && text.trim() !== '' && text !== blank[name]
  })

/** What is wrong with the first row that has something typed but names no goods. */
export function unnamedProblem<Row extends { sku: string }>(rows: readonly Row[], blank: NoInfer<Partial<Row>>) {
  const at = rows.findIndex((row) => !row.sku.trim() && isBegun(row, blank))
  return at < 0 ? null : `Рядок ${at + 1}: вкажіть товар або приберіть рядок`
}

export const withChange = <Row extends { key: number }>(
  rows: readonly Row[],
  key: number,
  change: NoInfer<Partial<Row>>,
) => rows.map((row) => (row.key === key ? { ...row, ...change } : row))
export const without = <Row extends { key: number }>(rows: readonly Row[], key: number) =>
  rows.filter((row) => row.key !== key)
