/*
 * Reports what production cost over a chosen period, with a monthly trend and the output of each
 * worker. The period key yields one date range that feeds both reads, so the two switch together.
 * The expenses read decides whether the report appears at all, while worker output is a part
 * within it: its failure shows a retry in its own place and leaves the rest standing. Money
 * figures sit inside Cost, except the cost column of the workers' table, which is filtered by
 * canSeeCosts.
 */
import { useState } from 'react'
import { shiftDay } from '@/core/dayTexts'
import { canSeeCosts } from '@/core/rights'
import { kyivToday } from '@/core/time'
import { type DateRange, financePeriodRange } from '@/finance/financePeriods'
import { ChartLegend } from '@/ui_kit/charts/ChartLegend'
import { type Column, DataTable } from '@/ui_kit/DataTable'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Loaded, LoadFailed } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Tiles, Toolbar } from '@/ui_kit/Screen'
import { formatUahSign } from '../figures'
import { Cost, Toned } from '../pieces'
import { useExpenses, useWorkerOutput } from '../productionData'
import type { ProductionExpensesRecord, WorkerOutputRecord } from '../records'
import './expenses.css'

/**
 * 'month' and 'prev' go on to financePeriodRange, while '30d' is resolved in rangeOf. A key added
 * here must be understood by one of the two.
 */
const PERIODS = [
  ['month', 'Цей місяць'],
  ['prev', 'Минулий місяць'],
  ['30d', '30 днів'],
] as const
/**
 * For '30d' kyivToday gives both the end and the day from which 30 days are counted back, so the
 * two ends rest on the same notion of today.
 */
const rangeOf = (period: string): DateRange =>
  period === '30d' ? [shiftDay(kyivToday(), -30), kyivToday()] : financePeriodRange(period)

const WORKER_COLUMNS: Column<WorkerOutputRecord>[] = [
  { key: 'name', title: 'Виконавець', cell: ({ name }) => name },
  { key: 'good', title: 'Годних', align: 'right', cell: ({ good_qty }) => <b>{good_qty}</b> },
  {
    key: 'scrap',
    title: 'Брак',
    align: 'right',
    // Anything above zero is enough for the negative tone; a clean zero stays neutral.
    cell: ({ scrap_qty }) => <Toned tone={scrap_qty > 0 ? 'negative' : 'neutral'}>{scrap_qty}</Toned>,
  },
  { key: 'cost', title: 'Собівартість', align: 'right', cell: ({ cost }) => formatUahSign(cost) },
]

export default function ProductionExpensesTab() {
  const [period, setPeriod] = useState('month')
  // Only the period key is kept in state. The dates are worked out on each render, so a tab left
  // open past midnight moves on at its next one.
  const range = rangeOf(period)
  const expenses = useExpenses(...range)
  // Read here and not inside the Loaded body, so that worker output needn't wait for the expenses
  // to arrive.
  const output = useWorkerOutput(...range)
  // Empty while the read is under way or has failed without earlier data, and then the workers'
  // panel is left out instead of standing empty. The failure notice also needs `data` to be
  // missing, so a failed refresh keeps the old table.
  const workers = output.data?.workers ?? []
  return (
    <>
      <Toolbar>
        <GlassSeg size="sm" ariaLabel="Період" options={PERIODS} value={period} onChange={setPeriod} />
      </Toolbar>
      <Loaded read={expenses}>
        {({ purchases_total, production, months }) => (
          <>
            <Cost>
              <Tiles>
                <KpiCard
                  label="Куплено сировини"
                  value={formatUahSign(purchases_total)}
                  valueColor="var(--warning)"
                  sub="гроші постачальникам (з доставкою)"
                />
                <KpiCard
                  label="Собівартість випуску"
                  value={formatUahSign(production.total)}
                  valueColor="var(--positive)"
                  sub={`${production.orders_count} заказів завершено`}
                />
              </Tiles>
              <Tiles>
                <KpiCard size="sm" label="Сировина у випуску" value={formatUahSign(production.material_cost)} />
                <KpiCard size="sm" label="Праця" value={formatUahSign(production.labor_cost)} />
                <KpiCard size="sm" label="Накладні" value={formatUahSign(production.overhead_cost)} />
              </Tiles>
            </Cost>
            <div className="prod-reports">
              <Cost>
                <Trend months={months} />
              </Cost>
              {!output.data && output.error && <LoadFailed error={output.error} onRetry={() => output.mutate()} />}
              {workers.length > 0 && (
                <Panel title="Виробіток по людях" isFlush>
                  <DataTable
                    label="Виробіток по людях"
                    columns={WORKER_COLUMNS.filter(({ key }) => key !== 'cost' || canSeeCosts())}
                    rows={workers}
                    rowKey={(row) => row.assignee_id ?? 0}
                  />
                </Panel>
              )}
            </div>
            <Cost>
              <p className="prod-quiet">
                «Куплено сировини» — реальні гроші постачальникам за період. «Собівартість випуску» — у що обійшовся
                вироблений товар (сировина+праця+накладні); вона списується у прибуток при продажу.
              </p>
            </Cost>
          </>
        )}
      </Loaded>
    </>
  )
}

/**
 * The first item is both the React key and the field read from a month as `entry[series]`, so it
 * must match the record. Legend and bars take label and colour from here and so stay in step.
 */
const SERIES = [
  ['purchases', 'закупівлі', 'var(--warning)'],
  ['output', 'випуск', 'var(--positive)'],
] as const
/**
 * In pixels, since React adds px to a bare number given as a height.
 */
const HIGHEST_BAR = 88
/**
 * A month of zero still draws this sliver, which keeps a place for the tooltip.
 */
const LOWEST_BAR = 2

/**
 * The caption under each pair is cut by position: characters 5–6 of `month`, a dot, then
 * characters 2–3. It relies on text that begins with YYYY-MM.
 */
function Trend({ months }: Pick<ProductionExpensesRecord, 'months'>) {
  // The largest figure of either series sets one common scale, so purchases and output compare by
  // height. With a top of 40 000, a figure of 10 000 is drawn 10 000 / 40 000 × 88 = 22 pixels
  // high. The 1 prevents division by zero when all months are zero, and gives Math.max a finite
  // answer for an empty list.
  const scale = Math.max(1, ...months.flatMap(({ purchases, output }) => [purchases, output]))
  return (
    <Panel
      title="Динаміка 6 місяців"
      actions={<ChartLegend items={SERIES.map(([, label, color]) => ({ label, color, bar: true }))} />}
    >
      <ol className="prod-trend">
        {months.map((entry) => (
          <li key={entry.month}>
            <div>
              {SERIES.map(([series, label, color]) => (
                <i
                  key={series}
                  role="img"
                  title={`${label} ${formatUahSign(entry[series])}`}
                  style={{ background: color, height: Math.max(LOWEST_BAR, (entry[series] / scale) * HIGHEST_BAR) }}
                />
              ))}
            </div>
            {entry.month.slice(5, 7)}.{entry.month.slice(2, 4)}
          </li>
        ))}
      </ol>
    </Panel>
  )
}
