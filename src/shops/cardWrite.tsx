import { AlertCircle } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { errorText } from '@/core/api'
import { GradientSpinner } from '@/ui_kit/spinners'

type Otherwise = Parameters<typeof errorText>[1]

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
  const [running, setRunning] = useState<string | null>(null)
  const [done, setDone] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  const isRunning = useRef(false)

  useEffect(() => {
    if (!done) return
    const timer = setTimeout(() => setDone(null), doneMs)
    return () => clearTimeout(timer)
  }, [done, doneMs])

  const run: CardWrite['run'] = async (action, work, otherwise) => {
    if (isRunning.current) return false
    isRunning.current = true
    setRunning(action)
    setDone(null)
    setError(null)
    try {
      await work()
      setDone(action)
      return true
    } catch (problem) {
      setError(errorText(problem, otherwise))
      return false
    } finally {
      isRunning.current = false
      setRunning(null)
    }
  }
  return { running, done, error, run, setError }
}

/**
 * For choices that are saved as they are made: they are never locked, so several saves may be on their way. Only the
 * failure of the last one shows, and takes its choice back.
 */
export function useLiveSave(otherwise?: Otherwise) {
  const [running, setRunning] = useState(0)
  const [error, setError] = useState<string | null>(null)
  const latest = useRef(0)

  const run = async (work: () => Promise<unknown>, takeBack?: () => void) => {
    const turn = ++latest.current
    setRunning((count) => count + 1)
    setError(null)
    try {
      await work()
    } catch (problem) {
      if (turn !== latest.current) return
      takeBack?.()
      setError(errorText(problem, otherwise))
    } finally {
      setRunning((count) => count - 1)
    }
  }
  return { isRunning: running > 0, error, run }
}

/** Such a choice with its value: what was saved last comes back when the server refuses. */
export function useLiveValue<T>(stored: T, save: (value: T) => Promise<unknown>, otherwise?: Otherwise) {
  const [value, setValue] = useState(stored)
  const saved = useRef(stored)
  const { run, ...state } = useLiveSave(otherwise)
  const choose = (next: T) => {
    setValue(next)
    void run(
      async () => {
        await save(next)
        saved.current = next
      },
      () => setValue(saved.current),
    )
  }
  return { ...state, value, choose }
}

export function CardError({ text }: { text: string | null }) {
  if (!text) return null
  return (
    <p className="shop-card-error" role="alert">
      <AlertCircle size={15} strokeWidth={2} />
      <span>{text}</span>
    </p>
  )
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
    <button
      type="button"
      className={`lg-btn shop-action ${asksForPress ? 'kx-pos-pay' : isMain ? '' : 'ghost'}`}
      data-look={isDone ? 'done' : look}
      data-accent={accent}
      disabled={disabled || write.running !== null}
      onClick={onPress}
    >
      {isBusy && <GradientSpinner size={14} />}
      {isBusy ? busyLabel : isDone ? doneLabel : label}
    </button>
  )
}

/** How a card ends that has one thing to save. */
export const SaveRow = ({ write, label, onSave }: { write: CardWrite; label: string; onSave: () => void }) => (
  <>
    <CardError text={write.error} />
    <div className="shop-actions">
      <ActionButton
        write={write}
        action="save"
        label={label}
        busyLabel="Зберігаю..."
        doneLabel="Збережено ✓"
        onPress={onSave}
      />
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

/** Enter in a field presses the main button beside it, as in any form. A dialog that lies in the card has its own. */
export function pressMainButton({ key, target, currentTarget, defaultPrevented, nativeEvent }: KeyboardEvent) {
  if (key !== 'Enter' || defaultPrevented || nativeEvent.isComposing || !(target instanceof HTMLInputElement)) return
  if (target.closest('[data-fields], [role="dialog"]') !== currentTarget) return
  currentTarget.querySelector<HTMLElement>('.shop-action[data-look="main"]')?.click()
}
