/*
 * Offers a message field with chips that insert variables such as {номер} into it. A chip hands
 * over its name in braces, and useInsertion turns that into a change of the text, which reaches
 * the parent by the same onChange as typing does. The chips also work without the text area, for a
 * parent that places the token itself.
 */
import { useInsertion } from '@/ui_kit/useInsertion'

/** A variable's name, and the label of its chip where that differs. */
export type Variable = readonly [name: string, label?: string]
/**
 * The names must match those that rule.ts knows, down to the apostrophe in імʼя, or the token
 * counts as one that cannot be filled.
 */
export const TEMPLATE_VARIABLES: readonly Variable[] = [['імʼя'], ['номер'], ['ТТН'], ['сума'], ['майданчик'], ['чек']]
export const PAY_VARIABLES: readonly Variable[] = [['до_оплати', 'до оплати'], ['посилання']]

/**
 * The token is built from the name, not the label: the chip "до оплати" inserts {до_оплати}.
 */
export const VariableChips = ({ vars, onInsert }: { vars: readonly Variable[]; onInsert: (token: string) => void }) => (
  <div className="auto-line">
    <span className="kx-hint">Вставити:</span>
    {vars.map(([name, label = name]) => (
      <button key={name} type="button" className="kx-chip" onClick={() => onInsert(`{${name}}`)}>
        {label}
      </button>
    ))}
  </div>
)

interface Props {
  value: string | undefined
  onChange: (text: string) => void
  placeholder?: string
  rows?: number
  vars?: readonly Variable[]
}
export function VariableTextArea({ value = '', onChange, placeholder, rows = 3, vars = TEMPLATE_VARIABLES }: Props) {
  const { insert, field } = useInsertion(value, onChange)
  // field is spread first, so that the props written after it win where both set the same one.
  return (
    <div className="auto-stack">
      <textarea
        {...field}
        className="lg-input auto-text"
        aria-label={placeholder ?? 'Текст повідомлення'}
        maxLength={1000}
        rows={rows}
        placeholder={placeholder}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
      <VariableChips vars={vars} onInsert={insert} />
    </div>
  )
}
