import type { ReactNode } from 'react'
import { isoToDmy } from '@/core/time'
import { Button } from './Button'
import { GlassRangeCalendar } from './GlassRangeCalendar'

interface Props {
  start: string
  end: string | null
  onPickStart: (day: string) => void
  onPickEnd: (day: string | null) => void
  /** Stands for a day that is not picked yet. */
  emptyText: string
  onCancel: () => void
  /** The earlier day comes first. */
  onApply: (from: string, to: string) => void
  applyIcon?: ReactNode
  note?: string
  children?: ReactNode
}

/** Two days picked in one calendar; nothing counts before "Застосувати". */
export function RangeForm({ emptyText, onCancel, onApply, applyIcon, note, children, ...range }: Props) {
  const { start, end } = range
  return (
    <>
      <h4 className="kx-date-title">Свій діапазон</h4>
      <p className="kx-date-ends">
        <span>
          Від: <b>{isoToDmy(start) || emptyText}</b>
        </span>
        <span>
          До: <b>{isoToDmy(end) || emptyText}</b>
        </span>
      </p>
      {note && <p className="kx-hint">{note}</p>}
      <GlassRangeCalendar {...range} />
      <div className="kx-date-actions">
        {children}
        <Button size="lg" kind="ghost" onClick={onCancel}>
          Скасувати
        </Button>
        <Button
          size="lg"
          kind="primary"
          disabled={!start || !end}
          onClick={() => {
            const [first, last] = [start, end ?? ''].sort()
            if (first && last) onApply(first, last)
          }}
        >
          {applyIcon}
          Застосувати
        </Button>
      </div>
    </>
  )
}
