import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { Field, type TextFieldProps } from '@/ui_kit/Field'
import { PasswordInput } from '@/ui_kit/PasswordInput'

/** A password that can be looked at while it is typed. */
export function PasswordField({ label, problem, className, value, onChange, placeholder }: TextFieldProps) {
  const [isShown, setShown] = useState(false)
  const name = isShown ? 'Сховати' : 'Показати'
  const Icon = isShown ? EyeOff : Eye
  return (
    <Field label={label} problem={problem} className={className}>
      {(control) => (
        <span className="shop-password">
          <PasswordInput
            {...control}
            visible={isShown}
            className="lg-input"
            autoComplete="new-password"
            spellCheck={false}
            placeholder={placeholder}
            value={value}
            onChange={(event) => onChange(event.target.value)}
          />
          <button type="button" aria-label={name} title={name} onClick={() => setShown(!isShown)}>
            <Icon size={15} strokeWidth={1.9} />
          </button>
        </span>
      )}
    </Field>
  )
}
