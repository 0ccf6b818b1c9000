import type { Store } from './facts'

/** Share of a sale that a marketplace keeps, by category of goods; the first figure is for all others. */
const COMMISSIONS: Record<string, { usual: number; by: Record<string, number> }> = {
  prom: {
    usual: 0.09,
    by: { 'Гаджети й зарядки': 0.062, 'Світло й звук': 0.068, Одяг: 0.145, 'Дитячі товари': 0.112 },
  },
  rozetka: {
    usual: 0.15,
    by: { 'Гаджети й зарядки': 0.11, 'Світло й звук': 0.12, Одяг: 0.2, 'Посуд і кухня': 0.16 },
  },
  epicentr: { usual: 0.12, by: { 'Інструмент і авто': 0.1 } },
}
const cents = (sum: number) => Math.round(sum * 100) / 100

interface SoldLine {
  sku: string
  price: number
  quantity: number
}
/** Exact once the sale is done; before that the server reckons with the category's usual share. Kasta tells nothing. */
export function commissionOf(store: Store, marketplace: string, lines: readonly SoldLine[]) {
  const rates = COMMISSIONS[marketplace]
  if (!rates) return { commission: marketplace === 'kasta' ? null : 0, commission_source: 'none' as const }
  const commission = lines.reduce((sum, { sku, price, quantity }) => {
    const category = store.stock.get(sku)?.category ?? ''
    return sum + price * quantity * (rates.by[category] ?? rates.usual)
  }, 0)
  return { commission: cents(commission), commission_source: 'estimate' as const }
}
