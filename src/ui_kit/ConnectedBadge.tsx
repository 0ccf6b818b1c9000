/*
 * A fixed badge with a check mark, its text picked by the interface language.
 */
import { Check } from 'lucide-react'
import { pickLang } from '@/core/lang'
import './ConnectedBadge.css'

export function ConnectedBadge() {
  return (
    <span className="kx-connected">
      <Check size={12} strokeWidth={3} />
      {pickLang('авторизовано', 'connected')}
    </span>
  )
}
