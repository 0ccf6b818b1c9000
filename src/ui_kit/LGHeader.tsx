/*
 * Draws the title row of a dialog and ties it to the dialog around it through
 * `DialogFrameContext`. The heading takes the id that the dialog's `aria-labelledby` points to
 * when it has no label of its own, so one dialog should hold one such header. The cross goes
 * through `leaveBy`, which doesn't call `onClose` while the dialog is busy or its typed text holds
 * it open.
 */
import { X } from 'lucide-react'
import { type ComponentType, type ReactNode, useContext } from 'react'
import { useIsMobile } from '@/core/useIsMobile'
import { DialogFrameContext } from './LiquidGlassModal'
import './LGHeader.css'

export interface LGHeaderProps {
  icon?: ComponentType<{ size?: number; strokeWidth?: number }>
  /**
   * Plain text, since it also serves as the heading's tooltip.
   */
  title: string
  subtitle?: React.ReactNode
  /** The cross. In a dialog it asks first about what is typed there. */
  onClose?: () => unknown
  closeLabel?: string
  /** Background of the icon's tile. */
  accent?: string
  /** Controls beside the way out. */
  children?: ReactNode
}

export function LGHeader({
  icon: Icon,
  title,
  subtitle,
  onClose,
  closeLabel = 'Close',
  accent,
  children,
}: LGHeaderProps) {
  const isPhone = useIsMobile()
  // Outside a dialog the default context gives no id, and its `leaveBy` calls `onClose` at once.
  const { titleId, leaveBy } = useContext(DialogFrameContext)
  return (
    <div className="lg-header">
      {Icon && (
        <div className="lg-header-icon" style={{ background: accent }}>
          <Icon size={isPhone ? 17 : 20} strokeWidth={1.8} />
        </div>
      )}
      <div className="lg-header-text">
        <h2 className="lg-header-title" id={titleId} title={title}>
          {title}
        </h2>
        {subtitle && <p className="lg-header-subtitle">{subtitle}</p>}
      </div>
      {children}
      {onClose && (
        <button type="button" className="lg-close" aria-label={closeLabel} onClick={() => leaveBy(onClose)}>
          <X size={16} strokeWidth={2} />
        </button>
      )}
    </div>
  )
}
