/*
 * Says which tabs there are and what each of them draws. drawingOf starts from an empty drawing
 * and its helpers fill the series and the legend together, so that the two agree; a tab then
 * overrides the number format or the zero flag where the defaults for money don't suit. The
 * colours are shared with the tooltip.
 */
import { formatNumber } from '@/core/format'
import type { MoneyFormat } from '@/core/useMoneyFormat'
import type { LegendItem } from '@/ui_kit/charts/ChartLegend'
import type { ChartBars, ChartLine } from '@/ui_kit/charts/plot'
import type { SegOption } from '@/ui_kit/GlassSeg'
import { averageCheck, marginOf, type SalesPoint } from './series'

export type ChartTab = 'money' | 'orders' | 'aov' | 'margin'

export const ACCENT = 'var(--viz-series-1)'
export const NEUTRAL = 'var(--viz-bar)'
export const MUTED = 'var(--viz-muted)'

/**
 * The first tab is the fallback for a choice that is not on offer, so the order matters. Apart
 * from orders every tab would give revenue away, and the margin needs a profit.
 */
export function chartTabs(isRevenueHidden: boolean, hasProfit: boolean, isMobile: boolean): SegOption<ChartTab>[] {
  if (isRevenueHidden) return [['orders', 'Замовлення']]
  const tabs: SegOption<ChartTab>[] = [
    ['money', 'Гроші'],
    ['orders', 'Замовлення'],
    ['aov', isMobile ? 'Чек' : 'Середній чек'],
  ]
  return hasProfit ? [...tabs, ['margin', 'Маржа']] : tabs
}

/** What a tab draws. */
export interface Drawing {
  bars: ChartBars[]
  lines: ChartLine[]
  legend: LegendItem[]
  yFmt: (value: number) => string
  zero: boolean
}
interface Wanted {
  points: readonly SalesPoint[]
  isByDay: boolean
  hasProfit: boolean
  isCompared: boolean
  M: MoneyFormat
}

/**
 * Serves the money tab and the separate profit chart alike. Days without a known profit stay null
 * and don't become zero.
 */
export const profitLine = (points: readonly SalesPoint[]): ChartLine => ({
  key: 'profit',
  color: ACCENT,
  width: 2,
  dashedTail: true,
  values: points.map(({ profit }) => profit),
})

export function drawingOf(tab: ChartTab, { points, isByDay, hasProfit, isCompared, M }: Wanted): Drawing {
  const drawing: Drawing = { bars: [], lines: [], legend: [], yFmt: M.compact, zero: true }
  // The label is also the key, so labels must differ within one drawing.
  function addBars(label: string, color: string, values: ChartBars['values']) {
    drawing.bars.push({ key: label, color, values })
    drawing.legend.push({ label, color, bar: true })
  }
  function addLine(label: string, line: Omit<ChartLine, 'key'>) {
    // What is added later lies beneath: the month before must not cover this one.
    drawing.lines.unshift({ ...line, key: label })
    // The legend is appended to while the lines are prepended, so it still names the current
    // period first.
    drawing.legend.push({ label, color: line.color })
  }
  function addMonthBefore(label: string, figureOf: (before: NonNullable<SalesPoint['before']>) => number | null) {
    // A point without a `before` gives undefined here and not a figure. The values reach the
    // drawing only when the comparison is on.
    const values = points.map(({ before }) => before && figureOf(before))
    if (isCompared) addLine(label, { color: MUTED, width: 1, dashed: true, values })
  }
  const all = (field: 'revenue' | 'orders' | 'profit') => points.map((point) => point[field])

  switch (tab) {
    case 'money':
      addBars('Виручка', NEUTRAL, all('revenue'))
      // addLine puts the label in place of the key that profitLine sets.
      if (hasProfit && isByDay) addLine('Прибуток', profitLine(points))
      // Sums of weeks or months stand as bars beside the revenue, not as a line.
      if (hasProfit && !isByDay) addBars('Прибуток', ACCENT, all('profit'))
      addMonthBefore('Виручка місяць тому', ({ revenue }) => revenue)
      return drawing
    case 'orders':
      addBars('Замовлення', ACCENT, all('orders'))
      addMonthBefore('Минулий період', ({ orders }) => orders)
      // Orders are whole, so a tick such as 0.5 gets an empty label.
      return { ...drawing, yFmt: (count) => (Number.isInteger(count) ? formatNumber(count) : '') }
    case 'aov':
      addLine('Середній чек', { color: ACCENT, width: 2, values: points.map(averageCheck) })
      addMonthBefore('Минулий період', averageCheck)
      // Average checks may all lie far from zero.
      return { ...drawing, zero: false }
    case 'margin':
      addLine('Маржа', { color: ACCENT, width: 2, values: points.map(marginOf) })
      // Margins come as percentages already: a profit of 200 on 500 gives 40, written as 40%.
      return { ...drawing, yFmt: (margin) => `${Math.round(margin)}%` }
  }
}
