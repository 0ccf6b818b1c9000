import { SendHorizontal } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react'
import { pickLang } from '@/core/lang'
import { GradientSpinner } from './spinners'
import './Composer.css'

/** Cmd or Ctrl with Enter. */
export const isSendKey = (event: KeyboardEvent) => event.key === 'Enter' && (event.metaKey || event.ctrlKey)
const isBareEnter = (event: KeyboardEvent) => event.key === 'Enter' && !event.shiftKey && !event.nativeEvent.isComposing

interface Props {
  value: string
  onChange: (text: string) => void
  /** Called only while something can be sent. */
  onSend: () => void
  /** The field's name for screen readers. */
  label: string
  placeholder?: string
  /** The field stays open meanwhile. */
  isSending?: boolean
  disabled?: boolean
  /** Where a file alone is a message too. By default: there is a text. */
  hasContent?: boolean
  /** Enter alone sends, Shift with it breaks the line. Cmd or Ctrl with Enter always sends. */
  sendsOnEnter?: boolean
  rows?: number
  /** The field grows with its text up to this, then it scrolls. */
  maxHeight?: number
  maxLength?: number
  fieldRef?: RefObject<HTMLTextAreaElement | null>
  fieldClass?: string
  /** Words beside the button's arrow. */
  sendLabel?: string
  sendTitle?: string
  /** Buttons before the field: the paperclip. */
  children?: ReactNode
}

/** The line in which a message is written: a field that grows, and the button that sends. */
export function Composer({
  value,
  onChange,
  onSend,
  label,
  isSending = false,
  disabled = false,
  hasContent = value.trim() !== '',
  sendsOnEnter = false,
  rows = 1,
  maxHeight = 320,
  fieldRef,
  fieldClass = 'kx-chat-reply',
  sendLabel,
  sendTitle,
  children,
  ...attributes
}: Props) {
  const ownRef = useRef<HTMLTextAreaElement>(null)
  const field = fieldRef ?? ownRef
  const canSend = hasContent && !isSending && !disabled

  useLayoutEffect(() => {
    const area = field.current
    if (!area) return
    area.style.height = ''
    const borders = area.offsetHeight - area.clientHeight
    if (value) area.style.height = `${Math.min(area.scrollHeight + borders, maxHeight)}px`
  }, [field, value, maxHeight])

  function handleKey(event: KeyboardEvent) {
    if (!isSendKey(event) && !(sendsOnEnter && isBareEnter(event))) return
    event.preventDefault()
    if (canSend) onSend()
  }
  function handlePress() {
    onSend()
    // The button is about to be disabled, and would drop the focus.
    field.current?.focus()
  }
  return (
    <div className="kx-composer">
      {children}
      <textarea
        {...attributes}
        ref={field}
        className={`lg-input kx-scroll-thin ${fieldClass}`}
        aria-label={label}
        rows={rows}
        value={value}
        disabled={disabled}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={handleKey}
      />
      <button
        type="button"
        className={isSending ? 'kx-send busy' : 'kx-send'}
        data-worded={sendLabel ? true : undefined}
        aria-label={sendLabel ?? pickLang('Надіслати', 'Send')}
        aria-busy={isSending}
        title={sendTitle}
        disabled={!canSend}
        onClick={handlePress}
      >
        {isSending && !sendLabel ? <GradientSpinner size={16} /> : <SendHorizontal size={16} />}
        {sendLabel && (isSending ? '…' : sendLabel)}
      </button>
    </div>
  )
}
