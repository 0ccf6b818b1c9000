import { Check } from 'lucide-react'
import type { ComponentType, ReactNode } from 'react'

interface Props {
  step: number
  icon: ComponentType<{ size?: number; strokeWidth?: number }>
  title: string
  done: boolean
  /** Its turn has come. A step that is neither done nor active shows only its title. */
  active: boolean
  children: ReactNode
}
export function NpWizardStep({ step, icon: Icon, title, done, active, children }: Props) {
  return (
    <section
      className="nps-box"
      aria-label={`Крок ${step}. ${title}`}
      data-done={done || undefined}
      data-dim={!(done || active) || undefined}
    >
      <header>
        <span className="nps-tile">
          {done ? <Check size={17} strokeWidth={2.4} /> : <Icon size={17} strokeWidth={1.8} />}
        </span>
        <div>
          <small>Крок {step}</small>
          <h3>{title}</h3>
        </div>
      </header>
      {(done || active) && children}
    </section>
  )
}
