import { Check, Copy } from 'lucide-react'
import { useCopied } from '@/ui_kit/useCopied'
import './OrderCells.css'

interface Props {
  ttn: string
  iconOnly?: boolean
}
export function CopyWaybillButton({ ttn, iconOnly = false }: Props) {
  const { isCopied, copy } = useCopied(1500)
  const Icon = isCopied ? Check : Copy
  return (
    <button
      type="button"
      className="oc-copy"
      data-copied={isCopied || undefined}
      title="Скопіювати номер ТТН"
      aria-label={iconOnly ? 'Скопіювати номер ТТН' : undefined}
      onClick={(event) => {
        event.stopPropagation()
        void copy(ttn)
      }}
    >
      {!iconOnly && `ТТН ${ttn}`}
      <Icon size={13} aria-hidden="true" />
    </button>
  )
}
