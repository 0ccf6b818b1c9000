import { Boxes } from 'lucide-react'
import { useState } from 'react'
import { dotted, parseAmount } from '@/core/format'
import { canDo, canSeeCosts } from '@/core/rights'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { tellWrittenOff } from '@/finance/tellWrittenOff'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { saveForm } from '@/ui_kit/saveForm'
import { decimalOrZero, fieldText, formatQty, formatUahSign, isBlank, textOrNull, wholeOrZero } from './figures'
import { MovementPanel, NO_MOVEMENT } from './materials/MovementPanel'
import {
  createMaterial,
  deleteMaterial,
  materialIn,
  moveMaterial,
  saveMaterial,
  useProductionWrite,
} from './productionData'
import { type MaterialMovement, type MaterialRecord, UNITS } from './records'
import { useDraft } from './useDraft'

const UNIT_OPTIONS = UNITS.map((unit) => [unit, unit] as const)
const startingFigure = (text: string) => (isBlank(text) ? 0 : parseAmount(text))

const draftOf = (material?: MaterialRecord) => ({
  code: material?.code ?? '',
  name: material?.name ?? '',
  unit: material?.unit || 'шт',
  qty: '',
  avg_cost: '',
  reorder_point: material ? fieldText(material.reorder_point) : '',
  shelf_life_days: material ? fieldText(material.shelf_life_days) : '',
  note: material?.note ?? '',
})
const bodyOf = (draft: ReturnType<typeof draftOf>) => ({
  code: draft.code.trim(),
  name: draft.name.trim(),
  unit: draft.unit,
  reorder_point: decimalOrZero(draft.reorder_point),
  shelf_life_days: wholeOrZero(draft.shelf_life_days),
  note: textOrNull(draft.note),
})
const FIELD_NAMES = {
  code: 'Код / артикул',
  name: 'Назва',
  unit: 'Одиниця',
  reorder_point: 'Мін. залишок',
  shelf_life_days: 'Термін придатності, днів',
  note: 'Нотатка',
}

/** Without `material`, for a new one. */
export function MaterialDialog({ material, onClose }: { material?: MaterialRecord; onClose: () => void }) {
  const { draft, first, bind, isDirty } = useDraft(() => draftOf(material))
  const [movement, setMovement] = useState(NO_MOVEMENT)
  const { write, isBusy, error, setError } = useProductionWrite()

  function save() {
    if (isBlank(draft.code) || isBlank(draft.name)) return setError('Потрібні код і назва')
    // The dialog closes when it is saved, and would take a delivery along that was never booked.
    if (!isBlank(movement.quantity))
      return setError('Рух залишку ще не записано: натисніть «Застосувати» або зітріть кількість')
    if (!material) {
      const start = { qty: startingFigure(draft.qty), avg_cost: startingFigure(draft.avg_cost) }
      return write(() => createMaterial({ ...bodyOf(draft), ...start }))
    }
    const record = materialIn(material.id, (now) => bodyOf(draftOf(now)))
    const form = { opened: bodyOf(first), typed: bodyOf(draft), names: FIELD_NAMES }
    return write(() => saveForm(record, form, (body) => saveMaterial(material.id, body)))
  }
  async function remove({ id, name }: MaterialRecord) {
    if (confirm(`Видалити сировину «${name}»?`) && (await write(() => deleteMaterial(id)))) onClose()
  }
  async function move({ id, unit, avg_cost }: MaterialRecord, movement: MaterialMovement | null) {
    if (!movement) return setError('Введи кількість')
    const isMoved = await write(() => moveMaterial(id, movement), { key: 'move' })
    if (isMoved && 'delta' in movement && movement.delta < 0)
      tellWrittenOff(`${formatQty(-movement.delta)} ${unit}`, -movement.delta * avg_cost)
    // Closing would lose what was changed in the fields above.
    if (isMoved && !isDirty) onClose()
    return isMoved
  }

  return (
    <FormDialog
      // The cost of a starting stock can't be mended once it is saved.
      isFinal={!material}
      icon={Boxes}
      title={material?.name ?? 'Нова сировина'}
      subtitle={
        material
          ? dotted(
              `Залишок: ${formatQty(material.qty)} ${material.unit}`,
              canSeeCosts() && `собів ${formatUahSign(material.avg_cost)}`,
            )
          : 'Окремий склад — не маркетплейс-товар'
      }
      cancelLabel="Закрити"
      busyLabel="…"
      actions={material && canDo('stock_edit') && <DeleteButton disabled={isBusy} onClick={() => remove(material)} />}
      {...{ isBusy, isDirty, error, onClose }}
      onSubmit={save}
    >
      <FieldRow>
        <TextField
          label="Код / артикул"
          placeholder="FAB-1"
          isMono
          autoFocus={!material && !NO_AUTO_KEYBOARD}
          {...bind('code')}
        />
        <SelectField label="Одиниця" options={UNIT_OPTIONS} {...bind('unit')} />
      </FieldRow>
      <TextField label="Назва" placeholder="Тканина бавовна" {...bind('name')} />
      {!material && canDo('stock_edit') && (
        <FieldRow>
          <AmountField label="Початковий залишок" placeholder="0" {...bind('qty')} />
          <AmountField label={`Собівартість / ${draft.unit}, ₴`} placeholder="0" {...bind('avg_cost')} />
        </FieldRow>
      )}
      <div className="prod-fields">
        <AmountField label="Мін. залишок (дозамовити)" placeholder="0" {...bind('reorder_point')} />
        <AmountField label="Термін придатн., днів" placeholder="0" inputMode="numeric" {...bind('shelf_life_days')} />
      </div>
      <TextField label="Нотатка" placeholder="Постачальник, колір…" {...bind('note')} />
      {material && canDo('stock_edit') && (
        <MovementPanel
          unit={material.unit}
          isBusy={isBusy}
          typed={movement}
          onType={setMovement}
          onMove={(booked) => move(material, booked)}
        />
      )}
    </FormDialog>
  )
}
