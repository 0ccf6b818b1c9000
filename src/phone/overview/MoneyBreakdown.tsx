/*
 * Lays out how revenue turns into profit, line by line: deductions, cost of goods, what is left
 * and, for isNet, the expenses by category and the net profit after them. The helpers taken and
 * leftOf make the value and share of a line, measured against the same revenue, and MoneyLine
 * draws them. Hints at the end tell of revenue without a cost price or without a fee.
 */
import { DEDUCTION_KINDS, DEDUCTIONS, isCommissionUnknown, isSome, type KpiRecord, withoutFeeText } from '@/finance/kpi'
import { EstimateTag, SectionLabel } from '../controls'
import { formatSignedMoney, mobileFormatMoney, signColour } from '../format'
import { MoneyLine } from '../MoneyLine'
import { shareOf } from './sales'

export function MoneyBreakdown({ kpi, isNet }: { kpi: KpiRecord; isNet: boolean }) {
  const { revenue, breakdown, cogs, profit, net_profit, expenses } = kpi
  // Revenue of 0 stops here as well, since shareOf divides by it.
  if (!revenue || !breakdown) return null
  const unknown = { value: '—', share: '' }
  // An amount of 250 from a revenue of 1000 gets a minus sign and a share of 25 percent.
  const taken = (amount: number) => ({ value: `−${mobileFormatMoney(amount)}`, share: shareOf(amount, revenue) })
  // Zeros come first so that a kind missing from the breakdown still has numbers. Commission stays
  // even at 0, because its line may have to show a dash for unknown.
  const fees = DEDUCTION_KINDS.map((kind) => ({ kind, amount: 0, estimate: 0, ...breakdown[kind] })).filter(
    ({ kind, amount }) => kind === 'commission' || isSome(amount),
  )
  // Tests the type and not truth: a profit of 0 is a real figure, while null or undefined gives
  // the text on the missing cost price, without a share.
  const leftOf = (sum: number | null | undefined) =>
    typeof sum === 'number'
      ? { value: formatSignedMoney(sum), share: shareOf(sum, revenue), colour: signColour(sum) }
      : { value: 'собівартість не вказана' }
  return (
    <section className="ph-card">
      <SectionLabel isFirst>Куди йдуть гроші</SectionLabel>
      <MoneyLine isTotal label="Виручка" value={mobileFormatMoney(revenue)} share="100%" />
      {fees.map(({ kind, amount, estimate }) => (
        <MoneyLine
          key={kind}
          label={
            <>
              {DEDUCTIONS[kind]}
              {isSome(estimate) && <EstimateTag />}
            </>
          }
          {...(kind === 'commission' && isCommissionUnknown(kpi) ? unknown : taken(amount))}
        />
      ))}
      <MoneyLine label="Собівартість" {...(cogs ? taken(cogs) : unknown)} />
      <hr className="ph-rule" />
      <MoneyLine isTotal label={isNet ? 'Прибуток до витрат' : 'Прибуток'} {...leftOf(profit)} />
      {isNet && (
        <>
          {expenses?.by_category.map(({ key, label, amount }) => (
            <MoneyLine key={key} label={label} {...taken(amount)} />
          ))}
          <hr className="ph-rule" />
          <MoneyLine isTotal label="Чистий прибуток" {...leftOf(net_profit)} />
        </>
      )}
      {Boolean(kpi.items_without_cogs) && (
        <p className="ph-hint">
          Без собівартості {mobileFormatMoney(kpi.revenue_without_cogs)} виручки — у прибуток не входять, утримання з
          них враховано вище.
        </p>
      )}
      {isSome(kpi.revenue_without_fee) && (
        <p className="ph-hint">{withoutFeeText(mobileFormatMoney(kpi.revenue_without_fee))}.</p>
      )}
    </section>
  )
}
