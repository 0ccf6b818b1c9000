/*
 * Puts the finance page together: the profit report, the single tax panel, the expenses and the
 * export for the accountant. The chosen period gives one `range`, which the report, the expenses,
 * the export and the expense dialog share, so they speak of the same days. Report and expenses are
 * read apart, and the page is drawn before either has come, with fallbacks for shops and
 * categories. Header button, handoff and expense list open the same dialog through `edited`.
 */
import { FileSpreadsheet, Plus } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useHandoff } from '@/core/handoff'
import { useShops } from '@/core/shop'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassDateRange } from '@/ui_kit/GlassDateRange'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Screen, ScreenHeader, Toolbar } from '@/ui_kit/Screen'
import { EXPENSE_CATEGORIES, type ExpenseRecord } from './expense'
import { ExpenseDialog } from './expenses/ExpenseDialog'
import { ExpensesSection } from './expenses/ExpensesSection'
import { downloadWorkbook, useExpenses, usePnl } from './financeData'
import { FINANCE_PERIODS } from './financePeriods'
import { PNL_GROUPINGS } from './pnl'
import { FeedFailure } from './report/FeedFailure'
import { FinanceTiles } from './report/FinanceTiles'
import { PnlNotes } from './report/PnlNotes'
import { PnlTable } from './report/PnlTable'
import { useReportChoice } from './report/useReportChoice'
import { SingleTaxPanel } from './tax/SingleTaxPanel'
import { formatDateDmy } from './uah'
import './report/report.css'

/** Of the table that will come: its head, its foot and a row for each ФОП. */
const heightOf = (rows: number) => 84 + 60 * rows
/** Of what the table usually leaves out, in words. */
const NOTES = 126

export default function FinancePage() {
  const isMobile = useIsMobile()
  // `choose` takes a part of the choice, the period or the grouping. Dates picked by hand go
  // through `setCustomRange`, whose control is shown only for the `custom` period.
  const { period, group, range, choose, setCustomRange } = useReportChoice()
  // Grouping concerns the report alone; the expenses below depend on the range only.
  const pnl = usePnl(range, group)
  const expenses = useExpenses(range)
  const { shops: ownShops = [] } = useShops()
  // Null keeps the dialog closed, `'new'` opens it empty, a record opens it for editing.
  const [edited, setEdited] = useState<ExpenseRecord | 'new' | null>(null)
  const exporting = useWrite({ otherwise: byStatus })
  // An expense already open stays open: the handoff starts a new one only when the dialog is
  // closed, so it can't replace what is being edited.
  useHandoff('finance-add', () => setEdited((open) => open ?? 'new'))

  const report = pnl.data
  // Until the report comes, the shops known to the app stand in, so the reserved height and the
  // dialog have rows to go by.
  const shops = report?.shops ?? ownShops
  // The first list that exists wins: from the expenses, then from the report, then the built-in
  // one. An empty list counts as existing.
  const categories = expenses.data?.categories ?? report?.categories ?? EXPENSE_CATEGORIES
  const dates = range.map(formatDateDmy).join(' – ')
  // Pairs of key and label; only the label is shortened on a phone, so the chosen key doesn't
  // depend on the screen.
  const periods = FINANCE_PERIODS.map(({ key, label, short }) => [key, isMobile ? short : label] as const)
  const exportLabel = isMobile ? 'Бухгалтеру' : 'Для бухгалтера (Excel)'

  // With 3 shops the waiting text is 84 + 60 × 3 = 264 high, and the notes bring the reserved
  // place to 390, so what stands below moves little when the table comes. The waiting text shows
  // only while there is neither a report nor an error; a report that is there stays drawn even if
  // a later read fails. The dialog's key changes with the expense, so fields typed for one don't
  // carry over to another.
  return (
    <Screen className="fin-page">
      <ScreenHeader
        title="Фінанси"
        subtitle={
          isMobile ? `${dates} · усі ФОПи` : `Оборот, прибуток і витрати по всіх ФОПах і майданчиках · ${dates}`
        }
      >
        <Button
          icon={FileSpreadsheet}
          isBusy={exporting.isBusy}
          busyLabel="Готую файл…"
          title="Excel для бухгалтера за обраний період: підсумки по ФОПах, продажі, прихід товару, оплати постачальникам"
          onClick={() => exporting.write(() => downloadWorkbook(range))}
        >
          {exportLabel}
        </Button>
        <Button icon={Plus} kind="primary" onClick={() => setEdited('new')}>
          Додати витрату
        </Button>
      </ScreenHeader>
      <ErrorNote error={exporting.error} />
      <Toolbar>
        <GlassSeg<string>
          size="sm"
          ariaLabel="Період"
          options={periods}
          value={period}
          onChange={(key) => choose({ period: key })}
        />
        {period === 'custom' && (
          <GlassDateRange from={range[0]} to={range[1]} onChange={(from, to) => setCustomRange([from, to])} />
        )}
      </Toolbar>
      <FeedFailure feed={pnl} />
      <FinanceTiles totals={report?.totals} isStale={pnl.isStale} />
      <Toolbar>
        <GlassSeg
          size="sm"
          ariaLabel="Групування"
          options={PNL_GROUPINGS}
          value={group}
          onChange={(key) => choose({ group: key })}
        />
      </Toolbar>
      <ReservedPlace name="finance" usual={heightOf(shops.length) + NOTES}>
        {report && <PnlTable report={report} categories={categories} isMobile={isMobile} isStale={pnl.isStale} />}
        {!report && !pnl.error && (
          <p className="fin-waiting" style={{ minHeight: heightOf(shops.length) }}>
            Рахую…
          </p>
        )}
        <PnlNotes report={report} range={range} />
      </ReservedPlace>
      <ReservedPlace name="finance:tax">
        <SingleTaxPanel />
      </ReservedPlace>
      <ExpensesSection expenses={expenses} shops={shops} onOpen={setEdited} />
      {edited && (
        <ExpenseDialog
          key={edited === 'new' ? edited : edited.id}
          initial={edited === 'new' ? undefined : edited}
          shops={shops}
          cats={categories}
          range={range}
          report={report}
          onClose={() => setEdited(null)}
        />
      )}
    </Screen>
  )
}
