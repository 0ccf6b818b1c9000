import { useState } from 'react'
import { shiftDay } from '@/core/dayTexts'
import { kyivToday } from '@/core/time'
import { DateField } from '@/ui_kit/DateField'

interface Props {
  className?: string
  disabled?: boolean
  onChoose: (day: string) => void
}

/** "Until this day": chosen or typed, and heard once it lies ahead. A year that is being typed begins as "0002". */
export function DiscountEndField({ className, disabled, onChoose }: Props) {
  const [text, setText] = useState('')
  const tomorrow = shiftDay(kyivToday(), 1)
  function handleChange(day: string) {
    const isWhole = day >= tomorrow
    setText(isWhole ? '' : day)
    if (isWhole) onChoose(day)
  }
  return (
    <DateField
      className={className}
      aria-label="до дати"
      emptyText="до дати"
      min={tomorrow}
      disabled={disabled}
      value={text}
      onChange={handleChange}
    />
  )
}
