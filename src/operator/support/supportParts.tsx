import { X } from 'lucide-react'
import { userDisplayName } from '../format'
import { tagHue } from './inbox'

export function SupportAvatar({ person, size = 36 }: { person: { full_name?: string; email: string }; size?: number }) {
  const [letter = '?'] = userDisplayName(person).trim()
  return (
    <span className="adm-avatar" style={{ width: size, height: size }} aria-hidden>
      {letter.toUpperCase()}
    </span>
  )
}

export const SupportTagChip = ({ tag, onRemove }: { tag: string; onRemove?: () => void }) => (
  <span className="adm-chip" style={{ color: `color-mix(in srgb, hsl(${tagHue(tag)} 70% 48%) 72%, var(--text))` }}>
    {tag}
    {onRemove && (
      <button type="button" className="adm-bare adm-row" title="Прибрати мітку" onClick={onRemove}>
        <X size={12} aria-hidden />
      </button>
    )}
  </span>
)
