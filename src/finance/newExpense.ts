import { isKeptToShops } from '@/core/access'
import { formatUah } from '@/core/format'
import { storedUser } from '@/core/session'
import type { PnlReport } from './pnl'

/** Shared, an expense would fall on ФОПи that a member kept to some doesn't even see: it begins as his own's. */
export const shopOfNewExpense = (shops: readonly { id: number }[]): number | null =>
  (isKeptToShops(storedUser() ?? {}) && shops[0]?.id) || null

/** Whoever enters his advertising in the Ads Hub day by day would take it for counted. */
export const adsHubNote = (category: string, { ads_hub_spend }: Partial<PnlReport> = {}): string | undefined =>
  category === 'ads' && ads_hub_spend
    ? `В Ads Hub за цей період вписано ${formatUah(ads_hub_spend)}. У «Фінанси» ця сума сама не потрапляє.`
    : undefined
