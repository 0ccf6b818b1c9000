import { Sparkles } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { dotted, formatNumber, formatUah } from '@/core/format'
import { channelColor } from '@/core/vocab/channels'
import { Button, buttonClass } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { Tiles } from '@/ui_kit/Screen'
import { shownTime } from '../figures'
import {
  demandWords,
  isMonthlyDemand,
  type MarketKpi,
  type MarketReportRecord,
  marketVerdict,
  readConclusion,
} from '../marketReport'
import { type MarketRunRecord, marketOfAddress } from '../marketRun'
import { OutLink } from '../pieces'
import { requestMarketAiSummary, useMarketReport } from './marketData'
import { OwnProducts, PopularProducts, PriceBands, TopSellers } from './reportLists'

const NO_RESULT = { running: 'Аналіз триває…', error: 'Аналіз не вдався', canceled: 'Аналіз скасовано' }
const TONE_COLORS = { success: '#ff6b35', warning: 'var(--warning)', danger: 'var(--negative)' }

export function MarketAnalysisReport({ runId }: { runId: number }) {
  return (
    <Loaded read={useMarketReport(runId)} loadingText="Завантажую аналіз…">
      {(report) => {
        const { run, category, kpi } = report
        const isRozetka = kpi?.marketplace === 'rozetka' || marketOfAddress(category?.url) === 'rozetka'
        const total = kpi?.products_total || run.products_scraped
        const scanned = `${total} найпопулярніших товарів категорії`
        const outcome =
          run.status === 'success' ? scanned : [NO_RESULT[run.status], run.error].filter(Boolean).join(': ')
        return (
          <>
            <Panel
              title={
                <>
                  {category?.name || 'Категорія'}{' '}
                  <Pill color={channelColor(isRozetka ? 'rozetka' : 'prom')}>{isRozetka ? 'Розетка' : 'Prom'}</Pill>
                </>
              }
              hint={dotted(outcome, shownTime(run.finished_at))}
              actions={
                category?.url && (
                  <OutLink url={category.url} className={buttonClass({})}>
                    {isRozetka ? 'Відкрити на Розетці ↗' : 'Відкрити на Prom ↗'}
                  </OutLink>
                )
              }
            >
              {null}
            </Panel>
            {run.status === 'success' && (
              <>
                <Conclusion {...run} id={runId} />
                {kpi && kpi.products_total > 0 && (
                  <StatCards kpi={kpi} prices={report.price_stats} isRozetka={isRozetka} />
                )}
                {kpi && kpi.price_segments.length > 0 && <PriceBands {...kpi} />}
                <OwnProducts {...report} total={total} />
                <TopSellers report={report} isRozetka={isRozetka} runId={runId} total={total} />
                <PopularProducts report={report} isRozetka={isRozetka} />
              </>
            )}
          </>
        )
      }}
    </Loaded>
  )
}

function Conclusion({ id, ai_summary }: MarketRunRecord) {
  const { write, isBusy, error } = useWrite({ otherwise: 'ШІ тимчасово недоступний. Спробуйте за хвилину.' })
  const { verdict, paragraphs } = readConclusion(ai_summary)
  const [label, busyLabel] = ai_summary ? ['Оновити', 'Оновлюю…'] : ['Зробити висновок', 'Аналізую…']
  return (
    <Panel
      title="Висновок"
      actions={
        <Button
          icon={Sparkles}
          kind={ai_summary ? 'ghost' : 'primary'}
          isBusy={isBusy}
          busyLabel={busyLabel}
          onClick={() => write(() => requestMarketAiSummary(id, Boolean(ai_summary)))}
        >
          {label}
        </Button>
      }
    >
      <ErrorNote error={error} />
      {!ai_summary && !error && (
        <small>
          ШІ прочитає цифри нижче і скаже простими словами: чи варто заходити, з якою ціною і де ризики. ~10 секунд.
        </small>
      )}
      {verdict && <h3>{verdict}</h3>}
      {paragraphs.map((stretches) => (
        <p key={stretches.join()}>{stretches.map((text, place) => (place % 2 ? <b key={text}>{text}</b> : text))}</p>
      ))}
    </Panel>
  )
}

function demandHint(kpi: MarketKpi, isRozetka: boolean) {
  if (isMonthlyDemand(kpi)) return isRozetka ? 'приріст з минулого аналізу' : 'справжні дати відгуків'
  return `${kpi.avg_rating ? `сер. оцінка ${kpi.avg_rating} ★ · ` : ''}Розетка не дає дат відгуків`
}

function StatCards({
  kpi,
  prices,
  isRozetka,
}: {
  kpi: MarketKpi
  prices: MarketReportRecord['price_stats']
  isRozetka: boolean
}) {
  const { top3_pct, sellers_count, ads_pct } = kpi
  const verdict = marketVerdict(top3_pct ?? 0)
  const withUnit = (value: string, unit: string) => (
    <>
      {value} <small>{unit}</small>
    </>
  )
  return (
    <Tiles>
      <KpiCard
        size="sm"
        label="Продавців"
        value={formatNumber(sellers_count)}
        valueColor={TONE_COLORS[verdict.tone]}
        sub={
          top3_pct === null
            ? !sellers_count && 'продавців не визначено'
            : `топ-3 мають ${top3_pct}% попиту · ${verdict.text}`
        }
      />
      <KpiCard
        size="sm"
        label="Ціни"
        value={withUnit(prices?.median ? formatNumber(prices.median) : '—', '₴ медіана')}
        valueColor="var(--lg-accent-ink)"
        sub={prices?.min ? `від ${formatNumber(prices.min)} до ${formatUah(prices.max)}` : undefined}
      />
      <KpiCard
        size="sm"
        label="Попит"
        value={withUnit(formatNumber(kpi.total_demand), demandWords(kpi))}
        sub={demandHint(kpi, isRozetka)}
      />
      <KpiCard
        size="sm"
        label="Реклама"
        value={withUnit(formatNumber(kpi.ads_count), 'товарів')}
        valueColor={ads_pct > 30 ? TONE_COLORS.warning : undefined}
        sub={`${ads_pct}% видачі — платні місця`}
      />
    </Tiles>
  )
}
