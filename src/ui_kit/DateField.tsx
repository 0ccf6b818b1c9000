import { Calendar } from 'lucide-react'
import { type ComponentProps, type MouseEvent, useState } from 'react'
import { isoToDmy } from '@/core/time'
import './DateField.css'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'type'> {
  /** "YYYY-MM-DD", with a time "YYYY-MM-DDTHH:MM", or empty. */
  value: string
  onChange: (moment: string) => void
  /** Asks for the time of day as well. */
  hasTime?: boolean
  emptyText?: string
}

/** A day, written the Ukrainian way whatever the browser's language, and chosen in the device's own picker. */
export function DateField({
  value,
  onChange,
  hasTime = false,
  emptyText = 'Не вибрано',
  className = 'lg-input',
  style,
  ...attributes
}: Props) {
  const [isTyping, setTyping] = useState(false)
  /** The picker offers no such day, but it can be typed. */
  const isTooLate = attributes.max !== undefined && value > String(attributes.max)
  return (
    <span
      className={`kx-date-field ${className}`}
      style={style}
      data-empty={!value || undefined}
      data-typing={isTyping || undefined}
      data-wrong={isTooLate || undefined}
    >
      <span aria-hidden="true">
        {[isoToDmy(value), hasTime && value.slice(11, 16)].filter(Boolean).join(', ') || emptyText}
      </span>
      <Calendar size={15} aria-hidden="true" />
      <input
        // Also the one of the Tab that has led here.
        onKeyUp={() => setTyping(true)}
        onBlur={() => setTyping(false)}
        aria-invalid={isTooLate}
        data-unreadable={isTooLate || undefined}
        {...attributes}
        type={hasTime ? 'datetime-local' : 'date'}
        value={value}
        onClick={openPicker}
        onChange={({ target }) => onChange(target.value)}
      />
    </span>
  )
}

function openPicker({ currentTarget: input }: MouseEvent<HTMLInputElement>) {
  try {
    input.showPicker()
  } catch {
    // The press itself has reached the input: browsers that refuse open their picker for that.
    input.focus()
  }
}
