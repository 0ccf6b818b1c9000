import { formatUah } from '@/core/format'

/** "1 250" or "1 250,50"; nothing for what is no number. */
export function formatDropMoney(value: unknown): string {
  const sum = Number(value)
  if (!Number.isFinite(sum)) return ''
  const [whole = '', kopecks] = (Number.isInteger(sum) ? String(sum) : sum.toFixed(2)).split('.')
  return whole.replace(/\B(?=(\d{3})+$)/g, ' ') + (kopecks ? `,${kopecks}` : '')
}

/** An IBAN or a card, however it was typed. */
export const groupBy4 = (value: string | null | undefined): string =>
  (value ?? '').replace(/\s/g, '').replace(/(.{4})(?=.)/g, '$1 ')

/** What a field for a sum keeps of what is typed. */
export const sumCharacters = (typed: string) => typed.replace(/[^\d.,]/g, '')

export const signTone = (sum: number) => (sum < 0 ? 'negative' : sum > 0 ? 'positive' : undefined)

/** A sum on the seller's side: kopecks only where there are any. */
export const formatUahText = (sum: number | null | undefined) => formatUah(sum ?? 0, { unit: 'грн', digits: 'exact' })
