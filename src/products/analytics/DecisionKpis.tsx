import { KpiCard } from '@/ui_kit/KpiCard'
import type { ProductDecisionReport } from '../decision'
import { Figure } from '../pieces'

export function DecisionKpis({ kpi, isNarrow }: { kpi: ProductDecisionReport['kpi']; isNarrow: boolean }) {
  const { a_count, b_count, c_count, a_share, rising_count, declining_count } = kpi
  const actions = rising_count + declining_count
  const trends = [
    { label: 'Зростають', count: rising_count, ink: 'positive', caption: 'продажі +30%' },
    { label: 'Затухають', count: declining_count, ink: 'warning', caption: 'потрібна дія' },
    {
      label: 'Дій всього',
      count: actions,
      ink: actions > 0 ? 'accent' : 'quiet',
      caption: isNarrow ? 'для уваги' : 'товарів для уваги',
    },
  ]
  return (
    <div className="prd-kpis">
      <KpiCard
        label="Топ продаж"
        sub={a_share === null ? 'A-зона' : `A-зона · ${a_share}% всієї виручки`}
        value={
          <>
            <span data-ink="positive">{a_count}</span> <small>товарів</small>
          </>
        }
      >
        {a_count + b_count + c_count > 0 && (
          <div className="prd-zones">
            <Figure label="B · стабільні">{b_count}</Figure>
            <Figure label="C · хвіст">{c_count}</Figure>
          </div>
        )}
      </KpiCard>
      {isNarrow ? (
        <div className="kx-card kx-panel prd-figures">
          {trends.map(({ label, count, ink, caption }) => (
            <Figure key={label} label={label} ink={ink}>
              {count} <small>{caption}</small>
            </Figure>
          ))}
        </div>
      ) : (
        trends.map(({ label, count, ink, caption }) => (
          <KpiCard key={label} label={label} sub={caption} value={<span data-ink={ink}>{count}</span>} />
        ))
      )}
    </div>
  )
}
