import { Calendar, ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { isoToDmy } from '@/core/time'
import { GlassRangeCalendar } from './GlassRangeCalendar'
import { Popover } from './Popover'

interface Props {
  /** "YYYY-MM-DD". */
  from: string
  to: string
  /** The earlier day comes first. */
  onChange: (from: string, to: string) => void
}

export function GlassDateRange({ from, to, onChange }: Props) {
  const [isOpen, setOpen] = useState(false)
  const [anchor, setAnchor] = useState<HTMLButtonElement | null>(null)
  const close = () => setOpen(false)
  return (
    <>
      <button
        ref={setAnchor}
        type="button"
        className="lg-btn ghost kx-date-btn"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Calendar size={14} />
        {isoToDmy(from) || 'оберіть'} – {isoToDmy(to) || 'оберіть'}
        <ChevronDown size={14} />
      </button>
      {isOpen && (
        <Popover anchor={anchor} onClose={close} label="Діапазон дат" className="kx-card kx-glass-scope kx-date-pop">
          <RangeForm
            from={from}
            to={to}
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

interface FormProps {
  from: string
  to: string
  onCancel: () => void
  onApply: (from: string, to: string) => void
}

function RangeForm({ from, to, onCancel, onApply }: FormProps) {
  const [start, setStart] = useState(from)
  const [end, setEnd] = useState<string | null>(to)
  return (
    <>
      <p className="kx-date-ends">
        Від: <b>{isoToDmy(start) || 'оберіть'}</b> До: <b>{isoToDmy(end) || 'оберіть'}</b>
      </p>
      <GlassRangeCalendar start={start} end={end} onPickStart={setStart} onPickEnd={setEnd} />
      <div className="kx-date-actions">
        <button type="button" className="lg-btn ghost" onClick={onCancel}>
          Скасувати
        </button>
        <button
          type="button"
          className="lg-btn primary"
          disabled={!start || !end}
          onClick={() => {
            const [first, last] = [start, end ?? ''].sort()
            if (first && last) onApply(first, last)
          }}
        >
          Застосувати
        </button>
      </div>
    </>
  )
}
