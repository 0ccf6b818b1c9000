import { decimalComma, formatNumber, parseAmount } from '@/core/format'
import { formatUahPrecise } from '@/finance/uah'

/** Up to two decimals, whatever the account prefers elsewhere. */
export const formatUahSign = (sum: number | null | undefined) => formatUahPrecise(sum || 0)
export const formatQty = (qty: number | null | undefined) => formatNumber(qty || 0, 3)

export const decimalOrZero = (text: string) => parseAmount(text) ?? 0
export const wholeOrZero = (text: string) => Math.trunc(decimalOrZero(text))
export const isBlank = (text: string) => text.trim() === ''
export const textOrNull = (text: string) => text.trim() || null
/** A stored figure as it stands in a field. */
export const fieldText = (figure: number | null | undefined) => decimalComma(Number((figure ?? 0).toFixed(6)))
