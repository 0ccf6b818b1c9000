import { Settings2 } from 'lucide-react'
import { useId, useState } from 'react'
import { useChoice } from '@/core/api/useChoices'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { openList } from '@/ui_kit/openList'
import { useCrmStatuses } from '../orderListData'
import { saveOrderCrmStatus } from '../orderWrites'
import './labels.css'

const statusesDialog = loadable(() => import('./CrmStatusesDialog'))

export function CrmStatusSelect({ orderPk, status }: { orderPk: number; status: number | null | undefined }) {
  const { statuses, isKnown, error } = useCrmStatuses()
  const { value: shown, choose } = useChoice(
    `crm-status:${orderPk}`,
    status ?? null,
    (chosen) => saveOrderCrmStatus(orderPk, chosen),
    { notice: 'Внутрішній статус не змінено' },
  )
  const [isEditing, setEditing] = useState(false)
  const id = useId()

  return (
    <div className="olabel">
      <label htmlFor={id}>Внутрішній статус</label>
      <div className="ostatus">
        <select
          id={id}
          className="lg-input"
          value={shown ?? ''}
          onKeyDown={openList}
          onChange={({ target }) => choose(target.value ? Number(target.value) : null)}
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
