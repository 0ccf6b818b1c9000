/*
 * Shows a profit and loss report as a table on wide screens and as cards on mobile, both fed by
 * the same list of amounts. PnlTable holds the key of the open row and hands it down with a
 * toggle, so the layouts keep no state of their own. A row passes its figures to the cells or
 * lines, and its expenses to the chips when it is open. The totals have the same shape as a row
 * and go through the same components.
 */
import { ChevronDown } from 'lucide-react'
import { Fragment, useState } from 'react'
import { formatNumber, formatUah } from '@/core/format'
import { categoryLabel, type ExpenseCategory } from '../expense'
import type { PnlFigures, PnlReport } from '../pnl'

/**
 * Keyed by the report's grouping; a new grouping needs a title here for the first column.
 */
const FIRST_TITLES = { fop: 'ФОП', marketplace: 'Майданчик', month: 'Місяць' }
/**
 * The order is that of the columns. Net profit has to stay last: the cards cut off the last entry
 * because they show it beside the label.
 */
const AMOUNTS = [
  { field: 'revenue', title: 'Оборот', isCost: false },
  { field: 'deductions', title: 'Комісії та утримання', isCost: true },
  { field: 'cogs', title: 'Собівартість', isCost: true },
  { field: 'gross_profit', title: 'Валовий прибуток', isCost: false },
  { field: 'expenses_total', title: 'Витрати', isCost: true },
  { field: 'net_profit', title: 'Чистий прибуток', isCost: false },
] as const

/**
 * Null counts as 0 here, so an unknown profit gets no tone. Only a loss is marked, and a gain
 * stays plain.
 */
const toneOf = (sum: number | null) => ((sum ?? 0) < 0 ? 'negative' : undefined)

interface Props {
  report: PnlReport
  categories: readonly ExpenseCategory[]
}
interface Opening {
  openKey: string | null
  onToggle: (key: string) => void
}

/** Any one row opens to its expenses by category. */
export function PnlTable({ isMobile, isStale, ...props }: Props & { isMobile: boolean; isStale: boolean }) {
  // Kept above both layouts, so the open row stays open when the screen changes between mobile and
  // wide. Toggling the open key sets null, and another key replaces it.
  const [openKey, setOpenKey] = useState<string | null>(null)
  const Layout = isMobile ? Cards : Table
  return (
    <div aria-busy={isStale}>
      <Layout {...props} openKey={openKey} onToggle={(key) => setOpenKey(key === openKey ? null : key)} />
    </div>
  )
}

/**
 * The click is handled on the whole row. The button has no handler of its own: its click, also
 * from the keyboard, bubbles up to the row. The opened line spans the six amounts and the first
 * column, seven in all.
 */
const Table = ({ report, categories, openKey, onToggle }: Props & Opening) => (
  <div className="kx-card fin-pnl kx-scroll-thin">
    <table aria-label="Прибутки і збитки">
      <thead>
        <tr>
          <th scope="col">{FIRST_TITLES[report.group]}</th>
          {AMOUNTS.map(({ title }) => (
            <th key={title} scope="col">
              {title}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {report.rows.map((row) => (
          <Fragment key={row.key}>
            <tr className="fin-pnl-row" onClick={() => onToggle(row.key)}>
              <th scope="row">
                <button type="button" className="fin-plain" aria-expanded={row.key === openKey}>
                  <ChevronDown size={15} className="fin-chevron" aria-hidden="true" />
                  <span>
                    {row.label}
                    {row.orders > 0 && <span className="fin-note">{formatNumber(row.orders)} замовлень</span>}
                  </span>
                </button>
              </th>
              <AmountCells figures={row} />
            </tr>
            {row.key === openKey && (
              <tr className="fin-pnl-open">
                <td colSpan={AMOUNTS.length + 1}>
                  <ExpenseChips expenses={row.expenses} categories={categories} />
                </td>
              </tr>
            )}
          </Fragment>
        ))}
      </tbody>
      <tfoot>
        <tr>
          <th scope="row">Разом</th>
          <AmountCells figures={report.totals} />
        </tr>
      </tfoot>
    </table>
  </div>
)

/**
 * Costs appear here as the positive sums they are in the report; the title of the column tells
 * that they are taken off.
 */
const AmountCells = ({ figures }: { figures: PnlFigures }) =>
  AMOUNTS.map(({ field }) => (
    <td key={field} data-tone={toneOf(figures[field])}>
      {formatUah(figures[field])}
    </td>
  ))

/**
 * The whole card is the button, so a tap anywhere on it opens the expenses. The card of totals is
 * no button, and its expenses are always shown.
 */
const Cards = ({ report: { rows, totals }, categories, openKey, onToggle }: Props & Opening) => (
  <div className="fin-pnl-cards">
    {rows.map((row) => (
      <button
        key={row.key}
        type="button"
        className="kx-card fin-pnl-card"
        aria-expanded={row.key === openKey}
        onClick={() => onToggle(row.key)}
      >
        <CardLines label={row.label} figures={row} />
        {row.key === openKey && <ExpenseChips expenses={row.expenses} categories={categories} />}
      </button>
    ))}
    <div className="kx-card fin-pnl-card">
      <CardLines label="Разом" figures={totals} />
      <ExpenseChips expenses={totals.expenses} categories={categories} />
    </div>
  </div>
)

/**
 * Without column titles at hand, the sign tells what is taken off: a cost of 500 is passed on as
 * -500, while turnover and gross profit keep their own sign.
 */
const CardLines = ({ label, figures }: { label: string; figures: PnlFigures }) => (
  <>
    <b className="fin-line">
      <span className="fin-cut">{label}</span>
      <span data-tone={toneOf(figures.net_profit)}>{formatUah(figures.net_profit)}</span>
    </b>
    {AMOUNTS.slice(0, -1).map(({ field, title, isCost }) => (
      <span key={field} className="fin-line">
        <span>{title}</span>
        <span>{formatUah(isCost ? -figures[field] : figures[field])}</span>
      </span>
    ))}
  </>
)

/**
 * Built from spans because in the cards it sits inside a button, where HTML allows no block
 * elements. Missing expenses are treated as an empty record and give the text for none.
 */
function ExpenseChips({
  expenses = {},
  categories,
}: Partial<Pick<PnlFigures, 'expenses'>> & Pick<Props, 'categories'>) {
  // Largest first: 200 and 900 come out as 900, 200. Object.entries makes a new array, so sorting
  // it leaves the report as it was.
  const chips = Object.entries(expenses).sort(([, one], [, other]) => other - one)
  return (
    <span className="fin-chips">
      {chips.length === 0 && 'Витрат немає'}
      {chips.map(([key, amount]) => (
        <span key={key}>
          {categoryLabel(key, categories)}: <b>{formatUah(amount)}</b>
        </span>
      ))}
    </span>
  )
}
