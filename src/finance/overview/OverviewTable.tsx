import type { ReactNode } from 'react'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import { useElementSize } from '@/ui_kit/charts/useElementSize'
import { Dot } from './OverviewCard'

export interface TableColumn<Row> {
  label: string
  /** It takes the free width. */
  isWide?: boolean
  cell: (row: Row) => ReactNode
}

/** What the list makes of a row, where the table has no room. */
interface ListLine {
  key: string | number
  name: string
  dot: string
  share: number | null
  main: string
  side?: string
  extra?: ReactNode
}

interface Props<Row> {
  rows: readonly Row[]
  /** `false` stands for one that this person may not see. */
  cols: readonly (TableColumn<Row> | false)[]
  lineOf: (row: Row) => ListLine
  isMobile: boolean
}

/** From this width on a list has its bars beside the names, not under them. */
const ROOMY_LIST = 440

/** A table that turns into a list when it has too little room. */
export function OverviewTable<Row>({ rows, cols, lineOf, isMobile }: Props<Row>) {
  const { ref, width } = useElementSize()
  const columns = cols.filter((column) => column !== false)
  const needed = columns.reduce((sum, { isWide }) => sum + (isWide ? 210 : 78), 150)
  const isList = isMobile || (width > 0 && width < needed)
  return (
    <div ref={ref}>
      {isList ? (
        <ul className="ov-list ov-sales" data-roomy={width >= ROOMY_LIST || undefined}>
          {rows.map(lineOf).map((line) => (
            <ListItem key={line.key} line={line} />
          ))}
        </ul>
      ) : (
        <table className="ov-table">
          <thead>
            <tr>
              <td />
              {columns.map(({ label, isWide }) => (
                <th key={label} scope="col" data-wide={isWide}>
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map((row) => (
              <tr key={lineOf(row).key}>
                <th scope="row">
                  <Name name={lineOf(row).name} dot={lineOf(row).dot} />
                </th>
                {columns.map(({ label, cell }) => (
                  <td key={label}>{cell(row)}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </div>
  )
}

const Name = ({ name, dot }: Pick<ListLine, 'name' | 'dot'>) => (
  <span className="ov-name">
    <Dot color={dot} />
    <span className="ov-cut">{name}</span>
  </span>
)

const ListItem = ({ line: { name, dot, main, side, share, extra } }: { line: ListLine }) => (
  <li>
    <Name name={name} dot={dot} />
    <b className="ov-num">{main}</b>
    {share !== null && <ProgressBar pct={share} op={0.85} />}
    {extra && <p className="ov-note">{extra}</p>}
    {side && <span className="ov-muted">{side}</span>}
  </li>
)
