import { Truck } from 'lucide-react'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { isBlank, textOrNull } from '../figures'
import { deleteSupplier, saveSupplier, useProductionWrite } from '../productionData'
import type { ProductionSupplierRecord } from '../records'
import { useDraft } from '../useDraft'

interface Props {
  /** None: a new one. */
  supplier?: ProductionSupplierRecord
  onDeleted?: () => void
  onClose: () => void
}
export function ProductionSupplierEditor({ supplier, onDeleted, onClose }: Props) {
  const { draft, bind, isDirty } = useDraft(() => ({
    name: supplier?.name ?? '',
    phone: supplier?.phone ?? '',
    email: supplier?.email ?? '',
    note: supplier?.note ?? '',
  }))
  const { write, isBusy, error, setError } = useProductionWrite()

  function save() {
    const { name, phone, email, note } = draft
    if (isBlank(name)) return setError('Потрібна назва')
    const contacts = { name: name.trim(), phone: textOrNull(phone), email: textOrNull(email), note: textOrNull(note) }
    return write(() => saveSupplier(supplier?.id, contacts))
  }
  async function remove({ id, name }: ProductionSupplierRecord) {
    if (confirm(`Видалити постачальника «${name}»?`) && (await write(() => deleteSupplier(id)))) onDeleted?.()
  }

  return (
    <FormDialog
      icon={Truck}
      title={supplier?.name ?? 'Новий постачальник'}
      maxWidth={480}
      cancelLabel="Закрити"
      busyLabel="…"
      actions={supplier && <DeleteButton disabled={isBusy} onClick={() => remove(supplier)} />}
      {...{ isBusy, isDirty, error, onClose }}
      onSubmit={save}
    >
      <TextField label="Назва" placeholder="ТекстильОпт" {...bind('name')} />
      <FieldRow>
        <TextField label="Телефон" placeholder="380…" inputMode="tel" {...bind('phone')} />
        <TextField label="Email" placeholder="—" inputMode="email" {...bind('email')} />
      </FieldRow>
      <TextField label="Нотатка" placeholder="Умови, мінімалка…" {...bind('note')} />
    </FormDialog>
  )
}
