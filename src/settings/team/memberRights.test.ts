/*
 * Checks the way of a member's rights from the stored record to the editor's form and back, the
 * settling of two people's changes, and the one-line summary. The cases are mostly older or
 * partial records, where a missing field has to be read in a fixed way.
 */
import { expect, test } from 'vitest'
import { DEFAULT_ACTIONS } from '@/core/access'
import type { MemberPermissions } from '@/core/session'
import { formToPermissions, memberSummary, permissionsToForm, settledRights } from './memberRights'

// A missing `actions` and an empty one differ: the first record gets DEFAULT_ACTIONS and the
// section 'pos' as well, the third keeps its empty list and 'orders' alone. Hidden revenue turns
// `bank` off unless the record itself says `bank: true`, as the last one does.
test.each<[MemberPermissions, object]>([
  [{ sections: ['orders'] }, { sections: ['orders', 'pos'], actions: DEFAULT_ACTIONS, bank: true, role: 'custom' }],
  [
    { sections: [], hide_finance: true },
    { hidden_fields: ['revenue', 'profit', 'commission', 'cogs', 'ltv'], bank: false },
  ],
  [
    { sections: ['orders'], actions: [], hidden_fields: ['revenue'] },
    { sections: ['orders'], actions: [], bank: false },
  ],
  [{ sections: [], actions: [], hidden_fields: ['revenue'], bank: true }, { bank: true }],
])('%j keeps its rights when it is saved unchanged', (record, saved) => {
  // `toMatchObject` compares just the fields named in `saved`, so a case may list no more than
  // what it is about.
  expect(formToPermissions(permissionsToForm(record))).toMatchObject(saved)
})

test('a role that was chosen while a colleague ticked rights allows no more than itself', () => {
  const cashier = permissionsToForm(undefined, 'cashier')
  const both = { ...cashier, actions: [...cashier.actions, 'finance'], shops: [2] }
  // 'finance' goes because the role is taken whole, while the shops stay as they were in `both`.
  expect(settledRights(both, { role: 'cashier' })).toEqual({ ...cashier, shops: [2] })
  // A change of shops alone leaves the rights as they are: `toBe` asks for the very same object,
  // not an equal copy.
  expect(settledRights(both, { shops: [2] })).toBe(both)
})

const SHOPS = [
  { id: 1, name: 'Дім' },
  { id: 2, name: 'Одяг' },
]
// The number says how many of SHOPS the summary is given. With 1 the part about shops is left out;
// with 2 an empty choice reads as all of them, and the unknown id 9 falls back to «ФОП #9».
test.each<[MemberPermissions, number, string]>([
  [
    { sections: ['orders'], legacy_actions: true },
    1,
    'може все, крім налаштувань · фінанси видні · рахунки видно · 1 розділів',
  ],
  [
    { sections: [], actions: [], bank: false },
    2,
    'без додаткових прав · фінанси видні · рахунки приховано · 0 розділів · усі ФОПи',
  ],
  [
    { sections: [], actions: ['ttn', 'receipts'], hidden_fields: ['cogs'], role: 'cashier', shops: [2, 9] },
    2,
    'Касир · може: 2 з 10 · приховано: Собівартість · рахунки видно · 0 розділів · Одяг, ФОП #9',
  ],
])('the summary of %j', (permissions, shopCount, summary) => {
  const member = { id: 1, email: 'a@b.ua', full_name: '', permissions }
  expect(memberSummary(member, SHOPS.slice(0, shopCount))).toBe(`a@b.ua · ${summary}`)
})
