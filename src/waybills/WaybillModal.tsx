import type { ReactNode } from 'react'
import { LGHeader, type LGHeaderProps } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useClosing } from '@/ui_kit/useClosing'

interface Props extends Pick<LGHeaderProps, 'icon' | 'title' | 'subtitle'> {
  maxWidth?: number
  /** Asked before any way out of the form but its own buttons. */
  mayClose?: () => boolean
  onClose: () => void
  children: (close: () => void) => ReactNode
}
/** The frame of a carrier's form, above the order card. */
export function WaybillModal({ maxWidth = 500, mayClose, onClose, children, ...header }: Props) {
  const { isOpen, close } = useClosing(onClose)
  const leave = () => (mayClose && !mayClose() ? false : close())
  return (
    <ThemedPortal>
      <LiquidGlassModal open={isOpen} onClose={leave} maxWidth={maxWidth} zIndex={1400}>
        <LGHeader {...header} accent="none" closeLabel="Закрити" onClose={leave} />
        {children(close)}
      </LiquidGlassModal>
    </ThemedPortal>
  )
}
