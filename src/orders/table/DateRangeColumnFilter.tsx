import { CalendarDays } from 'lucide-react'
import { useState } from 'react'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { shortDay, shortRange } from '@/core/time'

interface Props {
  /** "YYYY-MM-DD:YYYY-MM-DD", or empty. */
  value: string
  onChange: (value: string) => void
}

const dateRangeDialog = loadable(() => import('./DateRangeDialog'))

export function DateRangeColumnFilter({ value, onChange }: Props) {
  const [isOpen, setOpen] = useState(false)
  const [from = '', to = from] = value.split(':')
  const days = from === to ? [shortDay(from)] : shortRange([from, to])
  return (
    <>
      <button
        type="button"
        className="lg-input ord-column-filter ord-date-filter"
        title="Фільтр за датою"
        aria-label="Фільтр за датою"
        data-on={value ? true : undefined}
        onClick={() => setOpen(true)}
      >
        <CalendarDays size={12} aria-hidden="true" />
        {value ? days.join('–') : 'Дата'}
      </button>
      <LazyDialog
        part={dateRangeDialog}
        open={isOpen}
        value={value}
        onChange={onChange}
        onClose={() => setOpen(false)}
      />
    </>
  )
}
