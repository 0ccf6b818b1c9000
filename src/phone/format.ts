import type { Currency } from '@/core/currency'
import { formatNumber, formatOwnSum, formatUah, pluralForm, toHundredths } from '@/core/format'
import { clockOf, formatDay, isoToDmy, localDay, localToday, parseServerDate } from '@/core/time'
import type { OrderRecord } from '@/orders/order'

type Figure = number | string | null | undefined
const numberOf = (value: Figure) => Number(value) || 0

/** The root copies the display currency here before it draws. `rate` is hryvnias per dollar, 0 while unknown. */
export const mobileMoneyCurrency: { code: Currency; rate: number } = { code: 'UAH', rate: 0 }

const isInDollars = () => mobileMoneyCurrency.code === 'USD' && mobileMoneyCurrency.rate > 0
const inDollars = (sum: number) => toHundredths(sum / mobileMoneyCurrency.rate)

export function mobileFormatMoney(amount: Figure): string {
  const sum = numberOf(amount)
  return isInDollars() ? `${formatOwnSum(inDollars(sum))} $` : formatUah(sum)
}

/** Of one piece: with its kopecks, or the total beside it would not follow. */
export const mobileFormatRate = (price: Figure): string =>
  isInDollars() ? mobileFormatMoney(price) : formatUah(price, { digits: 'rate' })

export const formatSignedMoney = (amount: Figure) =>
  `${numberOf(amount) < 0 ? '−' : ''}${mobileFormatMoney(Math.abs(numberOf(amount)))}`

/** A profit that cannot be told is no zero. */
export const formatProfit = (profit: number | null) => (profit === null ? '—' : formatSignedMoney(profit))

export function signColour(amount: Figure): string {
  if (numberOf(amount) === 0) return 'var(--kx-text)'
  return numberOf(amount) > 0 ? '#37D889' : '#FF6B6B'
}

export const mobileFormatQty = (quantity: Figure) => formatNumber(numberOf(quantity), 3)

/** For an axis, without a unit. */
export function mobileCompactMoney(sum: number): string {
  const value = isInDollars() ? inDollars(sum) : sum
  return value >= 1000 ? `${(value / 1000).toFixed(value < 10_000 ? 1 : 0)}к` : String(Math.round(value))
}

export const pluralOrders = (count: number) => pluralForm(count, 'замовлення', 'замовлення', 'замовлень')

export function formatChatTime(time: string | null | undefined): string {
  const date = parseServerDate(time)
  if (!date) return ''
  return localDay(date) === localToday() ? clockOf(date) : formatDay(time)
}

export const formatIsoDateUa = (day: string | null | undefined) => isoToDmy(day) || '—'
export const localIsoDate = localDay

export const cleanProviderName = (name: string | null | undefined) => (name ?? '').replace(/^магазин[иы]?\s+/i, '')

/** Two channels or two shops may have an order of the same number. */
export type OrderRef = Pick<OrderRecord, 'id' | 'marketplace' | 'shop_id'>
export const mobileOrderKey = (order: OrderRef) => `${order.shop_id}|${order.marketplace}|${order.id}`
export const isSameOrder = (one: OrderRef, other: OrderRef) => mobileOrderKey(one) === mobileOrderKey(other)
