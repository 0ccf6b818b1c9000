import { useState } from 'react'
import { readText, writeText } from '@/core/storage'
import { type DateRange, financePeriodRange } from '../financePeriods'
import { PNL_GROUPINGS, type PnlGrouping } from '../pnl'

interface Choice {
  period: string
  group: PnlGrouping
}

const keptChoice = (): Choice => ({
  period: readText('kx_fin_period') || 'month',
  group: PNL_GROUPINGS.find(([key]) => key === readText('kx_fin_group'))?.[0] ?? 'fop',
})

/** Whoever enters a missing cost comes back to the month that he was looking at. */
let lastOwnRange: DateRange | undefined

/** Period and grouping of the finance page. The browser remembers both, but the days of an own period only until a reload. */
export function useReportChoice() {
  const [choice, setChoice] = useState(keptChoice)
  const [customRange, setRange] = useState(() => lastOwnRange ?? financePeriodRange('month'))
  function setCustomRange(range: DateRange) {
    lastOwnRange = range
    setRange(range)
  }
  function choose(change: Partial<Choice>) {
    const next = { ...choice, ...change }
    writeText('kx_fin_period', next.period)
    writeText('kx_fin_group', next.group)
    setChoice(next)
  }
  const range = choice.period === 'custom' ? customRange : financePeriodRange(choice.period)
  return { ...choice, range, choose, setCustomRange }
}
