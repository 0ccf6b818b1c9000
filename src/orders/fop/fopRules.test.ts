import { expect, test } from 'vitest'
import type { FopRoutingRule } from '../order'
import { ruleText, shopName } from './fopRules'

const RULE: FopRoutingRule = { id: 1, marketplace: '', delivery: '', payment: '', category: '', shop_id: 2 }
test.each([
  [{}, ''],
  [{ payment: 'invoice', marketplace: 'rozetka', category: 'чай' }, 'Розетка · На рахунок · «чай»'],
  [{ marketplace: 'woocommerce' }, 'Будь-який майданчик'],
] as const)('rule %o reads "%s"', (change, text) => {
  expect(ruleText({ ...RULE, ...change })).toBe(text)
})
test('a ФОП has a name, also when it is gone', () => {
  expect(shopName(2, [{ id: 2, name: 'ФОП Коваль' }])).toBe('ФОП Коваль')
  expect(shopName(2, [])).toBe('ФОП #2')
})
