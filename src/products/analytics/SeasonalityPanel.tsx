/*
 * Shows the sales of one leading product month by month, as bars in a folding card. One read
 * brings both the list of leading goods and their monthly series; the only local state is the
 * chosen article. The caption tells apart loading, a failure and an answer without goods.
 */
import { CalendarRange } from 'lucide-react'
import { useState } from 'react'
import { MONTHS_SHORT_CAP } from '@/core/dayTexts'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { LoadFailed } from '@/ui_kit/Loaded'
import { FoldCard } from '../pieces'
import type { MonthSales } from '../sales'
import { useSeasonality } from './analyticsData'

export function SeasonalityPanel() {
  const { data, error, mutate } = useSeasonality()
  const [sku, setSku] = useState<string | null>(null)
  const top = data?.top_skus ?? []
  // Before a click, or when a new answer no longer lists the chosen article, the first product is
  // taken. An empty list leaves this undefined.
  const chosen = top.find((goods) => goods.sku === sku) ?? top[0]
  // An error beside data that is already held does not count: the bars stay and only a first read
  // can fail visibly.
  const hasFailed = Boolean(error) && !data
  const whyEmpty = data ? 'немає даних' : hasFailed ? 'не вдалося завантажити' : '…'
  // `isEmpty` is false on a failure, because the body then holds the way to retry.
  return (
    <FoldCard
      icon={CalendarRange}
      title="Сезонність"
      caption={chosen ? `топ-${top.length} товарів за ${data?.data_months} міс` : whyEmpty}
      isEmpty={!chosen && !hasFailed}
    >
      {chosen ? (
        <>
          <div className="prd-inline">
            {top.map((goods) => (
              <ChoiceChip key={goods.sku} isOn={goods === chosen} onClick={() => setSku(goods.sku)}>
                {goods.sku}
              </ChoiceChip>
            ))}
          </div>
          <p className="prd-inline">
            <b>{chosen.name || chosen.sku}</b>
            <small className="prd-end">
              {chosen.total_qty} шт · пік {chosen.peak_month || '—'}
            </small>
          </p>
          <SeasonalityBars series={data?.monthly[chosen.sku] ?? []} peak={chosen.peak_month} />
        </>
      ) : (
        <LoadFailed error={error} onRetry={mutate} />
      )}
    </FoldCard>
  )
}

/**
 * Months are read by position as year, dash, month: "03" at the end gives index 2 among the short
 * names, and two digits of the year go below. A month outside the names is shown by its digits.
 */
function SeasonalityBars({ series, peak }: { series: readonly MonthSales[]; peak: string }) {
  // The 1 keeps the scale above zero when the series is empty or all zeros. With a scale of 80, a
  // quantity of 40 gives a height of 39, while 1 would give about 0.98 and is raised to 4 to stay
  // visible; zero gets no bar.
  const scale = Math.max(1, ...series.map(({ qty }) => qty))
  return (
    <ol className="prd-months">
      {series.map(({ month, qty }) => (
        <li key={month} data-peak={month === peak || undefined}>
          <small>{qty}</small>
          <i style={{ height: qty > 0 ? Math.max(4, (qty / scale) * 78) : 0 }} />
          <small>{MONTHS_SHORT_CAP[Number(month.slice(5)) - 1] ?? month.slice(5)}</small>
          <small>'{month.slice(2, 4)}</small>
        </li>
      ))}
    </ol>
  )
}
