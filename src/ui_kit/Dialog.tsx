import type { ReactNode } from 'react'
import { LGHeader, type LGHeaderProps } from './LGHeader'
import { LiquidGlassModal } from './LiquidGlassModal'
import { ThemedPortal } from './ThemedPortal'
import { useClosing } from './useClosing'
import './Dialog.css'

export interface DialogProps extends Pick<LGHeaderProps, 'icon' | 'title' | 'subtitle' | 'accent' | 'closeLabel'> {
  maxWidth?: number
  zIndex?: number
  fullscreen?: boolean
  /** Controls beside the title. */
  headerActions?: ReactNode
  /** It can't be left while a write is on its way: nobody would see the answer. */
  isBusy?: boolean
  /** Closing would lose more than the text in its fields, which is asked about anyway: a choice, an earlier step. */
  isDirty?: boolean
  /** Asked too before Escape, the cross or a press beside it closes it. */
  mayClose?: () => boolean
  /** Heard once it has left the screen. */
  onClose: () => void
  /** `close` closes it without a question. */
  children: ReactNode | ((close: () => void) => ReactNode)
}

/** A dialog with its title row. Mount it while it is open. */
export function Dialog(props: DialogProps) {
  const {
    maxWidth = 520,
    zIndex,
    fullscreen,
    headerActions,
    isBusy,
    isDirty,
    mayClose,
    onClose,
    children,
    ...header
  } = props
  const { isOpen, close } = useClosing(onClose)
  function leave() {
    if (mayClose?.() === false) return false
    close()
  }
  return (
    <ThemedPortal>
      <LiquidGlassModal open={isOpen} onClose={leave} {...{ maxWidth, zIndex, fullscreen, isBusy, isDirty }}>
        <LGHeader closeLabel="Закрити" {...header} onClose={leave}>
          {headerActions}
        </LGHeader>
        {typeof children === 'function' ? children(close) : children}
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

/** The buttons that a dialog ends with; in a long one they stay in sight. */
export const DialogFooter = ({ className = '', children }: { className?: string; children: ReactNode }) => (
  <footer className={`kx-dialog-foot ${className}`}>{children}</footer>
)
