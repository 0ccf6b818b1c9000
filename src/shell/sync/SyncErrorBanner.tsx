import { X } from 'lucide-react'
import { useSync } from './sync'

export default function SyncErrorBanner() {
  const { error, forgetError } = useSync()
  if (!error) return null
  return (
    <div className="sync-error" role="alert">
      <span>Помилка синку: {error}</span>
      <button type="button" title="Закрити" aria-label="Закрити" onClick={forgetError}>
        <X size={14} />
      </button>
    </div>
  )
}
