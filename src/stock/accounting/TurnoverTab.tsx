/*
 * Shows how stock moved over a period, with a search and a download. The period and the delayed
 * search text form one query, which drives both the report on screen and the exported file, so the
 * two cover the same goods. The answer goes to a report that shows its rows in portions, as a
 * table or, on a phone, as a compact list. Both layouts format their counts through the same
 * function.
 */
import { Download } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatNumber } from '@/core/format'
import { canDo } from '@/core/rights'
import { kyivToday } from '@/core/time'
import { useDebounced } from '@/core/useDebounced'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { GlassDateRange } from '@/ui_kit/GlassDateRange'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { bookMoney, TURNOVER_COLUMNS, type TurnoverColumn, type TurnoverReport, type TurnoverRow } from '../accounting'
import { Figure, LineText, Toned } from '../pieces'
import { shownSku } from '../stock'
import { downloadTurnover, useTurnover } from './accountingData'

/**
 * Rows drawn before the button is pressed; the answer itself already holds all of them.
 */
const FIRST_ROWS = 100
/**
 * Each press adds this many. With 250 rows, 100 are shown and the button offers 150 more; one
 * press lifts the limit to 300, and the button goes.
 */
const MORE_ROWS = 200

/**
 * A missing count reads as 0. Only a positive adjustment gets a plus, as it can go either way: 5
 * becomes "+5" under adjust but "5" under sold. The hyphen of a negative number is replaced by a
 * true minus sign.
 */
const pieces = (column: TurnoverColumn, count = 0) =>
  (column === 'adjust' && count > 0 ? '+' : '') + formatNumber(count).replace('-', '−')
/**
 * Days are written year first with leading zeros, so comparing them as text puts them in calendar
 * order. A later day is pulled back to today.
 */
const notAfterToday = (day: string) => (day > kyivToday() ? kyivToday() : day)

export function TurnoverTab() {
  const [chosen, setChosen] = useState<{ from: string; to: string }>()
  // Until a period is chosen it runs from the first of this month to today. The slice keeps the
  // year, the month and the second hyphen, and "01" completes the day. It isn't stored, so it
  // follows the calendar.
  const period = chosen ?? { from: `${kyivToday().slice(0, 8)}01`, to: kyivToday() }
  const [search, setSearch] = useState('')
  // Only the search waits 300 ms for typing to pause; a new period applies at once. Trimming comes
  // first, so a trailing space doesn't start another request.
  const query = { ...period, q: useDebounced(search.trim(), 300) }
  const report = useTurnover(query)
  const { write, isBusy, error } = useWrite()
  // If a read fails while an earlier answer is still held, the second ErrorNote reports it above
  // those older figures.
  return (
    <>
      <div className="book-period">
        <div className="kx-field">
          <span className="lg-label lg-label--soft">Період</span>
          <GlassDateRange
            {...period}
            onChange={(from, to) => setChosen({ from: notAfterToday(from), to: notAfterToday(to) })}
          />
        </div>
        <TextField type="search" label="Пошук" placeholder="Назва або артикул" value={search} onChange={setSearch} />
        {canDo('bulk_export') && (
          <Button
            icon={Download}
            size="lg"
            isBusy={isBusy}
            busyLabel="Готую…"
            onClick={() => write(() => downloadTurnover(query))}
          >
            Excel
          </Button>
        )}
      </div>
      <ErrorNote error={error} />
      {report.data && <ErrorNote isStill error={report.error} />}
      <Loaded read={report} loadingText="Рахую…">
        {(answer) => <Report {...answer} />}
      </Loaded>
    </>
  )
}

function Report({ has_stock, rows, totals, no_cost, note }: TurnoverReport) {
  const isMobile = useIsMobile()
  const [most, setMost] = useState(FIRST_ROWS)
  // Both layouts take the same rows, so the choice is made once, and the limit in most holds when
  // the screen changes from one to the other.
  const Rows = isMobile ? TurnoverList : TurnoverTable
  // The message about no movement needs has_stock, because without a shared stock the note above
  // already explains the empty report. A total without its money sum shows pieces only; a sum of 0
  // is still shown, as only undefined is left out.
  return (
    <>
      {!has_stock && (
        <Note>Оборотна відомість будується зі спільного складу. Увімкніть спільний склад, щоб бачити рух товару.</Note>
      )}
      {totals && (
        <dl className="stk-figures book-turnover">
          {TURNOVER_COLUMNS.map(({ key, label }) => (
            <Figure key={key} label={label}>
              {pieces(key, totals[key])} шт
              {totals[`${key}_sum`] !== undefined && <small>{bookMoney(totals[`${key}_sum`])}</small>}
            </Figure>
          ))}
        </dl>
      )}
      {has_stock && rows.length === 0 && <p className="kx-waiting">За цей період руху немає.</p>}
      {rows.length > 0 && <Rows rows={rows.slice(0, most)} />}
      {rows.length > most && (
        <Button size="lg" onClick={() => setMost(most + MORE_ROWS)}>
          Показати ще ({rows.length - most})
        </Button>
      )}
      {no_cost > 0 && <p className="kx-hint">Без собівартості {no_cost} товарів — у сумах їх немає.</p>}
      {note && <p className="kx-hint">{note}</p>}
    </>
  )
}

/**
 * Opening and closing counts are shown even at 0, because an empty stock is a fact worth reading.
 * In the other columns 0 or a missing count becomes a neutral dash, so real movement stands out.
 */
function Cell({ row, column }: { row: TurnoverRow; column: TurnoverColumn }) {
  const text = pieces(column, row[column])
  if (column === 'end') return <b>{text}</b>
  return column === 'start' || row[column] ? text : <Toned tone="neutral">—</Toned>
}

/**
 * Header and cells both run over TURNOVER_COLUMNS, which keeps each figure under its own title.
 */
const TurnoverTable = ({ rows }: { rows: TurnoverRow[] }) => (
  <div className="stk-table-box" data-whole>
    <table className="kx-table" aria-label="Оборотна відомість">
      <thead>
        <tr>
          <th data-wide>Товар</th>
          {TURNOVER_COLUMNS.map(({ key, label }) => (
            <th key={key} className="num">
              {label}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr key={row.sku}>
            <td>
              <LineText name={row.name}>
                <span className="kx-mono">{shownSku(row.sku)}</span>
              </LineText>
            </td>
            {TURNOVER_COLUMNS.map(({ key }) => (
              <td key={key} className="num">
                <Cell row={row} column={key} />
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  </div>
)

/**
 * Puts a row's movement on one line: 10 at the start, 5 in, 3 sold and 12 at the end read as "10 →
 * 12 шт · +5 / −3". Returns and adjustments are added only when they aren't 0.
 */
const TurnoverList = ({ rows }: { rows: TurnoverRow[] }) => (
  <ul className="stk-lines">
    {rows.map((row) => {
      const shown = (column: TurnoverColumn) => pieces(column, row[column])
      return (
        <li key={row.sku} className="stk-line">
          <span className="stk-text">
            <span title={row.name}>{row.name}</span>
            <small className="kx-mono">{shownSku(row.sku)}</small>
            <span>
              {shown('start')} → <b>{shown('end')}</b> шт · +{shown('in')} / −{shown('sold')}
              {Boolean(row.returned) && ` / ↺${shown('returned')}`}
              {Boolean(row.adjust) && ` / ±${shown('adjust')}`}
            </span>
          </span>
        </li>
      )
    })}
  </ul>
)
