import { isKeptToShops } from '@/core/access'
import { formatUah } from '@/core/format'
import { storedUser } from '@/core/session'
import type { PnlReport } from './pnl'

/** What the cost of goods that were made in a period holds besides their material. */
export interface MadeCosts {
  labor_cost: number
  overhead_cost: number
}

/** Shared, an expense would fall on ФОПи that a member kept to some doesn't even see: it begins as his own's. */
export const shopOfNewExpense = (shops: readonly { id: number }[]): number | null =>
  (isKeptToShops(storedUser() ?? {}) && shops[0]?.id) || null

/** What is counted already, or isn't though it looks so: the same sum would be missing, or be taken off twice. */
export function expenseNote(category: string, report: Partial<PnlReport> = {}, made?: MadeCosts): string | undefined {
  const { ads_hub_spend, own_shipping } = report
  if (category === 'ads' && ads_hub_spend)
    return `В Ads Hub за цей період вписано ${formatUah(ads_hub_spend)}. У «Фінанси» ця сума сама не потрапляє.`
  if (category === 'salary' && made?.labor_cost)
    return `У собівартості виробленого вже є ${formatUah(made.labor_cost)} праці: не вписуйте її вдруге.`
  if (category === 'rent' && made?.overhead_cost)
    return `У собівартості виробленого вже є ${formatUah(made.overhead_cost)} накладних (електрика, газ, оренда…): не вписуйте їх вдруге.`
  if (category !== 'shipping') return
  const counted = own_shipping ? ` (${formatUah(own_shipping)} за цей період)` : ''
  return `Доставку за ваш рахунок${counted} вже віднято в прибутку замовлень: впишіть лише решту.`
}
