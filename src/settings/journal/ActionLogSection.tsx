/*
 * Lists who changed what in the account, with an optional filter by person. The chosen filter is
 * the only state: it goes into `useActionLog`, whose answer brings both the entries and the people
 * to choose from. Repeated reads keep the list current while it is open.
 */
import { History } from 'lucide-react'
import { useState } from 'react'
import { formatDayTime } from '@/core/time'
import { EmptyState } from '@/ui_kit/EmptyState'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LatestOnly } from '@/ui_kit/LatestOnly'
import { Loaded } from '@/ui_kit/Loaded'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import type { ActionLogEntry } from '../records'
import { EVERYBODY, MOST_ENTRIES, useActionLog } from './journalData'
import './journal.css'

export default function ActionLogSection() {
  // Holds an actor's id as a string, or `EVERYBODY`.
  const [filter, setFilter] = useState(EVERYBODY)
  const log = useActionLog(filter)
  // Ids become strings to share one type with `EVERYBODY`; `useActionLog` turns them back, so 7 is
  // `'7'` here and 7 in the request. Before the first answer the list is empty.
  const actors = (log.data?.actors ?? []).map(
    ({ id, name, owner }) => [String(id), owner ? `${name} (власник)` : name] as const,
  )
  // The filter appears from two actors up, as one person leaves nothing to choose. The warning
  // needs both an error and data, as after a failed refresh, so the older entries stay readable
  // under it. A first read that fails has no data and is left to `Loaded`.
  return (
    <div className="settings-stack">
      <p className="settings-quiet">
        Хто і що змінював — залишки, ціни, статуси, товари, замовлення. Видно дії всіх співробітників акаунта.
      </p>
      {actors.length > 1 && (
        <div className="journal-filter">
          <GlassSeg
            size="sm"
            ariaLabel="Чиї дії"
            options={[[EVERYBODY, 'Усі'], ...actors]}
            value={actors.some(([id]) => id === filter) ? filter : EVERYBODY}
            onChange={setFilter}
          />
        </div>
      )}
      {log.error && log.data && (
        <ReadProblem tone="warning" onRetry={log.mutate}>
          Не вдалося оновити журнал.
        </ReadProblem>
      )}
      <Loaded
        read={log}
        isEmpty={({ items }) => items.length === 0}
        empty={<EmptyState icon={History} title="Поки немає записів. Дії з'являтимуться тут автоматично." />}
      >
        {({ items }) => (
          <>
            <ul className="settings-items">
              {items.map((entry) => (
                <Entry key={entry.id} {...entry} />
              ))}
            </ul>
            <LatestOnly count={items.length} most={MOST_ENTRIES} />
          </>
        )}
      </Loaded>
    </div>
  )
}

function Entry({ entity, summary, actor, ts }: ActionLogEntry) {
  return (
    <li className="settings-item journal-entry" data-entity={entity}>
      <span className="settings-dot" />
      <div>
        {summary}
        <p className="settings-quiet">
          <b>{actor || 'Невідомо'}</b> · {formatDayTime(ts)}
        </p>
      </div>
    </li>
  )
}
