import { localDay } from '@/core/time'

/** This month and the five before it, newest first. */
export const actMonths = (today: string) =>
  Array.from({ length: 6 }, (_, back) => {
    const first = new Date(Number(today.slice(0, 4)), Number(today.slice(5, 7)) - 1 - back, 1)
    const label = first.toLocaleDateString('uk-UA', { month: 'long', year: 'numeric' })
    return { month: localDay(first).slice(0, 7), label }
  })
