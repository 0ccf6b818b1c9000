import { Fragment, type ReactNode } from 'react'

export interface Column<Row> {
  label: string
  /** In place of the label: the buttons that sort. */
  header?: ReactNode
  sorted?: 'ascending' | 'descending' | 'none'
  title?: string
  /** Above the cell on a phone, where it differs from the label. */
  caption?: string
  /** On a phone these take the card's whole width. */
  kind?: 'name' | 'wide' | 'actions'
  cell: (row: Row) => ReactNode
}

interface Props<Row> {
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  keyOf: (row: Row) => string | number
  stateOf?: (row: Row) => 'dimmed' | 'total' | undefined
  /** A full-width row under this one. */
  detailOf?: (row: Row) => ReactNode
  empty?: ReactNode
  /** The rows answer the question before this one. */
  isStale?: boolean
}

/** On a phone each row becomes a card. */
export function HubTable<Row>({ columns, rows, keyOf, stateOf, detailOf, empty, isStale }: Props<Row>) {
  const fullRow = (content: ReactNode, kind: string) =>
    content && (
      <tr>
        <td colSpan={columns.length} data-kind={kind}>
          {content}
        </td>
      </tr>
    )
  return (
    <div className="ah-table">
      <table>
        <thead>
          <tr>
            {columns.map(({ label, header, title, sorted }) => (
              <th key={label} title={title} aria-sort={sorted}>
                {header ?? label}
              </th>
            ))}
          </tr>
        </thead>
        <tbody inert={isStale}>
          {rows.map((row) => (
            <Fragment key={keyOf(row)}>
              <tr data-state={stateOf?.(row)}>
                {columns.map(({ label, caption = label, kind, cell }) => (
                  <td key={label} data-kind={kind} data-caption={caption}>
                    {cell(row)}
                  </td>
                ))}
              </tr>
              {fullRow(detailOf?.(row), 'detail')}
            </Fragment>
          ))}
          {rows.length === 0 && fullRow(empty, 'empty')}
        </tbody>
      </table>
    </div>
  )
}
