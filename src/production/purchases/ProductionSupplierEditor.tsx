/*
 * Form dialog for a supplier's contacts, used both to add a new supplier and to change an existing
 * one. Contacts are turned into plain strings for the fields and back into a request body when
 * saving. A new supplier is sent whole, while an existing one goes through saveForm with the
 * opened and the typed values. Deletion is offered only for an existing supplier and with the
 * right to edit stock.
 */
import { Truck } from 'lucide-react'
import { canDo } from '@/core/rights'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { saveForm } from '@/ui_kit/saveForm'
import { isBlank, textOrNull } from '../figures'
import { addSupplier, deleteSupplier, saveSupplier, supplierAt, useProductionWrite } from '../productionData'
import type { ProductionSupplierRecord, SupplierContacts } from '../records'
import { useDraft } from '../useDraft'

/**
 * Missing and null contacts become empty strings, so the fields hold text from the start. The same
 * function shapes the stored record when saving, so the opened, typed and stored values are
 * compared in one form.
 */
const contactsOf = (supplier?: Partial<SupplierContacts>) => ({
  name: supplier?.name ?? '',
  phone: supplier?.phone ?? '',
  email: supplier?.email ?? '',
  note: supplier?.note ?? '',
})
const bodyOf = ({ name, phone, email, note }: ReturnType<typeof contactsOf>): SupplierContacts => ({
  name: name.trim(),
  phone: textOrNull(phone),
  email: textOrNull(email),
  note: textOrNull(note),
})
/**
 * Field labels handed to saveForm. The keys must match those of contactsOf.
 */
const NAMES = { name: 'Назва', phone: 'Телефон', email: 'Email', note: 'Нотатка' }

interface Props {
  /** None: a new one. */
  supplier?: ProductionSupplierRecord
  /**
   * Separate from onClose because the supplier card treats them differently: closing returns to
   * the card, deletion closes the card too.
   */
  onDeleted?: () => void
  onClose: () => void
}
export function ProductionSupplierEditor({ supplier, onDeleted, onClose }: Props) {
  const { draft, first, bind, isDirty } = useDraft(() => contactsOf(supplier))
  const { write, isBusy, error, setError } = useProductionWrite()

  function save() {
    if (isBlank(draft.name)) return setError('Потрібна назва')
    if (!supplier) return write(() => addSupplier(bodyOf(draft)))
    const form = { opened: first, typed: draft, names: NAMES }
    // The body is built from the form that saveForm hands back, not from draft. Using draft here
    // would ignore whatever saveForm has settled.
    return write(() =>
      saveForm(supplierAt(supplier.id, contactsOf), form, (whole) => saveSupplier(supplier.id, bodyOf(whole))),
    )
  }
  async function remove({ id, name }: ProductionSupplierRecord) {
    // The steps short-circuit: a refused confirmation sends nothing, and onDeleted runs only when
    // the write reports success, so a failed deletion leaves the editor open with its error.
    if (confirm(`Видалити постачальника «${name}»?`) && (await write(() => deleteSupplier(id)))) onDeleted?.()
  }

  return (
    <FormDialog
      icon={Truck}
      title={supplier?.name ?? 'Новий постачальник'}
      maxWidth={480}
      cancelLabel="Закрити"
      busyLabel="…"
      actions={supplier && canDo('stock_edit') && <DeleteButton disabled={isBusy} onClick={() => remove(supplier)} />}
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
