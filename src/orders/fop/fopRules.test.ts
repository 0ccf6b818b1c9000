import { expect, test } from 'vitest'
import type { FopRoutingRule } from '../order'
import { ruleShop, ruleText } from './fopRules'

const RULE: FopRoutingRule = { id: 1, marketplace: '', delivery: '', payment: '', category: '', shop_id: 2 }
test.each([
  [{}, ''],
  [{ payment: 'invoice', marketplace: 'rozetka', category: 'чай' }, 'Розетка · На рахунок · «чай»'],
  [{ marketplace: 'woocommerce' }, 'Будь-який майданчик'],
] as const)('rule %o reads "%s"', (change, text) => {
  expect(ruleText({ ...RULE, ...change })).toBe(text)
})
test('a rule names its ФОП, also when that one is gone', () => {
  expect(ruleShop(RULE, [{ id: 2, name: 'ФОП Коваль' }])).toBe('ФОП Коваль')
  expect(ruleShop(RULE, [])).toBe('ФОП #2')
})
