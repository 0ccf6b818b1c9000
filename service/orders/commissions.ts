import { entryOf } from '@/core/collections'
import type { MarketKey } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { rowNow } from '../stock/stockFacts'

/** Share of a sale that a marketplace keeps, by category of goods; the first figure is for all others. Kasta tells none. */
const COMMISSIONS: Record<MarketKey, { usual: number; by: Record<string, number> } | null> = {
  prom: {
    usual: 0.09,
    by: { 'Гаджети й зарядки': 0.062, 'Світло й звук': 0.068, Одяг: 0.145, 'Дитячі товари': 0.112 },
  },
  rozetka: {
    usual: 0.15,
    by: { 'Гаджети й зарядки': 0.11, 'Світло й звук': 0.12, Одяг: 0.2, 'Посуд і кухня': 0.16 },
  },
  epicentr: { usual: 0.12, by: { 'Інструмент і авто': 0.1 } },
  kasta: null,
}

interface PricedLine {
  sku: string
  price: number
  quantity: number
}
/** Exact once the sale is done; before that the server reckons with the category's usual share. */
export function commissionOf(store: Store, marketplace: string, lines: readonly PricedLine[]) {
  const rates = entryOf(COMMISSIONS, marketplace)
  if (!rates) return { commission: rates === null ? null : 0, commission_source: 'none' as const }
  const commission = lines.reduce((sum, { sku, price, quantity }) => {
    const category = rowNow(store, sku)?.category ?? ''
    return sum + price * quantity * (rates.by[category] ?? rates.usual)
  }, 0)
  return { commission: rounded(commission), commission_source: 'estimate' as const }
}
