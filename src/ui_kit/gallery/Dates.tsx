/*
 * Shows the date and period pickers around the current day, along with the CSV export button.
 * Dates travel as strings, and an empty string stands for a date not chosen. GlassDateRange and
 * GlassRangeCalendar share one range, so a choice in either shows in both.
 */
import { useState } from 'react'
import { kyivToday } from '@/core/time'
import { DateField } from '../DateField'
import { ExportCsvButton } from '../ExportCsvButton'
import { GlassDate } from '../GlassDate'
import { GlassDateRange } from '../GlassDateRange'
import { GlassRangeCalendar } from '../GlassRangeCalendar'
import { PeriodPicker } from '../PeriodPicker'
import { Section, Show } from './Show'

export default function Dates() {
  const today = kyivToday()
  // Keeps the hyphen at the end: '2026-12-26' gives '2026-12-', to which a two-digit day is added.
  // Days 05 and 20 exist in every month.
  const month = today.slice(0, 8)
  const [period, setPeriod] = useState('30d')
  // A custom period is one string with both ends in it, such as 'r:2026-12-05:2026-12-20'.
  const [custom, setCustom] = useState(`r:${month}05:${month}20`)
  const [day, setDay] = useState(today)
  const [term, setTerm] = useState(today)
  // A new start empties the end, which the calendar then gets as null. `onPickEnd` updates from
  // the latest state, so the end joins the start picked just before it, and a null end is stored
  // as an empty string.
  const [range, setRange] = useState<[string, string]>([`${month}05`, `${month}20`])
  return (
    <Section title="Дати">
      <Show name="PeriodPicker">
        <PeriodPicker value={period} onChange={setPeriod} />
        <PeriodPicker value={custom} onChange={setCustom} items={['7d', '30d', 'all']} />
      </Show>
      <Show name="GlassDate, GlassDateRange">
        <GlassDate value={day} onChange={setDay} max={today} ariaLabel="Дата платежу" />
        <GlassDate value="" onChange={() => {}} ariaLabel="Без дати" />
        <GlassDate value={day} onChange={() => {}} ariaLabel="Недоступна" disabled />
        <GlassDateRange from={range[0]} to={range[1]} onChange={(from, to) => setRange([from, to])} />
      </Show>
      <Show name="DateField">
        <DateField aria-label="Термін" value={term} onChange={setTerm} />
      </Show>
      <Show name="GlassRangeCalendar">
        <div style={{ width: 290 }}>
          <GlassRangeCalendar
            start={range[0]}
            end={range[1] || null}
            onPickStart={(start) => setRange([start, ''])}
            onPickEnd={(end) => setRange(([start]) => [start, end ?? ''])}
          />
        </div>
      </Show>
      <Show name="ExportCsvButton">
        <ExportCsvButton url="/api/orders/export" />
        <ExportCsvButton url="/api/no-such-address" size="md" label="Відмова сервера" />
      </Show>
    </Section>
  )
}
