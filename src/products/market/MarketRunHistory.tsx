import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { readText, writeText } from '@/core/storage'
import { channelColor } from '@/core/vocab/channels'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { IconButton } from '@/ui_kit/IconButton'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { shownTime } from '../figures'
import { type MarketRunRecord, marketOfRun } from '../marketRun'
import { deleteRun, type useMarketRuns } from './marketData'

const FILTERS = [
  ['all', 'Усі'],
  ['prom', 'Prom'],
  ['rozetka', 'Розетка'],
] as const
const STATUS_INKS: Record<string, string> = { success: 'positive', error: 'negative' }

interface Props {
  runs: ReturnType<typeof useMarketRuns>
  chosenId: number | null
  onChoose: (id: number) => void
  onDeleted: (id: number) => void
}
export function MarketRunHistory({ runs, chosenId, onChoose, onDeleted }: Props) {
  const [stored, setStored] = useState(() => readText('market_filter'))
  const [filter, filterName] = FILTERS.find(([key]) => key === stored) ?? FILTERS[0]
  const { write, isRunning } = useWrite({
    notice: 'Не видалено',
    otherwise: (status) => `Помилка видалення (HTTP ${status})`,
  })
  const shown = runs.data?.items.filter((run) => filter === 'all' || marketOfRun(run) === filter) ?? []

  function handleFilter(key: string) {
    setStored(key)
    writeText('market_filter', key)
  }
  async function handleDelete(run: MarketRunRecord) {
    const { id } = run
    const question = `Видалити цей запуск аналізу назавжди?\n${nameOf(run)} · ${shownTime(run.started_at)}`
    if (confirm(question) && (await write(() => deleteRun(id), { key: id }))) onDeleted(id)
  }
  return (
    <Panel title="Історія аналізів" className="prd-history">
      <Loaded read={runs} isEmpty={({ items }) => items.length === 0} empty="Поки порожньо — встав URL і запусти">
        {() => (
          <>
            <GlassSeg size="sm" ariaLabel="Фільтр історії" options={FILTERS} value={filter} onChange={handleFilter} />
            {shown.length === 0 && <small>Немає аналізів у фільтрі «{filterName}»</small>}
            <ul className="prd-rows">
              {shown.map((run) => (
                <li key={run.id} className="prd-row" aria-current={run.id === chosenId}>
                  <button type="button" className="prd-bare prd-main" onClick={() => onChoose(run.id)}>
                    <RunLines {...run} />
                  </button>
                  <IconButton
                    icon={Trash2}
                    title="Видалити цей запуск"
                    disabled={isRunning(run.id)}
                    onClick={() => handleDelete(run)}
                  />
                </li>
              ))}
            </ul>
          </>
        )}
      </Loaded>
    </Panel>
  )
}

const nameOf = ({ id, category_name, category_url }: MarketRunRecord) => category_name || category_url || `Run #${id}`

function RunLines(run: MarketRunRecord) {
  const { status, products_scraped, user } = run
  const market = marketOfRun(run) ?? 'prom'
  return (
    <>
      <b className="prd-clip">
        <Pill color={channelColor(market)}>{market === 'rozetka' ? 'РЗ' : 'PR'}</Pill> {nameOf(run)}
      </b>
      <small>
        <span data-ink={STATUS_INKS[status] ?? 'accent'}>●</span>{' '}
        {status === 'running' ? `${products_scraped}/${run.products_target}` : `${products_scraped} товарів`} ·{' '}
        {shownTime(run.started_at)}
      </small>
      {user === null && (
        <small className="prd-clip" title="Автоматичний перезапуск">
          система · тижневий перезапуск
        </small>
      )}
      {user && (
        <small className="prd-clip" title={`#${user.id} ${user.email}`}>
          {user.name || user.email} · #{user.id}
        </small>
      )}
    </>
  )
}
