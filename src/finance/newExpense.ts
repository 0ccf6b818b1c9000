import { isKeptToShops } from '@/core/access'
import { formatUah } from '@/core/format'
import { storedUser } from '@/core/session'
import type { PnlReport } from './pnl'

/** Shared, an expense would fall on ФОПи that a member kept to some doesn't even see: it begins as his own's. */
export const shopOfNewExpense = (shops: readonly { id: number }[]): number | null =>
  (isKeptToShops(storedUser() ?? {}) && shops[0]?.id) || null

/** What is counted already, or isn't though it looks so: the same sum would be missing, or be taken off twice. */
export function expenseNote(category: string, report: Partial<PnlReport> = {}): string | undefined {
  const { ads_hub_spend, own_shipping } = report
  if (category === 'ads' && ads_hub_spend)
    return `В Ads Hub за цей період вписано ${formatUah(ads_hub_spend)}. У «Фінанси» ця сума сама не потрапляє.`
  if (category !== 'shipping') return
  const counted = own_shipping ? ` (${formatUah(own_shipping)} за цей період)` : ''
  return `Доставку за ваш рахунок${counted} вже віднято в прибутку замовлень: впишіть лише решту.`
}
