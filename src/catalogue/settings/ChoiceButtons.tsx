interface Props<T> {
  choices: readonly (readonly [value: T, label: string])[]
  value: T
  disabled?: boolean
  onChange: (value: T) => unknown
}

export const ChoiceButtons = <T,>({ choices, value, disabled, onChange }: Props<T>) => (
  <div className="sfs-row">
    {choices.map(([choice, label]) => (
      <button
        key={label}
        type="button"
        className={choice === value ? 'lg-btn selected sfs-choice' : 'lg-btn sfs-choice'}
        aria-pressed={choice === value}
        disabled={disabled}
        onClick={() => onChange(choice)}
      >
        {label}
      </button>
    ))}
  </div>
)
