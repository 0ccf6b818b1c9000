/*
 * Shows the finances of a chosen period: totals, profit rows by grouping, and expenses. The period
 * becomes a date range, and the range with the grouping drives `useFinance`, so changing either
 * control asks for matching data. Nothing but the period control and the waiting state appears in
 * the body until both the report and the expenses are there. The same range goes to the sheet for
 * a new expense, which opens on top of this one.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { decimalComma } from '@/core/format'
import { FINANCE_PERIODS, financePeriodRange } from '@/finance/financePeriods'
import { type PnlGrouping, type PnlReport, unknownFeeText } from '@/finance/pnl'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, MobileSegmentedControl, MobileStatCard, Waiting } from '../controls'
import { formatIsoDateUa, formatProfit, mobileFormatMoney, signColour } from '../format'
import { haptic } from '../native'
import { Presence } from '../Presence'
import { ExpenseRows } from './ExpenseRows'
import { refreshFinance, useFinance } from './moneyData'
import { NewExpenseSheet } from './NewExpenseSheet'
import { PnlRows } from './PnlRows'
import './money.css'

/**
 * Leaves out "today" and "custom"; this sheet has no date fields from which a custom range could
 * be taken. The rest become the key and label pairs that the segmented control gets as options.
 */
const FINANCE_SHEET_PERIODS = FINANCE_PERIODS.filter(({ key }) => key !== 'today' && key !== 'custom').map(
  ({ key, short }) => [key, short] as const,
)
const PNL_GROUPS = [
  ['fop', 'ФОПи'],
  ['marketplace', 'Майданчики'],
  ['month', 'Місяці'],
] as const
/**
 * Takes the place of the error when the server answers with status 403.
 */
const NO_RIGHT = 'Немає доступу до «Фінансів» — попросіть власника акаунта'

export function FinanceSheet({ onClose }: { onClose: () => void }) {
  const [period, setPeriod] = useState('month')
  // Also serves as the React key of `PnlRows`, so a new grouping remounts the rows and closes the
  // open one. Otherwise an id such as "none|0" could match a row of the next grouping and leave
  // that one open.
  const [group, setGroup] = useState<PnlGrouping>('fop')
  const [isAdding, setAdding] = useState(false)
  // Worked out again on every render and shared by the subtitle, the reads and the new expense
  // sheet, so all of them speak of the same days.
  const range = financePeriodRange(period)
  // The error is shown only while the report or the expenses are missing; once both are at hand,
  // the figures are drawn regardless of it.
  const { report, expenses, error } = useFinance(range, group)

  function handleAdd() {
    haptic()
    setAdding(true)
  }
  return (
    <BottomSheet
      isTall
      title="Фінанси"
      subtitle={`${range.map(formatIsoDateUa).join(' — ')} · усі ФОПи й майданчики`}
      onClose={onClose}
      footer={
        <GlassButton isAccent onClick={handleAdd}>
          <Plus size={17} aria-hidden />
          Додати витрату
        </GlassButton>
      }
    >
      <div className="ph-stack ph-finance">
        <MobileSegmentedControl label="Період" options={FINANCE_SHEET_PERIODS} value={period} onChange={setPeriod} />
        {report && expenses ? (
          <>
            <Totals totals={report.totals} />
            <MobileSegmentedControl label="Групування" options={PNL_GROUPS} value={group} onChange={setGroup} />
            <PnlRows key={group} report={report} />
            <ExpenseRows expenses={expenses} categories={report.categories} />
          </>
        ) : (
          <Waiting error={error?.status === 403 ? NO_RIGHT : error} onRetry={refreshFinance} />
        )}
      </div>
      <Presence>
        {isAdding && <NewExpenseSheet report={report} range={range} onClose={() => setAdding(false)} />}
      </Presence>
    </BottomSheet>
  )
}

/**
 * Draws the figures as the report gives them and calculates none itself. The two hints below the
 * cards tell the reader which part of the turnover lacks a known fee or a cost price.
 */
function Totals({ totals }: Pick<PnlReport, 'totals'>) {
  // The margin is tested by type, so 0 still shows as 0% and a missing value shows no line. The
  // hints need real booleans in their conditions, because React would print a bare 0 on the
  // screen.
  return (
    <>
      <div className="ph-two">
        <MobileStatCard label="Оборот" value={mobileFormatMoney(totals.revenue)} sub={`замовлень ${totals.orders}`} />
        <MobileStatCard
          label="Комісії й утримання"
          value={mobileFormatMoney(totals.deductions)}
          accent="var(--kx-amber)"
        />
        <MobileStatCard label="Собівартість" value={mobileFormatMoney(totals.cogs)} />
        <MobileStatCard
          label="Валовий прибуток"
          value={formatProfit(totals.gross_profit)}
          sub="після комісій і собівартості"
        />
        <MobileStatCard label="Витрати" value={mobileFormatMoney(totals.expenses_total)} />
        <MobileStatCard
          label="Чистий прибуток"
          value={formatProfit(totals.net_profit)}
          sub={typeof totals.margin_pct === 'number' && `${decimalComma(totals.margin_pct)}% від обороту`}
          accent={signColour(totals.net_profit)}
        />
      </div>
      {Boolean(totals.revenue_without_fee) && (
        <p className="ph-hint">{unknownFeeText(mobileFormatMoney(totals.revenue_without_fee))}</p>
      )}
      {totals.revenue_without_cogs > 0 && (
        <p className="ph-hint">
          У товарів на {mobileFormatMoney(totals.revenue_without_cogs)} обороту немає собівартості — у валовий прибуток
          вони не входять.
        </p>
      )}
    </>
  )
}
