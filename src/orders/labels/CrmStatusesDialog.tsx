import { Plus, Tags, Trash2 } from 'lucide-react'
import { type CSSProperties, type FormEvent, useId, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { readProblemText } from '@/core/api/readProblemText'
import { useChoice } from '@/core/api/useChoices'
import { useWrite } from '@/core/api/useWrite'
import { leftAfterSending } from '@/core/draftText'
import { showToast } from '@/core/events'
import { TAB, useUnsaved } from '@/core/unsaved'
import { useKeptText } from '@/core/useKeptText'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { CRM_STATUS_COLORS, type CrmStatusColor, type CrmStatusRecord } from '../order'
import { addCrmStatus, countWithCrmStatus, deleteCrmStatus, saveCrmStatus } from '../orderData'
import { useCrmStatuses } from '../orderListData'
import './CrmStatusesDialog.css'

interface Props {
  open: boolean
  onClose: () => void
}

/** The seller's own statuses: their names and colours. */
export default function CrmStatusesDialog({ open, onClose }: Props) {
  return (
    <ThemedPortal>
      <LiquidGlassModal open={open} onClose={onClose} maxWidth={460}>
        <LGHeader
          icon={Tags}
          title="Внутрішні статуси"
          subtitle="Для вашої команди: на Prom і Розетку не передаються"
          onClose={onClose}
        />
        <StatusList />
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

type NewStatus = Omit<CrmStatusRecord, 'id'>
const BLANK: NewStatus = { name: '', color: 'blue' }

function StatusList() {
  const [fresh, setFresh] = useKeptText('new-crm-status', BLANK, ({ name }) => name !== '')
  const { statuses, isKnown, error, mutate } = useCrmStatuses()
  const [problem, setProblem] = useState('')
  const [isAdding, setAdding] = useState(false)
  const list = useRef<HTMLDivElement>(null)
  // The question has to wait until its orders are counted, and comes once.
  const deleting = useWrite()

  /** False when it failed; the reason then stands under the form. A name is also saved as the dialog closes. */
  async function attempt(change: Promise<unknown>) {
    setProblem('')
    try {
      await change
      return true
    } catch (failure) {
      const text = errorText(failure)
      // The dialog is gone, or on its way out.
      if (!list.current || list.current.closest('[inert]'))
        showToast({ ok: false, title: 'Внутрішні статуси не змінено', text })
      else setProblem(text)
      return false
    }
  }
  async function handleAdd(event: FormEvent) {
    event.preventDefault()
    setAdding(true)
    if (await attempt(addCrmStatus(fresh.name, fresh.color)))
      // The next one may have been begun behind it.
      setFresh((now) => ({ ...now, name: leftAfterSending(now.name, fresh.name.trim()) }))
    setAdding(false)
  }
  async function handleDelete(status: CrmStatusRecord) {
    const count = await countWithCrmStatus(status.id).catch(() => undefined)
    const lost =
      count === undefined
        ? 'Із замовлень він теж зникне.'
        : count > 0
          ? `У всієї команди він зникне й із замовлень: ${count}.`
          : 'Його не має жодне замовлення.'
    if (window.confirm(`Видалити статус «${status.name}»? ${lost}`)) await attempt(deleteCrmStatus(status.id))
  }

  return (
    <div ref={list} className="ocrm">
      {!isKnown && !error && <p>Завантаження…</p>}
      {!isKnown && error && (
        <ReadProblem onRetry={mutate}>Не вдалося завантажити статуси: {readProblemText(error)}</ReadProblem>
      )}
      {isKnown && statuses.length === 0 && <p>Ще немає статусів. Додайте перший, наприклад «Очікує оплату».</p>}
      {statuses.length > 0 && (
        <div className="ocrm-row ocrm-caption" aria-hidden="true">
          <span>Колір</span>
          <span>Назва</span>
        </div>
      )}
      {statuses.map((status) => (
        <StatusRow
          key={status.id}
          status={status}
          onChange={(change) => attempt(saveCrmStatus(status.id, change))}
          onDelete={() => deleting.write(() => handleDelete(status), { key: status.id })}
        />
      ))}
      <form className="ocrm-row ocrm-new" data-kept onSubmit={handleAdd}>
        <CrmColorPicker color={fresh.color} onChange={(color) => setFresh((now) => ({ ...now, color }))} />
        <input
          className="kx-input"
          placeholder="Новий статус"
          aria-label="Новий статус"
          maxLength={48}
          value={fresh.name}
          onChange={({ target }) => setFresh((now) => ({ ...now, name: target.value }))}
        />
        <button
          type="submit"
          className="kx-send"
          title="Додати"
          aria-label="Додати статус"
          disabled={!fresh.name.trim() || isAdding}
        >
          <Plus size={16} aria-hidden="true" />
        </button>
      </form>
      <ErrorNote error={problem} />
    </div>
  )
}

interface RowProps {
  status: CrmStatusRecord
  /** False when it wasn't saved. */
  onChange: (change: { name: string } | { color: CrmStatusColor }) => Promise<boolean>
  onDelete: () => void
}
function StatusRow({ status, onChange, onDelete }: RowProps) {
  const color = useChoice(`crm-status-color:${status.id}`, status.color, (picked) => onChange({ color: picked }))
  const [typed, setTyped] = useState<string>()
  useUnsaved(typed !== undefined && typed !== status.name, TAB)
  const [isRefused, setRefused] = useState(false)

  async function handleLeave() {
    const name = typed?.trim()
    // A refused name stays in the field, to be mended; so does what was typed meanwhile.
    const isDone = !name || name === status.name || (await onChange({ name }))
    setRefused(!isDone)
    if (isDone) setTyped((now) => (now === typed ? undefined : now))
  }
  return (
    <div className="ocrm-row">
      <CrmColorPicker color={color.value} onChange={color.choose} />
      <input
        className="kx-input"
        aria-label="Назва статусу"
        data-kept={!isRefused}
        maxLength={48}
        value={typed ?? status.name}
        onChange={({ target }) => setTyped(target.value)}
        onBlur={handleLeave}
        onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
      />
      <button
        type="button"
        className="lg-close"
        title="Видалити"
        aria-label={`Видалити ${status.name}`}
        onClick={onDelete}
      >
        <Trash2 size={14} aria-hidden="true" />
      </button>
    </div>
  )
}

interface ColorProps {
  color: CrmStatusColor
  onChange: (color: CrmStatusColor) => void
}
const COLORS = Object.entries(CRM_STATUS_COLORS) as [CrmStatusColor, { rgb: string; name: string }][]

function CrmColorPicker({ color, onChange }: ColorProps) {
  const group = useId()
  const chosen = color in CRM_STATUS_COLORS ? color : 'gray'
  return (
    <div className="ocrm-colors" role="radiogroup" aria-label="Колір">
      {COLORS.map(([key, { rgb, name }]) => (
        <input
          key={key}
          type="radio"
          name={group}
          checked={key === chosen}
          aria-label={name}
          title={name}
          style={{ '--swatch': rgb } as CSSProperties}
          onChange={() => onChange(key)}
        />
      ))}
    </div>
  )
}
