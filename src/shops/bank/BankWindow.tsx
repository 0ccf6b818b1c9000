import { type ReactNode, useState } from 'react'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { DialogOver } from '../DialogOver'
import './bank.css'

interface Props {
  title: string
  subtitle?: string
  /** What stands at the end of the title's line. */
  side?: ReactNode
  maxWidth: number
  onClose: () => void
  children: (close: () => void) => ReactNode
}

/** The closing movement. */
const CLOSE_MS = 220

/** A window over whatever is open; closing it leaves the one beneath as it was. */
export function BankWindow({ title, subtitle, side, maxWidth, onClose, children }: Props) {
  const [isOpen, setOpen] = useState(true)
  const close = () => {
    setOpen(false)
    setTimeout(onClose, CLOSE_MS)
  }
  return (
    <ThemedPortal>
      <DialogOver onClose={close}>
        <div className="bank-window">
          <LiquidGlassModal open={isOpen} onClose={close} maxWidth={maxWidth} zIndex={1400}>
            <LGHeader title={title} subtitle={subtitle} onClose={close} closeLabel="Закрити">
              {side}
            </LGHeader>
            {children(close)}
          </LiquidGlassModal>
        </div>
      </DialogOver>
    </ThemedPortal>
  )
}

/** A first answer that has not come: on its way, or failed. */
export function BankWaiting({
  text,
  problem,
  onRetry,
}: {
  text: string
  problem?: string | null
  onRetry: () => void
}) {
  if (!problem) return <p className="bank-note">{text}</p>
  return (
    <div className="bank-note" role="alert">
      <p>{problem}</p>
      <button type="button" className="lg-btn" onClick={onRetry}>
        Спробувати ще раз
      </button>
    </div>
  )
}

export const Sum = ({ value, children }: { value: number; children: ReactNode }) => (
  <b className="bank-sum kx-tnum" data-negative={value < 0 || undefined}>
    {children}
  </b>
)
