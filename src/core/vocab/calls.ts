/**
 * Turns a call's raw fields into a Ukrainian title and its seconds into text, taking null and
 * absent values in both.
 */
interface Call {
  direction?: string | null
  disposition?: string | null
  billsec?: number | null
  provider?: string | null
}
const PROVIDER_NAMES: Record<string, string> = { stream: 'Stream', echat: 'Viber' }

export function callTitle({ direction, disposition, billsec, provider }: Call): string {
  // Either sign is enough: 12 billed seconds make a call answered even without a disposition.
  const isAnswered = disposition === 'ANSWER' || (billsec ?? 0) > 0
  const title =
    direction === 'out' ? (isAnswered ? 'Вихідний' : 'Вихідний · без відповіді') : isAnswered ? 'Вхідний' : 'Пропущений'
  const name = PROVIDER_NAMES[provider ?? '']
  return name ? `${title} · ${name}` : title
}

/**
 * Fractions are cut off, so 59.9 gives 59 seconds; null gives 0.
 */
export function formatCallDuration(seconds: number | null | undefined): string {
  const whole = Math.floor(seconds ?? 0)
  const minutes = Math.floor(whole / 60)
  return minutes > 0 ? `${minutes} хв ${whole % 60} с` : `${whole} с`
}
