/*
 * Shows one day on a button and lets another be picked from a calendar in a popover. The range
 * calendar serves for a single day by getting `value` as both its start and its end: it then takes
 * each press for a new start, which `handlePick` receives, while its calls for the end are
 * ignored. The parent holds the day; only whether the popover is open is kept here.
 */
import { Calendar, ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { isoToDmy } from '@/core/time'
import { Button } from './Button'
import { GlassRangeCalendar } from './GlassRangeCalendar'
import { Popover } from './Popover'

interface Props {
  /** "YYYY-MM-DD", or empty. */
  value: string
  onChange: (day: string) => void
  min?: string
  max?: string
  disabled?: boolean
  ariaLabel?: string
}

export function GlassDate({ value, onChange, min, max, disabled, ariaLabel }: Props) {
  const [isOpen, setOpen] = useState(false)
  const anchor = useRef<HTMLButtonElement>(null)
  const close = () => setOpen(false)

  function handlePick(day: string) {
    // ISO days sort as text in the order of time: with `max` "2026-03-10", a press on "2026-03-11"
    // does nothing and the popover stays open. The limits themselves can be picked.
    if ((max && day > max) || (min && day < min)) return
    onChange(day)
    close()
  }

  return (
    <>
      <Button
        ref={anchor}
        icon={Calendar}
        size="lg"
        kind="ghost"
        className="kx-date-btn"
        disabled={disabled}
        aria-label={ariaLabel && `${ariaLabel}: ${isoToDmy(value) || 'оберіть'}`}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {isoToDmy(value) || 'оберіть'}
        <ChevronDown size={14} />
      </Button>
      {isOpen && (
        <Popover
          anchor={anchor}
          onClose={close}
          label={ariaLabel ?? 'Дата'}
          className="kx-card kx-glass-scope kx-date-pop"
        >
          <GlassRangeCalendar start={value} end={value} onPickStart={handlePick} onPickEnd={() => {}} />
          {(min || max) && (
            <p className="kx-date-note">
              {min && `Не раніше ${isoToDmy(min)}. `}
              {max && `Не пізніше ${isoToDmy(max)}.`}
            </p>
          )}
        </Popover>
      )}
    </>
  )
}
