import { X } from 'lucide-react'
import { useSync } from './sync'

export default function SyncErrorBanner() {
  const { error, run, forgetError } = useSync()
  if (!error) return null
  return (
    <div className="sync-error" role="alert">
      <p>
        <b>Дані з майданчиків не оновилися.</b> <span>Помилка синку: {error}</span>
      </p>
      <button type="button" onClick={run}>
        Спробувати ще раз
      </button>
      <button type="button" title="Закрити" aria-label="Закрити" onClick={forgetError}>
        <X size={14} />
      </button>
    </div>
  )
}
