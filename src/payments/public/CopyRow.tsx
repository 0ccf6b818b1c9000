import { Check, Copy } from 'lucide-react'
import { useCopied } from '@/ui_kit/useCopied'

export function CopyRow({ label, value }: { label: string; value: string }) {
  const { isCopied, copy } = useCopied(1_500)
  return (
    <button
      type="button"
      className="pay-copy"
      aria-label={`Копіювати: ${label}`}
      data-copied={isCopied || undefined}
      onClick={() => copy(value)}
    >
      <span>
        <span className="pay-quiet">{label}</span>
        <b>{value}</b>
      </span>
      {isCopied ? <Check size={17} /> : <Copy size={17} />}
    </button>
  )
}
