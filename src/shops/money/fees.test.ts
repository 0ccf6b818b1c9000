import { expect, test } from 'vitest'
import { feeSummary, shopWithoutFees, withFee } from './fees'

const NONE = { cod_novapay_tariff: null, cod_novapay_bank: null, prom_payout: null }
test.each([
  ['cod_novapay_tariff', 'standard', ['standard', 'other', null], 'NovaPay «Стандартний» · виплати: не вказано'],
  ['cod_novapay_bank', 'novapay', ['universal', 'novapay', null], 'NovaPay «Універсальний» · виплати: не вказано'],
  ['prom_payout', 'account', [null, null, 'account'], 'NovaPay: не вказано · виплати на рахунок RozetkaPay'],
] as const)('choosing %s first', (field, value, settings, summary) => {
  const next = withFee(NONE, field, value)
  expect([next.cod_novapay_tariff, next.cod_novapay_bank, next.prom_payout]).toEqual(settings)
  expect(feeSummary(next, false)).toBe(summary)
  expect(feeSummary(next, true)).toBe('Простий прибуток: ціна − собівартість')
})

test('the shop that lacks its fees comes first', () => {
  const told = { id: 1, is_active: true, cod_novapay_tariff: 'standard', prom_payout: 'card' }
  const untold = { ...told, id: 2, prom_payout: null }
  expect(shopWithoutFees([told, untold])?.id).toBe(2)
  expect(shopWithoutFees([told, { ...untold, is_active: false }])?.id).toBe(1)
  expect(shopWithoutFees([{ ...told, is_active: false }])).toBeUndefined()
})
