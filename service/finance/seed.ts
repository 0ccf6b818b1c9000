import type { ExpenseFields } from '@/finance/expense'
import { kyivDay } from '../core/days'
import type { Seed } from '../core/seed'

type DemoExpense = [daysAgo: number, category: string, amount: number, comment: string, rest?: Partial<ExpenseFields>]

const MONTHLY = { recurring: true }
const EXPENSES: readonly DemoExpense[] = [
  [172, 'rent', 6_500, 'Склад на Троєщині', MONTHLY],
  [140, 'salary', 9_000, 'Оксана — пакування', MONTHLY],
  [165, 'services', 690, 'Kordyx, Checkbox', MONTHLY],
  [158, 'taxes', 3_631.74, 'Єдиний податок і ЄСВ', { ...MONTHLY, shop_id: 1 }],
  [95, 'ads', 2_400, 'Prom ProSale', { ...MONTHLY, marketplace: 'prom' }],
  [47, 'other', 1_350, 'Ремонт принтера етикеток'],
  [38, 'shipping', 1_620, 'Коробки й повітряна плівка'],
  [9, 'ads', 1_500, 'Просування на Розетці', { marketplace: 'rozetka' }],
  [0, 'shipping', 845, 'Коробки, скотч'],
]

export const financeSeed: Seed = {
  name: 'finance',
  version: 1,
  accounts: ['owner'],
  run({ store, ago }) {
    const shared = { recurring: false, end_date: null, shop_id: null, marketplace: null }
    for (const [days, category, amount, comment, rest] of EXPENSES)
      store.expense.put({
        id: store.expense.nextId(),
        date: kyivDay(ago(days)),
        category,
        amount,
        comment,
        ...shared,
        ...rest,
      })
    store.taxGroup.put({ id: 1, group: 2 })
    store.taxGroup.put({ id: 2, group: 3 })
  },
}
