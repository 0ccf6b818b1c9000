import { type FormEvent, type ReactNode, useState } from 'react'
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
