import { Button } from '@/ui_kit/Button'

interface Props<T> {
  choices: readonly (readonly [value: T, label: string])[]
  value: T
  disabled?: boolean
  onChange: (value: T) => unknown
}

export const ChoiceButtons = <T,>({ choices, value, disabled, onChange }: Props<T>) => (
  <div className="sfs-row">
    {choices.map(([choice, label]) => (
      <Button
        key={label}
        size="lg"
        kind={choice === value ? 'selected' : undefined}
        className="sfs-choice"
        aria-pressed={choice === value}
        disabled={disabled}
        onClick={() => onChange(choice)}
      >
        {label}
      </Button>
    ))}
  </div>
)
