import type { ShopRecord } from '@/core/shop'
import { type OrderDeduction, paymentKind } from '@/orders/order'
import type { Store } from './facts'
import { rounded } from './money'
import type { OrderFacts } from './orderFacts'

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
  return { commission: rounded(commission), commission_source: 'estimate' as const }
}

type FeeSettings = Pick<ShopRecord, 'cod_novapay_tariff' | 'cod_novapay_bank' | 'prom_payout'>

/** What else is kept back from a sale, by the tariffs that the seller chose for the ФОП. */
export function deductionsOf(order: OrderFacts, shop: FeeSettings | undefined): OrderDeduction[] {
  const share = (label: string, percent: number, note: string): OrderDeduction => ({
    label,
    amount: rounded((order.amount_total * percent) / 100),
    source: 'tariff',
    is_estimate: true,
    note,
  })
  const kind = paymentKind(order.payment_option_name)
  if (kind === 'cod' && order.marketplace !== 'rozetka') {
    const isOwnBank = shop?.cod_novapay_bank === 'novapay'
    const percent = (shop?.cod_novapay_tariff === 'standard' ? 1.5 : 1) + (isOwnBank ? 0 : 0.3)
    return [share('Накладений платіж', percent, `NovaPay, ${percent.toLocaleString('uk-UA')}% від суми`)]
  }
  if (kind !== 'online') return []
  const isAccount = shop?.prom_payout === 'account'
  if (order.marketplace === 'prom')
    return [share('Прийом Пром-оплати', isAccount ? 2.5 : 3.5, 'За тарифом Пром-оплати для виплат, що обрані у ФОПі')]
  if (order.marketplace === 'rozetka')
    return [share('Прийом RozetkaPay', isAccount ? 1 : 1.5, 'За тарифом RozetkaPay для виплат, що обрані у ФОПі')]
  return [{ label: 'Прийом оплати', amount: 0, source: 'unknown', is_estimate: false, note: '' }]
}
