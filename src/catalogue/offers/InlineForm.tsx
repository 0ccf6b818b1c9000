import { Check } from 'lucide-react'
import { useState } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { IconButton } from '@/ui_kit/IconButton'

interface Props {
  label: string
  placeholder: string
  inputMode?: 'decimal'
  firstText: string
  onSubmit: (text: string) => void
  onCancel: () => void
}

/** One value, typed in its cell. */
export function InlineForm({ label, firstText, onSubmit, onCancel, ...input }: Props) {
  const [text, setText] = useState(firstText)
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
        onChange={({ target }) => setText(target.value)}
        onKeyDown={({ key }) => key === 'Escape' && onCancel()}
      />
      <IconButton type="submit" icon={Check} title="Зберегти" />
    </form>
  )
}
