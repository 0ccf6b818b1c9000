import { Field, type TextFieldProps } from '@/ui_kit/Field'
import { ShownPassword } from './ShownPassword'

export function PasswordField({ label, problem, className, value, onChange, placeholder }: TextFieldProps) {
  return (
    <Field label={label} problem={problem} className={className}>
      {(control) => <ShownPassword {...control} placeholder={placeholder} value={value} onChange={onChange} />}
    </Field>
  )
}
