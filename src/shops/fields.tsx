import { type ComponentProps, type ReactNode, useId } from 'react'
import { ShownPassword } from './ShownPassword'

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

export function PasswordField({ label, problem, className, value, onChange, placeholder }: TextFieldProps) {
  return (
    <Field label={label} problem={problem} className={className}>
      {(control) => <ShownPassword {...control} placeholder={placeholder} value={value} onChange={onChange} />}
    </Field>
  )
}
