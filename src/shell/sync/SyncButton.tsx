import { Check, RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { useSyncState } from '@/core/sync'
import { useBriefState } from '@/core/useBriefState'
import { useSync, useSyncAge } from './sync'

const DONE_MS = 2_400

export function SyncButton({ compact = false }: { compact?: boolean }) {
  const { isSending, error, run } = useSync()
  const age = useSyncAge()
  const state = useSyncState()
  const isBusy = isSending || state?.is_syncing === true
  const isDone = useJustEnded(isBusy) && !error
  const look = isBusy ? 'busy' : isDone ? 'done' : 'idle'
  const title = {
    busy: 'Триває синхронізація…',
    done: 'Синхронізовано',
    idle: `Останній синк: ${age || '—'}`,
  }[look]
  return (
    <button
      type="button"
      className="sync-button"
      data-look={look}
      data-compact={compact || undefined}
      title={title}
      aria-label={title}
      disabled={isBusy}
      onClick={run}
    >
      <span key={look} className="sync-button-face">
        <span className="sync-button-icon">
          {look === 'done' ? <Check size={14} strokeWidth={2.2} /> : <RefreshCw size={14} strokeWidth={1.9} />}
        </span>
        {!compact && { busy: 'Синк…', done: 'Готово', idle: 'Оновити' }[look]}
      </span>
    </button>
  )
}

/** True for a moment after the work has ended. */
function useJustEnded(isBusy: boolean): boolean {
  const [wasBusy, setWasBusy] = useState(isBusy)
  const [isDone, setDone] = useBriefState(false, DONE_MS)
  if (isBusy !== wasBusy) {
    setWasBusy(isBusy)
    setDone(!isBusy)
  }
  return isDone
}
