/*
 * Draws one figure of the console with its label and an optional line below. With a click handler
 * the tile becomes a toggle button, otherwise it stays a plain block.
 */
import type { LucideIcon } from 'lucide-react'
import type { Tone } from '@/ui_kit/Pill'

interface Props {
  icon?: LucideIcon
  label: string
  value: string | number
  sub?: string | false
  /**
   * Sets a named tone through data-ink, while color sets an inline style, for a shade given
   * directly.
   */
  ink?: Tone
  color?: string
  isSelected?: boolean
  onClick?: () => void
}

export function MetricTile({ icon: Icon, label, value, sub, ink, color, isSelected, onClick }: Props) {
  const content = (
    <>
      <span className="adm-lbl">
        {Icon && <Icon size={13} aria-hidden />}
        <span className="adm-cut">{label}</span>
      </span>
      <span className="adm-kpi" data-ink={ink} style={{ color }}>
        {value}
      </span>
      {sub && <span className="adm-metric-sub kx-two-lines">{sub}</span>}
    </>
  )
  // Without a handler there is no button, so the tile takes no keyboard focus and isSelected has
  // no effect.
  if (!onClick) return <div className="kx-card adm-metric">{content}</div>
  return (
    <button
      type="button"
      className="kx-card adm-metric adm-kpi-click"
      title="Показати цих юзерів у таблиці"
      aria-pressed={isSelected}
      onClick={onClick}
    >
      {content}
    </button>
  )
}
