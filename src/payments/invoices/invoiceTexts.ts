import { formatUah } from '@/core/format'
import { parseServerDate } from '@/core/time'

export const invoiceSum = (sum: number | null | undefined) => formatUah(sum ?? 0, { digits: 'exact' })

const DAY = { day: '2-digit', month: '2-digit', year: 'numeric' } as const

export const invoiceDay = (time: string | null) => parseServerDate(time)?.toLocaleDateString('uk-UA', DAY) ?? ''
export const invoiceTime = (time: string | null) =>
  parseServerDate(time)?.toLocaleString('uk-UA', { ...DAY, hour: '2-digit', minute: '2-digit' }) ?? ''
