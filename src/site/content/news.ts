import type { FeatureEntry } from '@/core/shell'

export type NewsEntry = Pick<FeatureEntry, 'addedAt' | 'title'> & Partial<Pick<FeatureEntry, 'desc' | 'cat' | 'where'>>

/** An entry that opens by telling what is missing is no news. */
const MISSING = /поки немає|не завантажує|не дає списку/i

/** Newest first; those of one day keep their order. */
export function newsFrom(entries?: readonly (NewsEntry | null | undefined)[] | null): NewsEntry[] {
  return (entries ?? [])
    .flatMap((entry) => (entry?.addedAt && entry.title && !MISSING.test((entry.desc ?? '').slice(0, 160)) ? entry : []))
    .sort((a, b) => Number(b.addedAt > a.addedAt) - Number(b.addedAt < a.addedAt))
}

const MONTHS = [
  ['січня', 'Січень'],
  ['лютого', 'Лютий'],
  ['березня', 'Березень'],
  ['квітня', 'Квітень'],
  ['травня', 'Травень'],
  ['червня', 'Червень'],
  ['липня', 'Липень'],
  ['серпня', 'Серпень'],
  ['вересня', 'Вересень'],
  ['жовтня', 'Жовтень'],
  ['листопада', 'Листопад'],
  ['грудня', 'Грудень'],
] as const

/** "2026-11-06" → "6 листопада 2026"; empty for anything else. */
export function fmtDateUa(date?: string | null): string {
  const [year, month = 0, day] = (date ?? '').split('-').map(Number)
  const name = MONTHS[month - 1]?.[0]
  return year && name && day ? `${day} ${name} ${year}` : ''
}

/** "2026-11" → "Листопад 2026". */
export function monthHeading(key: string): string {
  const [year, month = 0] = key.split('-').map(Number)
  const name = MONTHS[month - 1]?.[1]
  return name ? `${name} ${year}` : ''
}

export const dateLine = ({ addedAt, cat }: NewsEntry) => (cat ? `${fmtDateUa(addedAt)} · ${cat}` : fmtDateUa(addedAt))

/** Cuts at a blank, unless that would cost more than 20 characters. */
export function shortText(text?: string | null, most = 170): string {
  const whole = text ?? ''
  if (whole.length <= most) return whole
  return `${whole.slice(0, Math.max(whole.slice(0, most).lastIndexOf(' '), most - 20, 0))}…`
}

/** For news that is sorted by date. */
export function groupByMonth(news: readonly NewsEntry[]) {
  const groups: { key: string; entries: NewsEntry[] }[] = []
  for (const entry of news) {
    const key = entry.addedAt.slice(0, 7)
    const last = groups.at(-1)
    if (last?.key === key) last.entries.push(entry)
    else groups.push({ key, entries: [entry] })
  }
  return groups
}
