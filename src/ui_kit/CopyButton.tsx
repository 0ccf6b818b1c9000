/*
 * A button that copies a text and for a while shows that it did. `useCopied` does the copying and
 * holds the state; that state switches which of the two stacked labels is exposed to screen
 * readers, and sets `data-copied` on the button.
 */
import { Check, Copy } from 'lucide-react'
import { pickLang } from '@/core/lang'
import { Button } from './Button'
import { useCopied } from './useCopied'
import './CopyButton.css'

export interface CopyButtonProps {
  text: string
  label?: string
  copiedLabel?: string
  /** How long it says so. */
  copiedMs?: number
  onCopy?: () => void
}

export function CopyButton({
  text,
  label = pickLang('Копіювати', 'Copy'),
  copiedLabel = pickLang('Скопійовано', 'Copied'),
  copiedMs = 2000,
  onCopy,
}: CopyButtonProps) {
  const { isCopied, copy } = useCopied(copiedMs)
  return (
    <Button
      className="kx-copy"
      data-copied={isCopied || undefined}
      onClick={async () => {
        // `onCopy` waits for the result and is called only when `copy` answers that it worked.
        if (await copy(text)) onCopy?.()
      }}
    >
      {/* Both texts keep their place, so the button never changes its width. */}
      <span className="kx-copy-text" aria-live="polite">
        <span aria-hidden={isCopied}>
          <Copy size={14} />
          {label}
        </span>
        <span aria-hidden={!isCopied}>
          <Check size={14} />
          {copiedLabel}
        </span>
      </span>
    </Button>
  )
}
