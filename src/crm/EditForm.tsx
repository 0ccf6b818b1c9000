import { Pencil } from 'lucide-react'
import { type FormEvent, type ReactNode, useRef } from 'react'
import { Button } from '@/ui_kit/Button'
import { DialogFooter } from '@/ui_kit/Dialog'
import { useResting } from '@/ui_kit/useResting'

interface ViewFooterProps {
  onEdit: () => void
  onClose: () => void
  /** Stands before the two buttons. */
  children?: ReactNode
}
/** The foot of a dialog that shows its record and can turn into a form. */
export function ViewFooter({ onEdit, onClose, children }: ViewFooterProps) {
  return (
    <DialogFooter>
      {children}
      <Button icon={Pencil} size="lg" onClick={onEdit}>
        Редагувати
      </Button>
      <Button size="lg" kind="primary" onClick={onClose}>
        Готово
      </Button>
    </DialogFooter>
  )
}

interface Props {
  canSave: boolean
  isBusy: boolean
  onSave: () => void
  onCancel: () => void
  children: ReactNode
}

export function EditForm({ canSave, isBusy, onSave, onCancel, children }: Props) {
  const form = useRef<HTMLFormElement>(null)
  useResting(form, isBusy, '.lg-body')
  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (canSave && !isBusy) onSave()
  }
  return (
    <form ref={form} className="kx-dialog-form" noValidate onSubmit={handleSubmit}>
      <div className="lg-body">{children}</div>
      <DialogFooter>
        <Button size="lg" disabled={isBusy} onClick={onCancel}>
          Скасувати
        </Button>
        <Button type="submit" size="lg" kind="primary" disabled={isBusy || !canSave}>
          Зберегти
        </Button>
      </DialogFooter>
    </form>
  )
}
