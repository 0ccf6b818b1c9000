import { Eye, EyeOff } from 'lucide-react'
import { type ComponentProps, type ReactNode, useId, useState } from 'react'
import { PasswordInput } from '@/ui_kit/PasswordInput'

interface FrameProps {
  label: ReactNode
  /** What looks wrong with the text, said beside it. */
  problem?: string | null
  className?: string
}
interface ControlProps {
  id: string
  'aria-invalid': boolean
  'aria-describedby': string | undefined
}

/** A label, its control, and what is wrong with what is typed. */
export function Field({
  label,
  problem,
  className = '',
  children,
}: FrameProps & { children: (control: ControlProps) => ReactNode }) {
  const id = useId()
  return (
    <div className={`shop-field ${className}`}>
      <label className="lg-label lg-label--soft" htmlFor={id}>
        {label}
      </label>
      {children({ id, 'aria-invalid': Boolean(problem), 'aria-describedby': problem ? `${id}-problem` : undefined })}
      {problem && (
        <span className="shop-field-problem" id={`${id}-problem`}>
          {problem}
        </span>
      )}
    </div>
  )
}

interface TextFieldProps extends FrameProps, Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'className'> {
  value: string
  onChange: (text: string) => void
  /** For keys and numbers: letters that look alike can be told apart. */
  isMono?: boolean
}

/** A text of a card. None of them is for the browser to fill in. */
export function TextField({
  label,
  problem,
  className,
  value,
  onChange,
  isMono = false,
  ...attributes
}: TextFieldProps) {
  return (
    <Field label={label} problem={problem} className={className}>
      {(control) => (
        <input
          autoComplete="off"
          spellCheck={false}
          {...attributes}
          {...control}
          className={`lg-input ${isMono ? 'shop-mono' : ''}`}
          value={value}
          onChange={(event) => onChange(event.target.value)}
        />
      )}
    </Field>
  )
}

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
