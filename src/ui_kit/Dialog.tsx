import { type ReactNode, useContext } from 'react'
import type { IsUnsaved } from '@/core/unsaved'
import { Button, type ButtonProps } from './Button'
import { LGHeader, type LGHeaderProps } from './LGHeader'
import { DialogFrameContext, LiquidGlassModal } from './LiquidGlassModal'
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
  isDirty?: IsUnsaved
  /** Heard once it has left the screen. */
  onClose: () => void
  /** `close` closes it without a question. */
  children: ReactNode | ((close: () => void) => ReactNode)
}

/** A dialog with its title row. Mount it while it is open. */
export function Dialog(props: DialogProps) {
  const { maxWidth = 520, zIndex, fullscreen, headerActions, isBusy, isDirty, onClose, children, ...header } = props
  const { isOpen, close } = useClosing(onClose)
  return (
    <ThemedPortal>
      <LiquidGlassModal open={isOpen} onClose={close} {...{ maxWidth, zIndex, fullscreen, isBusy, isDirty }}>
        <LGHeader closeLabel="Закрити" {...header} onClose={close}>
          {headerActions}
        </LGHeader>
        {typeof children === 'function' ? children(close) : children}
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

interface LeaveButtonProps extends Omit<ButtonProps, 'onClick'> {
  onLeave: () => unknown
  /** Its name says that what is typed goes: "Скасувати". */
  isDropping?: boolean
}
/** A button that only closes, as "Закрити" does: it asks about what is typed, like the cross. */
export function LeaveButton({ onLeave, isDropping, ...button }: LeaveButtonProps) {
  const { leaveBy } = useContext(DialogFrameContext)
  return <Button size="lg" {...button} onClick={() => (isDropping ? onLeave() : leaveBy(onLeave))} />
}

/** The buttons that a dialog ends with; in a long one they stay in sight. */
export const DialogFooter = ({ className = '', children }: { className?: string; children: ReactNode }) => (
  <footer className={`kx-dialog-foot ${className}`}>{children}</footer>
)
