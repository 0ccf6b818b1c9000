import type { LucideIcon } from 'lucide-react'
import type { ComponentProps } from 'react'
import '../instagram.css'

interface Props extends ComponentProps<'button'> {
  icon?: LucideIcon
  tone?: 'pink' | 'red'
  solid?: boolean
}
export const IgActionButton = ({ icon: Icon, tone, solid, children, ...attributes }: Props) => (
  <button {...attributes} type="button" className="ig-action" data-tone={tone} data-solid={solid || undefined}>
    {Icon && <Icon size={13} />}
    {children}
  </button>
)
