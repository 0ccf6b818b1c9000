import { type FormEvent, type ReactNode, useRef, useState } from 'react'
import { Button } from './Button'
import { Dialog, DialogFooter, type DialogProps, LeaveButton } from './Dialog'
import { ErrorNote } from './ErrorNote'
import { enterGoesOn } from './enterGoesOn'
import { useResting } from './useResting'

interface FormDialogProps extends Omit<DialogProps, 'children'> {
  /** The button, or Enter in a field. Answering true closes the dialog. */
  onSubmit: () => unknown
  submitLabel?: ReactNode
  busyLabel?: ReactNode
  /** `null` leaves the button out. Only "Скасувати" drops what is typed without a question. */
  cancelLabel?: string | null
  canSubmit?: boolean
  /** What it does can't be undone. */
  isDanger?: boolean
  /** Money, goods or what buyers see: only the button sends it. Enter goes on to the next field. */
  isFinal?: boolean
  /** It may be closed while busy: the write tells its outcome elsewhere too. */
  isLeavable?: boolean
  /** A failure or its text. */
  error?: unknown
  /** Further buttons, at the foot's other end. */
  actions?: ReactNode
  children?: ReactNode
}

const CANCEL = 'Скасувати'

/** Fields, what went wrong, and two buttons. Mount it while it is open. */
export function FormDialog({
  onSubmit,
  submitLabel = 'Зберегти',
  busyLabel = 'Зберігаю…',
  cancelLabel = CANCEL,
  canSubmit = true,
  isDanger = false,
  isFinal = false,
  isLeavable = false,
  error,
  actions,
  children,
  ...dialog
}: FormDialogProps) {
  const form = useRef<HTMLFormElement>(null)
  const [isSubmitting, setSubmitting] = useState(false)
  const [attempt, setAttempt] = useState(0)
  const isBusy = dialog.isBusy || isSubmitting
  useResting(form, isBusy && isLeavable, '.lg-body')

  async function handleSubmit(event: FormEvent, close: () => void) {
    // React passes a submit on through portals: a form opened from another one must not send that one too.
    event.stopPropagation()
    if (event.target !== form.current) return
    event.preventDefault()
    if (isBusy || !canSubmit) return
    // A number that can't be read would go out as nothing, or as 0.
    const unreadable = form.current.querySelector<HTMLElement>('[data-unreadable]')
    if (unreadable) return unreadable.focus()
    setSubmitting(true)
    setAttempt(attempt + 1)
    try {
      if ((await onSubmit()) === true) close()
    } finally {
      setSubmitting(false)
    }
  }

  return (
    <Dialog {...dialog} isBusy={isBusy && !isLeavable}>
      {(close) => (
        // What was sent is on its way, and its outcome is told elsewhere.
        <form
          ref={form}
          data-kept={isBusy && isLeavable}
          className="kx-dialog-form"
          noValidate
          onSubmit={(event) => handleSubmit(event, close)}
          onKeyDown={isFinal ? enterGoesOn : undefined}
        >
          <div className="lg-body">
            {children}
            {/* The same refusal is shown again, too: its note may be out of sight by now. */}
            <ErrorNote key={attempt} error={error} />
          </div>
          <DialogFooter>
            {actions && <div className="kx-dialog-aside">{actions}</div>}
            {cancelLabel && (
              <LeaveButton isDropping={cancelLabel === CANCEL} disabled={isBusy} onLeave={close}>
                {cancelLabel}
              </LeaveButton>
            )}
            <Button
              type="submit"
              size="lg"
              kind={isDanger ? 'danger' : 'primary'}
              isBusy={isBusy}
              busyLabel={busyLabel}
              disabled={!canSubmit}
            >
              {submitLabel}
            </Button>
          </DialogFooter>
        </form>
      )}
    </Dialog>
  )
}
