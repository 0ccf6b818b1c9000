import { Calendar, Check } from 'lucide-react'
import { useState } from 'react'
import { isoToDmy, localDay, localToday } from '@/core/time'
import { GlassRangeCalendar } from './GlassRangeCalendar'
import { Popover } from './Popover'
import { SlidingPill } from './SlidingPill'

const DEFAULT_ITEMS = ['7d', '30d', '90d', '365d', 'all']
const CUSTOM = /^r:(\d{4}-\d{2}-\d{2})?:(\d{4}-\d{2}-\d{2})?$/

interface Props {
  /** A preset ("30d", "all") or a range of days: "r:2024-03-05:2024-03-20". */
  value: string
  onChange: (value: string) => void
  items?: readonly string[]
}

function lastWeek() {
  const today = new Date()
  return localDay(new Date(today.getFullYear(), today.getMonth(), today.getDate() - 7))
}

export function PeriodPicker({ value, onChange, items = DEFAULT_ITEMS }: Props) {
  const range = CUSTOM.exec(value)
  const [isOpen, setOpen] = useState(false)
  const [anchor, setAnchor] = useState<HTMLDivElement | null>(null)
  const [start, setStart] = useState(range?.[1] ?? lastWeek())
  const [end, setEnd] = useState<string | null>(range?.[2] ?? localToday())
  const isCustom = value.startsWith('r:')
  const marked = isOpen || isCustom ? 'custom' : value
  const close = () => setOpen(false)

  function apply() {
    const [first, last] = [start, end ?? ''].sort()
    if (!first || !last) return
    onChange(`r:${first}:${last}`)
    close()
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its own frame
    <div ref={setAnchor} className="kx-period" role="group" aria-label="Період">
      <SlidingPill at={marked} />
      {items.map((key) => (
        <button key={key} type="button" data-pill={key} aria-pressed={marked === key} onClick={() => onChange(key)}>
          {key === 'all' ? 'Весь час' : key.replace('d', 'д')}
        </button>
      ))}
      <button
        type="button"
        data-pill="custom"
        title="Свій діапазон дат"
        aria-label="Свій діапазон дат"
        aria-pressed={marked === 'custom'}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Calendar size={13} />
        {isCustom && `${isoToDmy(range?.[1]).slice(0, 5)}–${isoToDmy(range?.[2]).slice(0, 5)}`}
      </button>
      {isOpen && (
        <Popover
          anchor={anchor}
          onClose={close}
          align="end"
          label="Свій діапазон дат"
          className="kx-card kx-glass-scope kx-date-pop"
        >
          <h4 className="kx-date-title">Свій діапазон</h4>
          <p className="kx-date-ends">
            Від: <b>{isoToDmy(start) || 'Оберіть'}</b> До: <b>{isoToDmy(end) || 'Оберіть'}</b>
          </p>
          <GlassRangeCalendar start={start} end={end} onPickStart={setStart} onPickEnd={setEnd} />
          <div className="kx-date-actions">
            {isCustom && (
              <button
                type="button"
                className="lg-btn ghost"
                onClick={() => {
                  onChange('30d')
                  close()
                }}
              >
                Скинути
              </button>
            )}
            <button type="button" className="lg-btn ghost" onClick={close}>
              Скасувати
            </button>
            <button type="button" className="lg-btn primary" onClick={apply}>
              <Check size={14} /> Застосувати
            </button>
          </div>
        </Popover>
      )}
    </div>
  )
}
