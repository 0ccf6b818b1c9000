/*
 * Shows how the revenue shrinks step by step to the profit: deductions first, then the person's
 * own expenses, then the totals. `moneyFlow` does the arithmetic and applies the hidden figures;
 * the card decides from its nulls and zeros which rows, headings and notes appear. `Uncertainty`
 * closes the card with what is estimated or left out of the sums.
 */
import type { Feed } from '@/core/api/useFeed'
import { dotted } from '@/core/format'
import { handOff } from '@/core/handoff'
import { canDo } from '@/core/rights'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { openFeeSettings } from '@/shops/openShops'
import { type HiddenFigures, isSome, type KpiRecord, withoutCostText, withoutFeeText } from '../kpi'
import { DeductionRow, TotalRow } from './flowRows'
import { moneyFlow } from './moneyFlow'
import { OverviewCard, type Pages, Skeleton, SkeletonRows } from './OverviewCard'

const TITLE = 'Куди йдуть гроші'

/**
 * Navigation is handed over as a callback, so `handOff` has it together with the request to add an
 * expense.
 */
const openFinanceAdd = (onNavigate: Pages['onNavigate']) => handOff('finance-add', {}, () => onNavigate('finance'))

export function WhereMoneyGoesCard(props: Pages & { kpi: Feed<KpiRecord>; hid: HiddenFigures }) {
  const { kpi, hid, hasPage, onNavigate } = props
  const M = useMoneyFormat()
  // This early return must stay below the hook above, because React needs the same hooks in the
  // same order on each render.
  if (!kpi.data)
    return (
      <OverviewCard title={TITLE}>
        <Skeleton h={6} />
        <SkeletonRows count={4} h={12} />
      </OverviewCard>
    )

  // A missing revenue counts as 0, for which `shareOf` gives shares of 0. `net_payout` gets no
  // default: its total row is left out when it isn't a number.
  const { revenue = 0, net_payout } = kpi.data
  // Having the finance page also decides whether expenses may be seen. Without it `spent` is 0 and
  // `areExpensesVisible` is false, so both the expense heading and the invitation to add some stay
  // away.
  const flow = moneyFlow(kpi.data, hid, hasPage('finance'))
  // `netProfit` is null unless the profit is known and something was spent. With a profit of 2 000
  // and nothing spent there is one closing row; with 500 spent there are two, 2 000 before
  // expenses and 1 500 after.
  const { profit, netProfit, spent } = flow
  // Used in two places that exclude each other: beside the expense heading when `spent` is above
  // 0, and in the closing note when it is exactly 0.
  const addExpense = (
    <button type="button" className="ov-link" onClick={() => openFinanceAdd(onNavigate)}>
      Додати витрати
    </button>
  )
  return (
    <OverviewCard
      title={TITLE}
      className="ov-money"
      stale={kpi.isStale}
      right={<span className="ov-muted">з виручки {M.money(revenue)}</span>}
    >
      {flow.loss > 0 && <b data-tone="negative">збиток −{M.money(flow.loss)}</b>}
      <div className="ov-flow">
        {flow.rows.map((row) => (
          <DeductionRow key={row.k} row={row} revenue={revenue} />
        ))}
        {spent > 0 && (
          <div className="ov-line ov-flow-heading">
            <h4 className="ov-label">Ваші витрати</h4>
            {addExpense}
          </div>
        )}
        {flow.expenseRows.map((row) => (
          <DeductionRow key={row.k} row={row} revenue={revenue} />
        ))}
        {(flow.rows.length > 0 || spent > 0) && <hr />}
        {typeof net_payout === 'number' && <TotalRow label="Після утримань" sum={net_payout} revenue={revenue} />}
        {profit !== null && netProfit === null && <TotalRow label="Прибуток" sum={profit} revenue={revenue} isLast />}
        {profit !== null && netProfit !== null && (
          <>
            <TotalRow label="Прибуток до витрат" sum={profit} revenue={revenue} />
            <TotalRow label="Чистий прибуток" sum={netProfit} revenue={revenue} isLast />
          </>
        )}
      </div>
      {!hid.profit && profit === null && (
        <p className="ov-note">Прибуток з’явиться, коли вкажете собівартість товарів.</p>
      )}
      {spent > 0 && profit === null && <p className="ov-note">Ваші витрати за період: {M.money(spent)}</p>}
      {flow.areExpensesVisible && spent === 0 && (
        <p className="ov-note">Оренда, зарплати, реклама — додайте, щоб бачити чистий прибуток {addExpense}</p>
      )}
      <Uncertainty estimate={flow.estimate} kpi={kpi.data} hid={hid} />
    </OverviewCard>
  )
}

/** How much of the above is only reckoned, and how much is left out of it. */
function Uncertainty({ estimate, kpi, hid }: { estimate: number; kpi: KpiRecord; hid: HiddenFigures }) {
  const M = useMoneyFormat()
  // Missing costs matter only to the profit, so they go unmentioned for someone who may not see
  // it.
  const lacksCosts = !hid.profit && (kpi.items_without_cogs ?? 0) > 0
  const withoutCosts = M.money(kpi.revenue_without_cogs)
  const lacksFees = isSome(kpi.revenue_without_fee)
  const withoutFees = M.money(kpi.revenue_without_fee)
  // Leaves before the paragraph is built, so a card with nothing uncertain doesn't end in an empty
  // note.
  if (!isSome(estimate) && !lacksCosts && !lacksFees) return null
  // Conditions that don't hold leave `false` in the list, which is filtered out before joining.
  // The hover text thus has one line per real gap, and with no gap at all the attribute is
  // omitted.
  const hints = [lacksCosts && withoutCostText(withoutCosts), lacksFees && withoutFeeText(withoutFees)]
  return (
    <p className="ov-note ov-last" title={hints.filter(Boolean).join('\n') || undefined}>
      {isSome(estimate) && `оцінка ${M.money(estimate)}`}
      {isSome(estimate) && canDo('settings') && (
        <>
          {' · '}
          <button type="button" className="ov-link" onClick={openFeeSettings}>
            Вказати тарифи ФОПа
          </button>
        </>
      )}
      <span>
        {dotted(lacksCosts && `без собівартості ${withoutCosts}`, lacksFees && `без частини комісій ${withoutFees}`)}
      </span>
    </p>
  )
}
