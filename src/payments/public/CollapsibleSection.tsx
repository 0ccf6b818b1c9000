import { ChevronDown } from 'lucide-react'
import { type ReactNode, useState } from 'react'

interface Props {
  title: string
  defaultOpen?: boolean
  children: ReactNode
}
export function CollapsibleSection({ title, defaultOpen = false, children }: Props) {
  const [isOpen, setOpen] = useState(defaultOpen)
  return (
    <section className="pay-fold">
      <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {title}
        <ChevronDown size={17} />
      </button>
      {isOpen && <div>{children}</div>}
    </section>
  )
}
