import { Plus, Tags, Trash2 } from 'lucide-react'
import { type CSSProperties, type FormEvent, useState } from 'react'
import { errorText } from '@/core/api'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { CRM_STATUS_COLORS, type CrmStatusColor, type CrmStatusRecord } from '../order'
import { addCrmStatus, deleteCrmStatus, saveCrmStatus, useCrmStatuses } from '../orderData'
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
          subtitle="Лише для вас: на Prom і Розетку не передаються"
          onClose={onClose}
        />
        <StatusList />
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

function StatusList() {
  const { statuses } = useCrmStatuses()
  const [problem, setProblem] = useState('')
  const [name, setName] = useState('')
  const [color, setColor] = useState<CrmStatusColor>('blue')
  const [isAdding, setAdding] = useState(false)

  /** False when it failed; the reason then stands under the form. */
  async function attempt(change: Promise<unknown>) {
    setProblem('')
    try {
      await change
      return true
    } catch (failure) {
      setProblem(errorText(failure))
      return false
    }
  }
  async function handleAdd(event: FormEvent) {
    event.preventDefault()
    setAdding(true)
    if (await attempt(addCrmStatus(name, color))) setName('')
    setAdding(false)
  }
  function handleDelete(status: CrmStatusRecord) {
    if (window.confirm(`Видалити статус «${status.name}»? Із замовлень він теж зникне.`))
      void attempt(deleteCrmStatus(status.id))
  }

  return (
    <div className="ocrm">
      {statuses.length === 0 && <p>Ще немає статусів. Додайте перший, наприклад «Очікує оплату».</p>}
      {statuses.length > 0 && (
        <div className="ocrm-row ocrm-caption" aria-hidden="true">
          <span>Колір</span>
          <span>Назва</span>
        </div>
      )}
      {statuses.map((status) => (
        <div key={status.id} className="ocrm-row">
          <CrmColorPicker
            color={status.color}
            onChange={(picked) => attempt(saveCrmStatus(status.id, { color: picked }))}
          />
          <NameField status={status} onRename={(changed) => attempt(saveCrmStatus(status.id, { name: changed }))} />
          <button
            type="button"
            className="lg-close"
            title="Видалити"
            aria-label={`Видалити ${status.name}`}
            onClick={() => handleDelete(status)}
          >
            <Trash2 size={14} aria-hidden="true" />
          </button>
        </div>
      ))}
      <form className="ocrm-row ocrm-new" onSubmit={handleAdd}>
        <CrmColorPicker color={color} onChange={setColor} />
        <input
          className="kx-input"
          placeholder="Новий статус"
          aria-label="Новий статус"
          maxLength={48}
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
        <button
          type="submit"
          className="kx-send"
          title="Додати"
          aria-label="Додати статус"
          disabled={!name.trim() || isAdding}
        >
          <Plus size={16} aria-hidden="true" />
        </button>
      </form>
      {problem && (
        <p className="ocrm-problem" role="alert">
          {problem}
        </p>
      )}
    </div>
  )
}

interface NameProps {
  status: CrmStatusRecord
  onRename: (name: string) => Promise<boolean>
}
function NameField({ status, onRename }: NameProps) {
  const [typed, setTyped] = useState<string>()

  async function handleLeave() {
    const name = typed?.trim()
    // A refused name stays in the field, to be mended.
    if (!name || name === status.name || (await onRename(name))) setTyped(undefined)
  }
  return (
    <input
      className="kx-input"
      aria-label="Назва статусу"
      maxLength={48}
      value={typed ?? status.name}
      onChange={({ target }) => setTyped(target.value)}
      onBlur={handleLeave}
    />
  )
}

interface ColorProps {
  color: CrmStatusColor
  onChange: (color: CrmStatusColor) => void
}
const COLORS = Object.entries(CRM_STATUS_COLORS) as [CrmStatusColor, { rgb: string; name: string }][]

function CrmColorPicker({ color, onChange }: ColorProps) {
  return (
    <div className="ocrm-colors" role="radiogroup" aria-label="Колір">
      {COLORS.map(([key, { rgb, name }]) => (
        // biome-ignore lint/a11y/useSemanticElements: a native radio can't be drawn as a swatch
        <button
          key={key}
          type="button"
          role="radio"
          aria-checked={key === color}
          aria-label={name}
          title={name}
          style={{ '--swatch': rgb } as CSSProperties}
          onClick={() => {
            if (key !== color) onChange(key)
          }}
        />
      ))}
    </div>
  )
}
