import { Eye, EyeOff } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { PasswordInput } from '@/ui_kit/PasswordInput'
import './ShownPassword.css'

interface Props extends Omit<ComponentProps<typeof PasswordInput>, 'visible' | 'onChange'> {
  onChange: (text: string) => void
}

/** A password that can be looked at while it is typed. */
export function ShownPassword({ onChange, ...attributes }: Props) {
  const [isShown, setShown] = useState(false)
  const name = isShown ? 'Сховати' : 'Показати'
  const Icon = isShown ? EyeOff : Eye
  return (
    <span className="shown-password">
      <PasswordInput
        autoComplete="new-password"
        spellCheck={false}
        {...attributes}
        visible={isShown}
        className="lg-input"
        onChange={(event) => onChange(event.target.value)}
      />
      <button type="button" aria-label={name} title={name} onClick={() => setShown(!isShown)}>
        <Icon size={15} strokeWidth={1.9} />
      </button>
    </span>
  )
}
