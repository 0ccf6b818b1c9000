import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { formatMessageTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { Loading } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { BriefCompetitors } from '../competitors/BriefCompetitors'
import { type AiInsightRecord, type ProductDecisionRecord, priorityTone, productOfInsight } from '../decision'
import { renewInsights, useInsights } from './analyticsData'

const USUAL_ADVICE = [1, 2, 3, 4, 5, 6]

interface Props {
  marketplace: string
  windowDays: number
  items: readonly ProductDecisionRecord[]
}
export function AiInsightsPanel({ marketplace, windowDays, items }: Props) {
  const { data, error, mutate } = useInsights(marketplace, windowDays)
  const { write, isBusy } = useWrite({ notice: 'Поради не оновлено' })
  if (!data && !error)
    return (
      <div className="kx-card kx-panel prd-awaited">
        <Loading text="AI аналізує твої товари…" />
        {/* As high as the advice will be: the table below is in use by then. */}
        <div className="prd-grid prd-insights" aria-hidden="true">
          {USUAL_ADVICE.map((place) => (
            <div key={place} className="prd-box" />
          ))}
        </div>
      </div>
    )
  if (!data || data.error)
    return (
      <ReadProblem tone="negative" onRetry={mutate}>
        AI помилка: {data?.error ?? 'не вдалося отримати інсайти'}
      </ReadProblem>
    )
  if (data.insights.length === 0) return null
  return (
    <Panel
      title="Поради ШІ"
      hint={dotted(data.cached ? 'оновлено' : 'щойно', formatMessageTime(data.generated_at))}
      actions={
        <Button
          isBusy={isBusy}
          busyLabel="Оновлюю…"
          onClick={() => write(() => renewInsights(marketplace, windowDays))}
        >
          Оновити
        </Button>
      }
    >
      <div className="prd-grid prd-insights">
        {data.insights.map((insight) => (
          <AiInsightCard
            key={`${insight.product_id} ${insight.product} ${insight.title}`}
            insight={insight}
            marketplace={marketplace}
            product={productOfInsight(insight, items)}
          />
        ))}
      </div>
    </Panel>
  )
}

interface CardProps {
  insight: AiInsightRecord
  marketplace: string
  product: ProductDecisionRecord | undefined
}
function AiInsightCard({ insight, marketplace, product }: CardProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <article className="prd-box prd-insight">
      <i data-ink={priorityTone(insight.priority)} />
      <div className="prd-inline">
        <small className="prd-priority" data-ink={priorityTone(insight.priority)}>
          ● <span className="prd-wide-only">{insight.priority.toUpperCase()}</span>
        </small>
        <h3>{insight.title}</h3>
      </div>
      <small className="prd-wide-only">{insight.product}</small>
      <p>{insight.action}</p>
      <small className="prd-wide-only">{insight.reason}</small>
      {product && ['prom', 'rozetka'].includes(marketplace) && (
        <button type="button" className="kx-op-link" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {isOpen ? '▴ Сховати конкурентів' : '▾ Показати конкурентів'}
        </button>
      )}
      {product && isOpen && <BriefCompetitors productId={product.product_id} marketplace={marketplace} />}
    </article>
  )
}
