import { Truck } from 'lucide-react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { overLatest } from '@/ui_kit/ownChanges'
import { isBlank, textOrNull } from '../figures'
import { deleteSupplier, readSupplier, saveSupplier, useProductionWrite } from '../productionData'
import type { ProductionSupplierRecord, SupplierContacts } from '../records'
import { useDraft } from '../useDraft'

const contactsOf = (supplier?: Partial<SupplierContacts>) => ({
  name: supplier?.name ?? '',
  phone: supplier?.phone ?? '',
  email: supplier?.email ?? '',
  note: supplier?.note ?? '',
})
const NAMES = { name: 'Назва', phone: 'Телефон', email: 'Email', note: 'Нотатка' }

interface Props {
  /** None: a new one. */
  supplier?: ProductionSupplierRecord
  onDeleted?: () => void
  onClose: () => void
}
export function ProductionSupplierEditor({ supplier, onDeleted, onClose }: Props) {
  const { draft, first, bind, isDirty } = useDraft(() => contactsOf(supplier))
  const { write, isBusy, error, setError } = useProductionWrite()

  function save() {
    if (isBlank(draft.name)) return setError('Потрібна назва')
    return write(async () => {
      const read = async () => supplier && contactsOf(await readSupplier(supplier.id))
      const form = { opened: first, typed: draft, read, names: NAMES }
      const { name, phone, email, note } = supplier ? (await overLatest(form)).whole : draft
      const contacts = { phone: textOrNull(phone), email: textOrNull(email), note: textOrNull(note) }
      await saveSupplier(supplier?.id, { name: name.trim(), ...contacts })
    })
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
      <TextField label="Назва" placeholder="ТекстильОпт" autoFocus={!supplier && !NO_AUTO_KEYBOARD} {...bind('name')} />
      <FieldRow>
        <TextField label="Телефон" placeholder="380…" inputMode="tel" {...bind('phone')} />
        <TextField label="Email" placeholder="—" inputMode="email" {...bind('email')} />
      </FieldRow>
      <TextField label="Нотатка" placeholder="Умови, мінімалка…" {...bind('note')} />
    </FormDialog>
  )
}
