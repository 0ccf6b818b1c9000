/*
 * Lists the rows of a profit report as cards that unfold into the steps from turnover to net
 * profit. `PnlRows` remembers the id of the open card, and `Reckoning` is rendered for that card
 * alone. All sums are taken from the report; here they are just formatted and coloured.
 */
import { ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { decimalComma } from '@/core/format'
import { categoryLabel } from '@/finance/expense'
import { BY_CABINET, type PnlReport, type PnlRow } from '@/finance/pnl'
import { StateNote, toneOf } from '../controls'
import { formatProfit, mobileFormatMoney, pluralOrders, signColour } from '../format'
import { MoneyLine } from '../MoneyLine'
import { haptic } from '../native'

/**
 * For sums that are subtracted: the report gives them without a sign, and the minus is put in
 * front of the formatted text.
 */
const taken = (amount: number) => `−${mobileFormatMoney(amount)}`

export function PnlRows({ report }: { report: PnlReport }) {
  // Holds one id, so opening a card closes the one that was open; null means all are closed. The
  // id includes the position, for example "none|2" for a third row without a key, so a row that
  // moves in a newly read report no longer counts as open.
  const [open, setOpen] = useState<string | null>(null)
  // Several rows may have no key.
  const rows = report.rows.map((row, index) => ({ row, id: `${row.key ?? 'none'}|${index}` }))
  function handleToggle(id: string) {
    haptic()
    // Tapping the open card closes it, and tapping another moves the opening there.
    setOpen(open === id ? null : id)
  }
  // The small text under the net profit gives the margin whenever it is a number, 0 included, and
  // otherwise just says that the sum is net. The explanation at the bottom depends on
  // `allocation_note`, and the sentence on cabinets joins it only when the report is grouped by
  // "fop".
  return (
    <>
      {rows.length === 0 && <StateNote>За період немає продажів і витрат</StateNote>}
      {rows.map(({ row, id }) => (
        <div key={id} className="ph-card ph-pnl-row">
          <button type="button" className="ph-row" aria-expanded={open === id} onClick={() => handleToggle(id)}>
            <span className="ph-grow ph-lines">
              <b className="ph-cut">{row.label}</b>
              <small>
                оборот {mobileFormatMoney(row.revenue)} · {row.orders} {pluralOrders(row.orders)}
              </small>
            </span>
            <span className="ph-lines" data-end>
              <b className="ph-ink" style={toneOf(signColour(row.net_profit))}>
                {formatProfit(row.net_profit)}
              </b>
              <small>
                {typeof row.margin_pct === 'number' ? `${decimalComma(row.margin_pct)}% обороту` : 'чистий'}
              </small>
            </span>
            <ChevronRight className="ph-chevron" size={16} aria-hidden />
          </button>
          {open === id && <Reckoning row={row} categories={report.categories} />}
        </div>
      ))}
      {report.allocation_note && (
        <p className="ph-hint">
          Оборот — прийняті, відправлені й виконані замовлення за датою створення, без скасованих, відмов і повернених.{' '}
          {report.group === 'fop' && BY_CABINET} {report.allocation_note}
        </p>
      )}
    </>
  )
}

/**
 * Goes from turnover through deductions and cost price to gross profit, then through the expenses
 * by category to net profit. Nothing is added up here, so both profits are the report's own. A row
 * without `expenses` simply has no category lines.
 */
const Reckoning = ({ row, categories }: { row: PnlRow; categories: PnlReport['categories'] }) => (
  <div>
    <MoneyLine label="Оборот" value={mobileFormatMoney(row.revenue)} />
    <MoneyLine label="Комісії й утримання" value={taken(row.deductions)} />
    <MoneyLine label="Собівартість" value={taken(row.cogs)} />
    <MoneyLine isTotal label="Валовий прибуток" value={formatProfit(row.gross_profit)} />
    {Object.entries(row.expenses ?? {}).map(([key, amount]) => (
      <MoneyLine key={key} label={categoryLabel(key, categories)} value={taken(amount)} />
    ))}
    <MoneyLine
      isTotal
      label="Чистий прибуток"
      value={formatProfit(row.net_profit)}
      colour={signColour(row.net_profit)}
    />
  </div>
)
