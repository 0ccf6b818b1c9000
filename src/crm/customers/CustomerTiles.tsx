import { decimalComma, formatNumber } from '@/core/format'
import { isFieldHidden } from '@/core/rights'
import { useMoneyFormat } from '@/core/useMoneyFormat'
import { KpiCard } from '@/ui_kit/KpiCard'
import type { CustomerStatsSummary } from '../customer'

/** The whole base, whatever the filters. */
export function CustomerTiles({ summary }: { summary: CustomerStatsSummary | undefined }) {
  const { money } = useMoneyFormat()
  const showsSpend = summary && !isFieldHidden('ltv')
  return (
    <div className="buyer-tiles">
      <KpiCard
        label="Сумарно витрачено"
        value={showsSpend ? money(summary.total_spent_uah) : '—'}
        sub={`середній LTV ${showsSpend ? money(summary.avg_ltv) : '—'}`}
      />
      <KpiCard label="Покупців" value={formatNumber(summary?.total_customers, 0)} sub="унікальних" />
      <KpiCard label="Замовлень" value={formatNumber(summary?.total_orders, 0)} sub="усього" />
      <KpiCard
        label="Повторні"
        value={formatNumber(summary?.repeat_customers, 0)}
        valueColor="var(--positive)"
        sub={`${decimalComma(summary?.repeat_pct ?? '—')}% від бази`}
      />
    </div>
  )
}
