import type { ShopRecord } from '@/core/shop'
import type { FeeSettings } from '../shopsContract'

/** What is counted for a shop that has told nothing. */
export const USUAL_FEES = { cod_novapay_tariff: 'universal', cod_novapay_bank: 'other', prom_payout: 'card' } as const

/** Tariff and bank only mean something together: choosing one fills the other with what was counted so far. */
export function withFee(fees: FeeSettings, field: keyof FeeSettings, value: string): FeeSettings {
  const next = { ...fees, [field]: value }
  if (field === 'cod_novapay_tariff') next.cod_novapay_bank ??= USUAL_FEES.cod_novapay_bank
  if (field === 'cod_novapay_bank') next.cod_novapay_tariff ??= USUAL_FEES.cod_novapay_tariff
  return next
}

export function feeSummary({ cod_novapay_tariff, cod_novapay_bank, prom_payout }: FeeSettings, isSimple: boolean) {
  if (isSimple) return 'Простий прибуток: ціна − собівартість'
  const tariff = cod_novapay_tariff === 'standard' ? 'Стандартний' : 'Універсальний'
  const payouts: Record<string, string> = { account: 'виплати на рахунок RozetkaPay', card: 'виплати на картку' }
  return [
    cod_novapay_tariff && cod_novapay_bank ? `NovaPay «${tariff}»` : 'NovaPay: не вказано',
    payouts[prom_payout ?? ''] ?? 'виплати: не вказано',
  ].join(' · ')
}

type Active = Pick<ShopRecord, 'id' | 'is_active' | 'cod_novapay_tariff' | 'prom_payout'>

/** The shop whose fees are to be told next: the first that lacks some, else the first. */
export function shopWithoutFees(shops: readonly Active[]): Active | undefined {
  const active = shops.filter((shop) => shop.is_active !== false)
  return active.find((shop) => !shop.cod_novapay_tariff || !shop.prom_payout) ?? active[0]
}
