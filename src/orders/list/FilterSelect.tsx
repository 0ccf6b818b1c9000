export type Options = readonly (readonly [value: string, label: string])[]

interface Props {
  label: string
  title?: string
  /** By which the assistant points at it. */
  anchor?: string
  /** Where it stands. */
  className?: string
  /** Empty or "all": it filters nothing. */
  value: string
  options: Options
  disabled?: boolean
  onChange: (value: string) => void
}
export const FilterSelect = ({ label, title, anchor, className = '', value, options, disabled, onChange }: Props) => (
  <select
    className={`lg-input ${className}`}
    aria-label={label}
    title={title}
    data-gb={anchor}
    data-on={(value !== '' && value !== 'all') || undefined}
    value={value}
    disabled={disabled}
    onChange={(event) => onChange(event.target.value)}
  >
    {options.map(([key, text]) => (
      <option key={key} value={key}>
        {text}
      </option>
    ))}
  </select>
)
