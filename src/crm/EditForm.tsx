import type { FormEvent, ReactNode } from 'react'
import { DialogFooter } from '@/ui_kit/Dialog'

interface Props {
  canSave: boolean
  isBusy: boolean
  onSave: () => void
  onCancel: () => void
  children: ReactNode
}

/** The edit mode of a dialog that otherwise shows its record. */
export function EditForm({ canSave, isBusy, onSave, onCancel, children }: Props) {
  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (canSave) onSave()
  }
  return (
    <form className="kx-dialog-form" noValidate onSubmit={handleSubmit}>
      <div className="lg-body">{children}</div>
      <DialogFooter>
        <button type="button" className="lg-btn" disabled={isBusy} onClick={onCancel}>
          Скасувати
        </button>
        <button type="submit" className="lg-btn primary" disabled={isBusy || !canSave}>
          Зберегти
        </button>
      </DialogFooter>
    </form>
  )
}
