import { field } from '../core/fields'

export const RIGHT = { right: 'production' } as const
/** For what moves goods or raw material, and for what is gone for good. */
export const STOCK_RIGHT = { ...RIGHT, also: 'stock_edit' } as const

const MOST = 1_000_000_000
export const quantityField = (least = 0) => field.number(least, MOST)
/** The least that three decimals can hold. */
export const someQuantityField = () => quantityField(0.001)
export const daysField = () => field.whole(0, 36_500)
/** Left out or empty, it is `null`. */
export const optionalText = (longest = 200) => field.maybe(field.text(longest)).transform((text) => text || null)
export const optionalId = () => field.maybe(field.id()).transform((id) => id || null)

export const newestFirst = <T extends { id: number }>(records: readonly T[]) => records.toSorted((a, b) => b.id - a.id)
export const byName = <T extends { name: string }>(records: readonly T[]) =>
  records.toSorted((a, b) => a.name.localeCompare(b.name, 'uk'))
