/*
 * Shows a from–to pair above a calendar and hands it over on apply. It keeps no state: picks go
 * out through the callbacks and count here only when the caller passes them back as `start` and
 * `end`.
 */
import type { ReactNode } from 'react'
import { shiftDay } from '@/core/dayTexts'
import { isoToDmy, kyivToday } from '@/core/time'
import { Button } from './Button'
import { GlassRangeCalendar } from './GlassRangeCalendar'

interface Props {
  /** Without them the last week is offered. */
  start?: string
  /**
   * `null` means not picked yet and blocks applying; only `undefined` brings in today.
   */
  end?: string | null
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
export function RangeForm(props: Props) {
  // These defaults are not reported through the pick callbacks, yet applying without a pick hands
  // them over.
  const { start = shiftDay(kyivToday(), -7), end = kyivToday(), onPickStart, onPickEnd } = props
  const { emptyText, onCancel, onApply, applyIcon, note, children } = props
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
      <GlassRangeCalendar start={start} end={end} onPickStart={onPickStart} onPickEnd={onPickEnd} />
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
            // ISO days sort as text in calendar order: the 20th picked before the 12th of one
            // month gives the 12th, then the 20th. A missing end becomes '', which sorts first and
            // stops at the check below.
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
