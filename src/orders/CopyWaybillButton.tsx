import { Check, Copy } from 'lucide-react'
import { useEffect, useState } from 'react'
import { copyText } from '@/core/clipboard'
import './OrderCells.css'

interface Props {
  ttn: string
  iconOnly?: boolean
}
export function CopyWaybillButton({ ttn, iconOnly = false }: Props) {
  const [isCopied, setCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), 1500)
    return () => clearTimeout(timer)
  }, [isCopied])
  const Icon = isCopied ? Check : Copy
  return (
    <button
      type="button"
      className="oc-copy"
      data-copied={isCopied || undefined}
      title="Скопіювати номер ТТН"
      aria-label={iconOnly ? 'Скопіювати номер ТТН' : undefined}
      onClick={async (event) => {
        event.stopPropagation()
        if (await copyText(ttn)) setCopied(true)
      }}
    >
      {!iconOnly && `ТТН ${ttn}`}
      <Icon size={13} aria-hidden="true" />
    </button>
  )
}
