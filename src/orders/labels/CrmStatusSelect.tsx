import { Settings2 } from 'lucide-react'
import { useId, useState } from 'react'
import { errorText } from '@/core/api'
import { showToast } from '@/core/events'
import { LazyDialog } from '@/core/LazyPart'
import { loadable } from '@/core/loadable'
import { saveOrderCrmStatus, useCrmStatuses } from '../orderData'
import { useSent } from './useSent'
import './labels.css'

const statusesDialog = loadable(() => import('./CrmStatusesDialog'))

export function CrmStatusSelect({ orderPk, status }: { orderPk: number; status: number | null | undefined }) {
  const { statuses, isKnown, error } = useCrmStatuses()
  const [shown, setSent, takeBack] = useSent(status ?? null)
  const [isSaving, setSaving] = useState(false)
  const [isEditing, setEditing] = useState(false)
  const id = useId()

  async function handleChoose(text: string) {
    const chosen = text ? Number(text) : null
    setSaving(true)
    setSent(chosen)
    try {
      await saveOrderCrmStatus(orderPk, chosen)
    } catch (problem) {
      takeBack()
      showToast({ ok: false, title: 'Внутрішній статус не змінено', text: errorText(problem) })
    } finally {
      setSaving(false)
    }
  }
  return (
    <div className="olabel">
      <label htmlFor={id}>Внутрішній статус</label>
      <div className="ostatus">
        <select
          id={id}
          className="lg-input"
          value={shown ?? ''}
          disabled={isSaving}
          onChange={({ target }) => handleChoose(target.value)}
        >
          <option value="">Без статусу</option>
          {!isKnown && shown !== null && (
            <option value={shown}>{error ? 'Не вдалося завантажити статуси' : 'Завантаження…'}</option>
          )}
          {statuses.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
        <button
          type="button"
          className="lg-close"
          title="Налаштувати статуси"
          aria-label="Налаштувати статуси"
          onClick={() => setEditing(true)}
        >
          <Settings2 size={15} aria-hidden="true" />
        </button>
      </div>
      <LazyDialog part={statusesDialog} open={isEditing} onClose={() => setEditing(false)} />
    </div>
  )
}
