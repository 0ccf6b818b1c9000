import { type ComponentProps, type ReactNode, useId } from 'react'
import { openList } from './openList'

interface FrameProps {
  label: ReactNode
  /** What looks wrong with the text, said beside it. */
  problem?: string | null
  /** Said quietly under the control, while nothing is wrong. */
  hint?: ReactNode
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
  hint,
  className = '',
  children,
}: FrameProps & { children: (control: ControlProps) => ReactNode }) {
  const id = useId()
  return (
    <div className={`kx-field ${className}`}>
      <label className="lg-label lg-label--soft" htmlFor={id}>
        {label}
      </label>
      {children({ id, 'aria-invalid': Boolean(problem), 'aria-describedby': problem ? `${id}-problem` : undefined })}
      {problem && (
        <span className="kx-field-problem" id={`${id}-problem`}>
          {problem}
        </span>
      )}
      {hint && !problem && <span className="kx-hint">{hint}</span>}
    </div>
  )
}

/** Fields side by side, equally wide. */
export const FieldRow = ({ children }: { children: ReactNode }) => <div className="kx-field-row">{children}</div>

export interface TextFieldProps extends FrameProps, Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'className'> {
  value: string
  onChange: (text: string) => void
  /** For keys and numbers: letters that look alike can be told apart. */
  isMono?: boolean
}

/** A line of text. The browser fills in none of them. */
export function TextField({
  label,
  problem,
  hint,
  className,
  value,
  onChange,
  isMono = false,
  ...attributes
}: TextFieldProps) {
  return (
    <Field label={label} problem={problem} hint={hint} className={className}>
      {(control) => (
        <input
          autoComplete="off"
          // A phone would begin an article or a key with a capital letter.
          autoCapitalize={isMono ? 'off' : undefined}
          spellCheck={false}
          {...attributes}
          {...control}
          className={`lg-input ${isMono ? 'lg-input--mono' : ''}`}
          value={value}
          onChange={(event) => onChange(event.target.value)}
        />
      )}
    </Field>
  )
}

interface TextAreaFieldProps extends FrameProps, Omit<ComponentProps<'textarea'>, 'onChange' | 'value' | 'className'> {
  value: string
  onChange: (text: string) => void
}
/** Several lines of text. */
export const TextAreaField = ({ label, problem, hint, className, onChange, ...attributes }: TextAreaFieldProps) => (
  <Field label={label} problem={problem} hint={hint} className={className}>
    {(control) => (
      <textarea {...attributes} {...control} className="lg-input" onChange={({ target }) => onChange(target.value)} />
    )}
  </Field>
)

interface SelectFieldProps extends FrameProps {
  disabled?: boolean
  value: string
  options: readonly (readonly [value: string, label: string])[]
  /** Each choice is written as it is made. */
  savesAtOnce?: boolean
  onChange: (value: string) => void
}
/** One of several, by the browser's own list. */
export const SelectField = ({ value, options, disabled, savesAtOnce, onChange, ...frame }: SelectFieldProps) => (
  <Field {...frame}>
    {(control) => (
      <select
        {...control}
        className="lg-input"
        disabled={disabled}
        value={value}
        onKeyDown={savesAtOnce ? openList : undefined}
        onChange={({ target }) => onChange(target.value)}
      >
        {options.map(([key, text]) => (
          <option key={key} value={key}>
            {text}
          </option>
        ))}
      </select>
    )}
  </Field>
)
