import { Check } from 'lucide-react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { IconButton } from '@/ui_kit/IconButton'

interface Props {
  label: string
  placeholder: string
  inputMode?: 'decimal'
  text: string
  /** Typed before, and kept: it is written on. */
  isTyped: boolean
  onText: (text: string) => void
  onSubmit: (text: string) => void
  onCancel: () => void
}

/** One value, typed in its cell. */
export function InlineForm({ label, text, isTyped, onText, onSubmit, onCancel, ...input }: Props) {
  return (
    <form
      className="offer-inline offer-form"
      onSubmit={(event) => {
        event.preventDefault()
        onSubmit(text.trim())
      }}
    >
      <input
        {...input}
        className="kx-input"
        aria-label={label}
        // biome-ignore lint/a11y/noAutofocus: it has just been asked for
        autoFocus={!NO_AUTO_KEYBOARD}
        value={text}
        data-replaced={!isTyped}
        onChange={({ target }) => onText(target.value)}
        onKeyDown={({ key }) => key === 'Escape' && onCancel()}
      />
      <IconButton type="submit" icon={Check} title="Зберегти" />
    </form>
  )
}
