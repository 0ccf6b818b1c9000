import { parseAmount } from '@/core/format'
import { Field, TextField, type TextFieldProps } from './Field'

interface AmountFieldProps extends Omit<TextFieldProps, 'isMono'> {
  /** "грн", "кг", "%". */
  unit?: string
  /** The form has words of its own for a text that is no number. */
  isCheckedByForm?: boolean
}
const NOT_BEGUN = /^\s*[-+]?[.,]?\s*$/
/** "≈12" or "від 500". A `FormDialog` sends nothing while a field marked by `data-unreadable` holds such a text. */
export const isUnreadable = (text: string) => !NOT_BEGUN.test(text) && parseAmount(text) === null
/** For a bare field of a figure. */
export const figureMarks = (text: string) => ({
  'aria-invalid': isUnreadable(text),
  'data-unreadable': isUnreadable(text) || undefined,
})

/** A sum or a measure as people type it: a new one takes the old one's place. It stays text: `parseAmount` reads it. */
export function AmountField({
  label,
  problem,
  hint,
  className,
  unit,
  isCheckedByForm,
  onChange,
  ...attributes
}: AmountFieldProps) {
  const isWrong = isUnreadable(attributes.value)
  return (
    <Field label={label} problem={problem || (isWrong ? 'Вкажіть число' : null)} hint={hint} className={className}>
      {(control) => (
        <div className={unit && 'kx-with-unit'}>
          <input
            inputMode="decimal"
            autoComplete="off"
            {...attributes}
            {...control}
            data-unreadable={(isWrong && !isCheckedByForm) || undefined}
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
