import { afterEach, expect, test, vi } from 'vitest'
import type { FinanceField } from '@/core/session'
import type { OrderEconomicsRecord } from '../order'
import { moneyRows, orderFinanceSummary, profitHidden } from './finance'

/** A member to whom these figures are closed. */
function hide(...hidden_fields: FinanceField[]) {
  const user = JSON.stringify({ is_sub: true, permissions: { sections: [], hidden_fields } })
  vi.stubGlobal('localStorage', { getItem: () => user })
}
afterEach(() => vi.unstubAllGlobals())

const econ = (more: Partial<OrderEconomicsRecord> = {}): OrderEconomicsRecord => ({
  revenue: 1000,
  commission: 150,
  commission_source: 'exact',
  deductions: [{ label: 'Еквайринг', amount: 15, source: 'tariff', is_estimate: true, note: '' }],
  cogs: 400,
  profit: 435,
  margin_pct: 43.5,
  outcome: null,
  ...more,
})
const plain = (text = '') => text.replace(/\s/g, ' ')
const shown = (record: OrderEconomicsRecord, marketplace = 'prom') => {
  const { rows, profit } = moneyRows(record, marketplace)
  return [...rows, ...(profit ? [profit] : [])].map(({ label, value, more = '' }) => plain(`${label}: ${value}${more}`))
}

test('an ordinary sale', () => {
  expect(shown(econ())).toEqual([
    'Ціна: 1 000 грн',
    'Комісія майданчика: −150 грн',
    'Еквайринг: −15 грн',
    'Собівартість: −400 грн',
    'Прибуток: 435 грн · 43,5%',
  ])
  expect(plain(orderFinanceSummary(econ()))).toBe('≈ Прибуток 435 грн · 43,5%')
})

test('a refused parcel costs only what nobody gives back', () => {
  const refused = econ({ outcome: 'refused', commission: 0, profit: -80, margin_pct: null })
  expect(shown(refused)).toEqual(['Ціна: 1 000 грн', 'Еквайринг: −15 грн', 'Прибуток: −80 грн'])
  expect(orderFinanceSummary({ ...refused, outcome: 'canceled' })).toBe('скасовано')
})

test.each([
  ['manual', 'немає'],
  ['epicentr', 'невідома'],
])('%s without a commission: %s', (marketplace, word) => {
  const rows = shown(econ({ commission: 0, commission_source: 'none', cogs: null, profit: null }), marketplace)
  expect(rows).toContain(`Комісія майданчика: ${word}`)
  expect(rows).toContain('Собівартість: не вказана')
  expect(rows).toContain('Прибуток: собівартість не вказана')
})

test('a charge without a tariff is not guessed', () => {
  const unknown = { label: 'Прийом оплати', amount: 0, source: 'unknown', is_estimate: false, note: '' }
  expect(moneyRows(econ({ deductions: [unknown] }), 'prom').rows[2]).toMatchObject({
    value: '—',
    mark: { text: 'невідомо', title: 'У тарифах немає даних — суму не вгадуємо' },
  })
})

test.each<[FinanceField[], string[], string]>([
  [['profit'], ['Ціна', 'Комісія майданчика'], '≈ Комісія 150 грн'],
  [['commission'], ['Ціна', 'Собівартість', 'Прибуток'], '≈ Прибуток 435 грн · 43,5%'],
  [['cogs'], ['Ціна', 'Комісія майданчика', 'Еквайринг', 'Прибуток'], '≈ Прибуток 435 грн · 43,5%'],
])('with %j closed there are %j', (hidden, labels, summary) => {
  hide(...hidden)
  expect(shown(econ()).map((row) => row.split(':')[0])).toEqual(labels)
  expect(plain(orderFinanceSummary(econ()))).toBe(summary)
  expect(profitHidden()).toBe(false)
})

test('with profit and commission closed there is no such section', () => {
  hide('profit', 'commission')
  expect(profitHidden()).toBe(true)
})
