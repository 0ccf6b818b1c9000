import type { ReactNode } from 'react'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { LoadFailed, Loading } from '@/ui_kit/Loaded'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useClosing } from '@/ui_kit/useClosing'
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

/** A window over whatever is open. */
export function BankWindow({ title, subtitle, side, maxWidth, onClose, children }: Props) {
  const { isOpen, close } = useClosing(onClose)
  return (
    <ThemedPortal>
      <div className="bank-window">
        <LiquidGlassModal open={isOpen} onClose={close} maxWidth={maxWidth} zIndex={1400}>
          <LGHeader title={title} subtitle={subtitle} onClose={close} closeLabel="Закрити">
            {side}
          </LGHeader>
          {children(close)}
        </LiquidGlassModal>
      </div>
    </ThemedPortal>
  )
}

interface WaitingProps {
  text: string
  problem: unknown
  onRetry: () => unknown
}
/** A first answer that has not come: on its way, or failed. */
export const BankWaiting = ({ text, problem, onRetry }: WaitingProps) =>
  problem ? <LoadFailed error={problem} onRetry={onRetry} /> : <Loading text={text} />

export const Sum = ({ value, children }: { value: number; children: ReactNode }) => (
  <b className="bank-sum kx-tnum" data-negative={value < 0 || undefined}>
    {children}
  </b>
)
