import { Check, Copy } from 'lucide-react'
import { useEffect, useState } from 'react'
import { copyText } from '@/core/clipboard'
import { pickLang } from '@/core/lang'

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
  const [isCopied, setCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), copiedMs)
    return () => clearTimeout(timer)
  }, [isCopied, copiedMs])
  return (
    <button
      type="button"
      className="kx-btn kx-copy"
      data-copied={isCopied || undefined}
      onClick={async () => {
        if (!(await copyText(text))) return
        setCopied(true)
        onCopy?.()
      }}
    >
      {isCopied ? <Check size={14} /> : <Copy size={14} />}
      {/* Both texts keep their place, so the button never changes its width. */}
      <span className="kx-copy-text" aria-live="polite">
        <span aria-hidden={isCopied}>{label}</span>
        <span aria-hidden={!isCopied}>{copiedLabel}</span>
      </span>
    </button>
  )
}
