import { DAY } from '@/core/durations'
import { formatUah } from '@/core/format'
import { kyivToday } from '@/core/time'
import type { DeliveryStatusRecord } from './order'

/** Paid storage at the carrier's branch: from when, and how much so far. */
interface PaidStorageNote {
  /** It costs money already. */
  late: boolean
  /** From tomorrow on. */
  soon: boolean
  short: string
  text: string
}

function readDay(text: string): string | null {
  const [, isoDay] = /^(\d{4}-\d{2}-\d{2})/.exec(text) ?? []
  if (isoDay) return isoDay
  const [, day, month, year] = /^(\d{2})\.(\d{2})\.(\d{4})/.exec(text) ?? []
  return day ? `${year}-${month}-${day}` : null
}

export function paidStorageNote(state: DeliveryStatusRecord | null | undefined): PaidStorageNote | null {
  const { storage, category } = state ?? {}
  const from = category === 'arrived' && storage?.paid_from ? readDay(storage.paid_from) : null
  if (!from) return null
  const days = Math.round((Date.parse(from) - Date.parse(kyivToday())) / DAY)
  if (Number.isNaN(days)) return null
  const date = `${from.slice(8)}.${from.slice(5, 7)}`
  const charged = Number(storage?.price) > 0 ? ` · нараховано ${formatUah(storage?.price, { unit: 'грн' })}` : ''
  const when = days === 1 ? 'завтра' : `через ${days} дн.`
  return {
    late: days <= 0,
    soon: days === 1,
    short: `платне з ${date}`,
    text: `Платне зберігання з ${date}${days <= 0 ? charged : ` — ${when}`}`,
  }
}
