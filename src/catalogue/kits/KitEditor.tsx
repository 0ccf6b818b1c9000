/*
 * Edits the components of a kit, or composes a new one. The rows live in local state as typed text
 * and become numbers only on saving, when they are checked first. A new kit is posted as it is; an
 * existing one goes through saveForm, which gets the quantities from the opening and the typed
 * ones, together with a way to read the kit anew. The parent hears of each typed change and gets
 * the final text.
 */
import { Plus, X } from 'lucide-react'
import { useRef, useState } from 'react'
import { fieldsOrStatus } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { unnamedProblem } from '@/stock/keyedRows'
import { SellableSkuPicker } from '@/stock/SellableSkuPicker'
import { onlyDigits } from '@/stock/typed'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { IconButton } from '@/ui_kit/IconButton'
import { saveForm } from '@/ui_kit/saveForm'
import { useResting } from '@/ui_kit/useResting'
import { type KitComponent, MOST_COMPONENTS, type ProductKitRecord } from '../productKit'
import {
  type ComponentRow,
  componentsOf,
  isNamedTwice,
  kitComponents,
  kitProblem,
  quantitiesOf,
  savedKitText,
} from './kitForm'
import { addKit, changeKit, kitParts } from './kitsData'

interface Props {
  /** None for a new one. */
  kit?: ProductKitRecord
  /** Heard at every change: it must not be lost unasked. */
  onChange: () => void
  onCancel: () => void
  /** Told what has become of it. */
  onSaved: (text: string) => void
}

/**
 * Both emptyRow and the check in handleSave use these values, so a new default quantity has to be
 * changed here for both.
 */
const BLANK_ROW = { sku: '', qty: '1' }
const emptyRow = (id: number): ComponentRow => ({ id, ...BLANK_ROW })
/**
 * An existing kit takes its row ids from the positions; a new one starts with two empty rows.
 */
const startRows = (kit?: ProductKitRecord) =>
  kit?.components.map(({ sku, qty }, id) => ({ id, sku, qty: String(qty) })) ?? [emptyRow(0), emptyRow(1)]

export function KitEditor({ kit, onChange, onCancel, onSaved }: Props) {
  // An existing kit shows no field for it, so its article stays as it was and can serve as the key
  // for kitParts and changeKit.
  const [sku, setSku] = useState(kit?.sku ?? '')
  // Has no setter on purpose of staying put: when the kit prop changes under the open editor, this
  // is still what the person started from, and saveForm needs that as its base.
  const [opened] = useState(() => kit?.components ?? [])
  const [rows, setRows] = useState(() => startRows(kit))
  const { write, isBusy, error, setError } = useWrite({ otherwise: fieldsOrStatus })
  const frame = useRef<HTMLElement>(null)
  useResting(frame, isBusy)

  // The id survives the change, so React keeps the same inputs, and the focus, while their texts
  // change.
  const changeRow = (id: number, change: Partial<ComponentRow>) =>
    setRows((before) => before.map((row) => (row.id === id ? { ...row, ...change } : row)))
  // One above the highest id, not the number of rows: after removing 1 from 0, 1, 2 the length is
  // 2, an id that is still taken.
  const addRow = () => setRows([...rows, emptyRow(Math.max(...rows.map(({ id }) => id)) + 1)])

  function removeRow(row: ComponentRow) {
    setRows(rows.filter((other) => other !== row))
    // A click on the button fires no input event, so the section's onInput would miss the removal.
    onChange()
  }

  async function save(typed: KitComponent[]) {
    if (!kit) return addKit({ sku: sku.trim(), components: typed })
    const change = (components: KitComponent[]) => changeKit({ sku, components })
    // Quantities are keyed by article: A × 1 and A × 2 would collapse into A × 2. Such a list goes
    // to the server as typed, without saveForm.
    if (isNamedTwice(typed)) return change(typed)
    const form = { opened: quantitiesOf(opened), typed: quantitiesOf(typed), names: {} }
    // componentsOf turns the resulting quantities back into a list in the typed order: rows B, A
    // and parts A, B, C give B, A, C.
    return (await saveForm(kitParts(sku), form, (parts) => change(componentsOf(parts, typed)))).answer
  }

  function handleSave() {
    const components = kitComponents(rows)
    // kitComponents has already dropped rows without an article, so the second check takes the raw
    // rows. An empty quantity parses to NaN, which fails the range check in kitProblem.
    const problem = kitProblem(sku, components) ?? unnamedProblem(rows, BLANK_ROW)
    // Without synced figures in the answer, the text says only that the kit is saved.
    if (problem) setError(problem)
    else void write(() => save(components), { onDone: (saved) => onSaved(savedKitText(sku.trim(), saved?.synced)) })
  }

  const title = kit ? `Комплект ${kit.sku.toUpperCase()}` : 'Новий комплект'
  return (
    <section
      ref={frame}
      className="lg-section kit-editor"
      aria-label={title}
      onInput={onChange}
      onKeyDown={enterGoesOn}
    >
      <h3>{title}</h3>
      {!kit && (
        <div className="kx-field">
          <span className="lg-label lg-label--soft">Артикул комплекту (як на картці комплекту на майданчику)</span>
          <SellableSkuPicker placeholder="Напр. КОСТЮМ-1" autoFocus value={sku} onChange={setSku} />
        </div>
      )}
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Складові — товари зі Складу і скільки їх у одному комплекті</span>
        {rows.map((row) => (
          <div key={row.id} className="kit-row">
            <SellableSkuPicker
              placeholder="Артикул складової"
              value={row.sku}
              onChange={(typed) => changeRow(row.id, { sku: typed })}
            />
            ×
            <input
              className="lg-input"
              inputMode="numeric"
              aria-label="Кількість"
              value={row.qty}
              onChange={({ target }) => changeRow(row.id, { qty: onlyDigits(target.value) })}
            />
            <IconButton
              icon={X}
              title="Прибрати складову"
              disabled={rows.length === 1}
              onClick={() => removeRow(row)}
            />
          </div>
        ))}
      </div>
      {rows.length < MOST_COMPONENTS && (
        <Button icon={Plus} onClick={addRow}>
          Додати складову
        </Button>
      )}
      {!kit && (
        <p className="kx-hint">
          Після збереження залишок комплекту в Складі й на майданчиках стане рівним тому, скільки комплектів можна
          зібрати зі складових. Окремий залишок комплекту більше не ведеться.
        </p>
      )}
      <ErrorNote error={error} />
      <footer>
        <Button size="lg" disabled={isBusy} onClick={onCancel}>
          Скасувати
        </Button>
        <Button size="lg" kind="primary" isBusy={isBusy} busyLabel="Зберігаю…" onClick={handleSave}>
          Зберегти
        </Button>
      </footer>
    </section>
  )
}
