import { Pencil } from 'lucide-react'
import { type FormEvent, type ReactNode, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { DialogFooter } from '@/ui_kit/Dialog'

/** The edit mode of a dialog that otherwise shows its record; it is closed without a question until something is typed. */
export function useEditing() {
  const [state, setState] = useState<'off' | 'untouched' | 'typed'>('off')
  return {
    isEditing: state !== 'off',
    begin: () => setState('untouched'),
    noteTyping: () => setState('typed'),
    end: () => setState('off'),
    isDirty: state === 'typed',
  }
}

interface ViewFooterProps {
  onEdit: () => void
  onClose: () => void
  /** Stands before the two buttons. */
  children?: ReactNode
}
/** The foot of the same dialog while it shows its record. */
export const ViewFooter = ({ onEdit, onClose, children }: ViewFooterProps) => (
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

interface Props {
  canSave: boolean
  isBusy: boolean
  onType: () => void
  onSave: () => void
  onCancel: () => void
  children: ReactNode
}

export function EditForm({ canSave, isBusy, onType, onSave, onCancel, children }: Props) {
  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (canSave) onSave()
  }
  return (
    <form className="kx-dialog-form" noValidate onInput={onType} onSubmit={handleSubmit}>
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
