import { useState } from 'react'
import { readText, writeText } from '@/core/storage'
import { financePeriodRange } from '../financePeriods'
import { PNL_GROUPINGS, type PnlGrouping } from '../pnl'

interface Choice {
  period: string
  group: PnlGrouping
}

const keptChoice = (): Choice => ({
  period: readText('kx_fin_period') || 'month',
  group: PNL_GROUPINGS.find(([key]) => key === readText('kx_fin_group'))?.[0] ?? 'fop',
})

/** Period and grouping of the finance page. The browser remembers both, but not the days of an own period. */
export function useReportChoice() {
  const [choice, setChoice] = useState(keptChoice)
  const [customRange, setCustomRange] = useState(() => financePeriodRange('month'))
  function choose(change: Partial<Choice>) {
    const next = { ...choice, ...change }
    writeText('kx_fin_period', next.period)
    writeText('kx_fin_group', next.group)
    setChoice(next)
  }
  const range = choice.period === 'custom' ? customRange : financePeriodRange(choice.period)
  return { ...choice, range, choose, setCustomRange }
}
