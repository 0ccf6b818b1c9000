import { type KeyboardEvent, type ReactNode, useState } from 'react'
import type { Otherwise } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GradientSpinner } from '@/ui_kit/spinners'

/** Long enough to be seen, short enough not to be taken for a state. */
const DONE_MS = 2_000

export interface CardWrite {
  /** The action that runs now. */
  running: string | null
  /** The action that has just succeeded. */
  done: string | null
  error: string | null
  /**
   * Runs one action at a time; a press while it runs does nothing. What `work` throws becomes the error; `otherwise`
   * stands in for a refusal without words. True when it succeeded.
   */
  run: (action: string, work: () => unknown, otherwise?: Otherwise) => Promise<boolean>
  /** Shows an error found before anything was sent; null takes it away. */
  setError: (text: string | null) => void
}

/** What every card of the shop editor does with its buttons: busy, error, and the sign that it worked. */
export function useCardWrite(doneMs = DONE_MS): CardWrite {
  const { write, isBusy, done, error, setError } = useWrite({ doneMs })
  // A card's actions share one key, so that none starts beside another; this is the one that started last.
  const [last, setLast] = useState<string | null>(null)
  const run: CardWrite['run'] = (action, work, otherwise) => {
    const named = () => {
      setLast(action)
      return work()
    }
    return write(named, { otherwise })
  }
  return { running: isBusy ? last : null, done: done === null ? null : last, error, run, setError }
}

interface ActionButtonProps {
  write: CardWrite
  /** Its name in `write`. */
  action: string
  label: ReactNode
  busyLabel?: string
  /** Without it the button does not tell that it worked. */
  doneLabel?: ReactNode
  disabled?: boolean
  look?: 'main' | 'plain' | 'quiet' | 'danger'
  /** Instead of the workspace's own colour. */
  accent?: 'green' | 'purple'
  onPress: () => void
}
/** One button of a card: it tells what its own action does, and rests while any of the card's actions runs. */
export function ActionButton({
  write,
  action,
  label,
  busyLabel = 'Зберігаю…',
  doneLabel,
  disabled = false,
  look = 'main',
  accent,
  onPress,
}: ActionButtonProps) {
  const isBusy = write.running === action
  const isDone = write.done === action && doneLabel !== undefined
  const isMain = look === 'main'
  const asksForPress = isMain && !disabled && !isDone
  return (
    <Button
      size="lg"
      kind={isMain ? undefined : 'ghost'}
      className={`shop-action ${asksForPress ? 'kx-pos-pay' : ''}`}
      data-look={isDone ? 'done' : look}
      data-accent={accent}
      disabled={disabled || write.running !== null}
      onClick={onPress}
    >
      {isBusy && <GradientSpinner size={14} />}
      {isBusy ? busyLabel : isDone ? doneLabel : label}
    </Button>
  )
}

interface SaveRowProps extends Pick<ActionButtonProps, 'write' | 'label' | 'disabled'> {
  onSave: () => void
  children?: ReactNode
}
/** How a card ends that has one thing to save. */
export const SaveRow = ({ write, label, disabled, onSave, children }: SaveRowProps) => (
  <>
    <ErrorNote error={write.error} />
    <div className="shop-actions">
      <ActionButton
        write={write}
        action="save"
        label={label}
        busyLabel="Зберігаю..."
        doneLabel="Збережено ✓"
        disabled={disabled}
        onPress={onSave}
      />
      {children}
    </div>
  </>
)

interface DisconnectButtonProps extends Pick<ActionButtonProps, 'write' | 'label' | 'busyLabel'> {
  question: string
  disconnect: () => Promise<unknown>
}
/** Ends a connection once the question is answered. */
export function DisconnectButton({ write, question, disconnect, ...texts }: DisconnectButtonProps) {
  const press = () => confirm(question) && void write.run('disconnect', disconnect)
  return <ActionButton {...texts} write={write} action="disconnect" look="danger" onPress={press} />
}

/**
 * Enter in a field presses the main button beside it, as in any form. A dialog that lies in the card has its own. In an
 * empty field it presses nothing: some cards forget their stored key when they are saved without one.
 */
export function pressMainButton({ key, target, currentTarget, defaultPrevented, nativeEvent }: KeyboardEvent) {
  if (key !== 'Enter' || defaultPrevented || nativeEvent.isComposing || !(target instanceof HTMLInputElement)) return
  if (!target.value || target.closest('[data-fields], [role="dialog"]') !== currentTarget) return
  const buttons = [...currentTarget.querySelectorAll<HTMLElement>('.shop-action[data-look="main"]')]
  // A part of the card with fields of its own has its own button, which may stand first.
  buttons.find((button) => button.closest('[data-fields]') === currentTarget)?.click()
}
