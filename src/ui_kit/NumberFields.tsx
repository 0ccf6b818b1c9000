import { parseAmount } from '@/core/format'
import { Field, TextField, type TextFieldProps } from './Field'

interface AmountFieldProps extends Omit<TextFieldProps, 'isMono'> {
  /** "грн", "кг", "%". */
  unit?: string
}
const NOT_BEGUN = /^\s*[-+]?[.,]?\s*$/

/** A sum or a measure as people type it. It stays text: `parseAmount` reads it. */
export function AmountField({ label, problem, hint, className, unit, onChange, ...attributes }: AmountFieldProps) {
  const isUnreadable = !NOT_BEGUN.test(attributes.value) && parseAmount(attributes.value) === null
  return (
    <Field label={label} problem={problem || (isUnreadable ? 'Вкажіть число' : null)} hint={hint} className={className}>
      {(control) => (
        <div className={unit && 'kx-with-unit'}>
          <input
            inputMode="decimal"
            autoComplete="off"
            {...attributes}
            {...control}
            className="lg-input"
            onChange={({ target }) => onChange(target.value)}
          />
          {unit && <span>{unit}</span>}
        </div>
      )}
    </Field>
  )
}

/** Takes digits only. The length is cut after the rest is dropped, so a pasted "1234 5678" loses nothing. */
export const DigitsField = ({ onChange, maxLength, ...field }: TextFieldProps) => (
  <TextField
    inputMode="numeric"
    {...field}
    onChange={(text) => onChange(text.replace(/\D/g, '').slice(0, maxLength))}
  />
)
