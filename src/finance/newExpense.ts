import { isKeptToShops } from '@/core/access'
import { storedUser } from '@/core/session'

/** Shared, an expense would fall on ФОПи that a member kept to some doesn't even see: it begins as his own's. */
export const shopOfNewExpense = (shops: readonly { id: number }[]): number | null =>
  (isKeptToShops(storedUser() ?? {}) && shops[0]?.id) || null
