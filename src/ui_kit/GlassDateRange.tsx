/*
 * Shows a range of days on a button and edits a draft of it in a popover. `RangeForm` changes only
 * `start` and `end` here, while the button goes on showing the parent's `from` and `to`. The
 * parent hears of a new range when the form applies it; cancelling just closes the popover.
 */
import { Calendar, ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { isoToDmy } from '@/core/time'
import { Button } from './Button'
import { Popover } from './Popover'
import { RangeForm } from './RangeForm'

interface Props {
  /** "YYYY-MM-DD". */
  from: string
  to: string
  /** The earlier day comes first. */
  onChange: (from: string, to: string) => void
}

export function GlassDateRange({ from, to, onChange }: Props) {
  const [isOpen, setOpen] = useState(false)
  const anchor = useRef<HTMLButtonElement>(null)
  const [start, setStart] = useState(from)
  const [end, setEnd] = useState<string | null>(to)
  const close = () => setOpen(false)

  // `useState` reads `from` and `to` only at the first render, so the draft is filled again at
  // each press. Otherwise a cancelled choice, or a range the parent has since replaced, would
  // reappear.
  function toggle() {
    setStart(from)
    setEnd(to)
    setOpen(!isOpen)
  }

  return (
    <>
      <Button
        ref={anchor}
        icon={Calendar}
        size="lg"
        kind="ghost"
        className="kx-date-btn"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={toggle}
      >
        {isoToDmy(from) || 'оберіть'} – {isoToDmy(to) || 'оберіть'}
        <ChevronDown size={14} aria-hidden="true" />
      </Button>
      {isOpen && (
        <Popover anchor={anchor} onClose={close} label="Діапазон дат" className="kx-card kx-glass-scope kx-date-pop">
          <RangeForm
            start={start}
            end={end}
            onPickStart={setStart}
            onPickEnd={setEnd}
            emptyText="оберіть"
            onCancel={close}
            onApply={(first, last) => {
              onChange(first, last)
              close()
            }}
          />
        </Popover>
      )}
    </>
  )
}
