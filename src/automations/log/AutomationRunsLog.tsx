import { RotateCcw } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { keysOf } from '@/core/collections'
import { pluralUk } from '@/core/format'
import { canDo } from '@/core/rights'
import { orderChannelLabel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LatestOnly } from '@/ui_kit/LatestOnly'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Pill, type Tone } from '@/ui_kit/Pill'
import { useStillRows } from '@/ui_kit/useStillRows'
import { MOST_RUNS, rereadRuns, retryRun, retryRuns, useRuns } from '../automationData'
import type { AutomationRunRecord, RunStatus } from '../records'
import { eventLabel, RULE_MARKETPLACE_LABELS } from '../rule'
import { formatRunTime } from '../runTimes'

const RUN_STATUSES: Record<RunStatus, { label: string; tone: Tone }> = {
  done: { label: 'Виконано', tone: 'positive' },
  pending: { label: 'Чекає', tone: 'warning' },
  skipped: { label: 'Пропущено', tone: 'neutral' },
  failed: { label: 'Не вдалось', tone: 'negative' },
}
const FILTERS = [['all', 'Усі'] as const, ...keysOf(RUN_STATUSES).map((key) => [key, RUN_STATUSES[key].label] as const)]

export default function AutomationRunsLog() {
  const [filter, setFilter] = useState<RunStatus | 'all'>('all')
  const read = useRuns()
  const still = useStillRows(read.data)
  const runs = read.data?.runs.filter(({ status }) => filter === 'all' || status === filter) ?? []
  const nothing =
    filter === 'all'
      ? 'Поки порожньо. Увімкніть автоматизацію — тут зʼявиться кожне її спрацювання.'
      : 'Немає записів з таким статусом.'
  return (
    <Panel
      title="Журнал"
      hint="Що зробили автоматизації, що чекає своєї години й чому щось пропущено."
      actions={
        <>
          <RetryAll failed={read.data?.runs.filter(({ status }) => status === 'failed') ?? []} />
          <GlassSeg size="sm" ariaLabel="Статус" options={FILTERS} value={filter} onChange={setFilter} />
        </>
      }
    >
      <Loaded read={read} isEmpty={() => runs.length === 0} empty={nothing}>
        {() => (
          <ul className="auto-list" {...still}>
            {runs.map((run) => (
              <RunRow key={run.id} run={run} />
            ))}
          </ul>
        )}
      </Loaded>
      {read.data && <LatestOnly count={read.data.runs.length} most={MOST_RUNS} />}
    </Panel>
  )
}

/** After an outage: a provider that is back has missed many. */
function RetryAll({ failed }: { failed: readonly AutomationRunRecord[] }) {
  const { write, isBusy } = useWrite({ notice: 'Не вдалося повторити', reread: rereadRuns })
  if (failed.length < 2 || !canDo('settings')) return null
  const asks = {
    title: `Повторити ${failed.length} ${pluralUk(failed.length, 'дію', 'дії', 'дій')}, що не вдались?`,
    text: 'Буде зроблено те, що ще має сенс: повідомлення покупцям, чеки, ТТН.',
    verb: 'Повторити всі',
  }
  return (
    <Button
      icon={RotateCcw}
      isBusy={isBusy}
      busyLabel="Повторюю…"
      onClick={() => write(() => retryRuns(failed.map(({ id }) => id)), { asks })}
    >
      Повторити всі ({failed.length})
    </Button>
  )
}

function RunRow({ run }: { run: AutomationRunRecord }) {
  const { write, isBusy } = useWrite({ notice: 'Не вдалося повторити', reread: rereadRuns })
  const { label, tone } = RUN_STATUSES[run.status] ?? { label: run.status }
  return (
    <li className="auto-run">
      <time>{formatRunTime(run.status === 'pending' ? run.run_at : (run.finished_at ?? run.created_at))}</time>
      <div>
        <b>{run.rule}</b>
        <p>
          {RULE_MARKETPLACE_LABELS[run.marketplace] ?? orderChannelLabel(run.marketplace)} #{run.order_id} ·{' '}
          {eventLabel(run.event)}
        </p>
        {run.detail && <p>{run.detail.replace(/^✓ /gm, '').replace(/^✗ /gm, 'Помилка: ')}</p>}
      </div>
      <Pill tone={tone}>{label}</Pill>
      {(run.status === 'failed' || run.status === 'skipped') && (
        <Button icon={RotateCcw} disabled={isBusy || !canDo('settings')} onClick={() => write(() => retryRun(run.id))}>
          Повторити
        </Button>
      )}
    </li>
  )
}
