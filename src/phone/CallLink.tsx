import { Phone } from 'lucide-react'
import { dialLink } from '@/crm/foundBuyer'
import { haptic } from './native'

export const CallLink = ({ phone }: { phone: string }) => (
  <a className="ph-glass" href={dialLink(phone)} onClick={() => haptic()}>
    <Phone size={18} aria-hidden="true" /> Подзвонити {phone}
  </a>
)
