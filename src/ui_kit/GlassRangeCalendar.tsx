/*
 * Shows one month as a grid of day buttons and reports the first and last day picked, by mouse or
 * keyboard. The parent holds `start` and `end`; the month on show is the calendar's own state,
 * read from `start` once, at mounting. An arrow or page key computes the next day, turns to its
 * month and leaves the day in `focusNext`, and the layout effect focuses its button once that
 * month is rendered. Days travel as ISO text, which compares and sorts in the order of time.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { kyivToday, localDay } from '@/core/time'
import './GlassRangeCalendar.css'

export const WEEKDAYS_MON_FIRST = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Нд'] as const

interface Props {
  /** "YYYY-MM-DD", or empty. */
  start: string
  end: string | null
  onPickStart: (day: string) => void
  onPickEnd: (day: string | null) => void
}

const MONTH: Intl.DateTimeFormatOptions = { month: 'long', year: 'numeric' }
const DAY: Intl.DateTimeFormatOptions = { day: 'numeric', weekday: 'long', ...MONTH }
/**
 * With the time the text is read as local midnight. A bare date would be read as UTC, which west
 * of Greenwich is still the day before.
 */
const dateOf = (day: string) => new Date(`${day}T00:00:00`)

/** "Грудень 2026": without the "р." that the language adds. */
function titleOf(month: Date) {
  const text = month.toLocaleDateString('uk-UA', MONTH).replace(/\s*р\.$/, '')
  return text.charAt(0).toUpperCase() + text.slice(1)
}

/** The days on show, after the empty cells that bring the first one under its weekday. */
function monthGrid(year: number, month: number) {
  // Day 0 of the next month is the last day of this one: for February 2026 it gives 28. In
  // December, month 12 rolls over into the next year.
  const length = new Date(year, month + 1, 0).getDate()
  // `getDay` counts from Sunday; the shift makes Monday 0 and Sunday 6. March 2026 begins on a
  // Sunday, so it has 6 empty cells and its first day goes to column 7.
  return {
    emptyCells: (new Date(year, month, 1).getDay() + 6) % 7,
    days: Array.from({ length }, (_, index) => localDay(new Date(year, month, index + 1))),
  }
}

const STEPS: Record<string, (date: Date) => Date> = {
  // Steps by calendar parts, not by milliseconds, so a day of 23 or 25 hours is still one day.
  // `Date` carries over the edges: a week up from 1 March 2026 is 22 February.
  ArrowLeft: (date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() - 1),
  ArrowRight: (date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() + 1),
  ArrowUp: (date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() - 7),
  ArrowDown: (date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() + 7),
  // Without the limit of 28, a step back from 31 March would ask for 31 February and land in March
  // again.
  PageUp: (date) => new Date(date.getFullYear(), date.getMonth() - 1, Math.min(date.getDate(), 28)),
  PageDown: (date) => new Date(date.getFullYear(), date.getMonth() + 1, Math.min(date.getDate(), 28)),
}

/** A month in which a first and a last day are picked. The parent holds both. */
export function GlassRangeCalendar({ start, end, onPickStart, onPickEnd }: Props) {
  const [shown, setShown] = useState(() => {
    const first = dateOf(start || kyivToday())
    return { year: first.getFullYear(), month: first.getMonth() }
  })
  const grid = useRef<HTMLDivElement>(null)
  const focusNext = useRef<string | null>(null)
  const { emptyCells, days } = monthGrid(shown.year, shown.month)
  const today = kyivToday()
  // The end may have been picked before the start: 20 March and then 12 March give 12 as `low` and
  // 20 as `high`. Without an end both are the start, so that one day is marked.
  const [low, high] = [start, end || start].sort()
  // One day of the month is reached by Tab, the others from there by the arrow keys.
  const tabStop = days.find((day) => day === start) ?? days.find((day) => day === today) ?? days[0]
  const title = titleOf(new Date(shown.year, shown.month))

  useLayoutEffect(() => {
    // Waits for the render, since the button may belong to a month that was not on the page when
    // the key was pressed. After other renders the ref is empty and focus stays where it is.
    if (!focusNext.current) return
    grid.current?.querySelector<HTMLElement>(`[data-day="${focusNext.current}"]`)?.focus()
    focusNext.current = null
  })

  function turn(months: number) {
    const date = new Date(shown.year, shown.month + months)
    setShown({ year: date.getFullYear(), month: date.getMonth() })
  }

  function pick(day: string) {
    // Only a start without an end is completed by a press, on an earlier or the same day too.
    // Otherwise a new range begins and the old end is cleared.
    if (start && !end) return onPickEnd(day)
    onPickStart(day)
    onPickEnd(null)
  }

  function handleKeyDown(event: KeyboardEvent) {
    const day = event.target instanceof HTMLElement ? event.target.dataset.day : undefined
    const step = STEPS[event.key]
    // Keys without a step, such as Tab and Enter, keep their usual effect; the others must not
    // scroll the page.
    if (!day || !step) return
    event.preventDefault()
    const date = step(dateOf(day))
    focusNext.current = localDay(date)
    // A new object makes React render even when the month stays the same, and the focus moves only
    // after a render.
    setShown({ year: date.getFullYear(), month: date.getMonth() })
  }

  return (
    <div className="kx-cal">
      <div className="kx-cal-head">
        <button type="button" aria-label="Попередній місяць" onClick={() => turn(-1)}>
          <ChevronLeft size={16} />
        </button>
        <span aria-live="polite">{title}</span>
        <button type="button" aria-label="Наступний місяць" onClick={() => turn(1)}>
          <ChevronRight size={16} />
        </button>
      </div>
      <div className="kx-cal-grid" aria-hidden="true">
        {WEEKDAYS_MON_FIRST.map((name) => (
          <span key={name}>{name}</span>
        ))}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys are heard for the days inside */}
      <div ref={grid} className="kx-cal-grid" onKeyDown={handleKeyDown}>
        {days.map((day, index) => {
          const isEnd = day === low || day === high
          // With nothing picked, `low` and `high` are empty, so no day counts as between.
          const isBetween = Boolean(low && high && day > low && day < high)
          return (
            <button
              key={day}
              type="button"
              data-day={day}
              style={index ? undefined : { gridColumnStart: emptyCells + 1 }}
              className={isEnd ? 'selected' : isBetween ? 'between' : undefined}
              aria-label={dateOf(day).toLocaleDateString('uk-UA', DAY)}
              aria-pressed={isEnd || isBetween}
              aria-current={day === today ? 'date' : undefined}
              tabIndex={day === tabStop ? 0 : -1}
              onClick={() => pick(day)}
            >
              {index + 1}
            </button>
          )
        })}
      </div>
    </div>
  )
}
