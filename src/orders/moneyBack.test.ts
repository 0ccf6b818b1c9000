import { expect, test } from 'vitest'
import { moneyBackText, moneyOfDeleted, prepaidMistake } from './moneyBack'
import type { OrderDetail } from './order'

const TAKEN = { delivery_status: { category: 'delivered' }, stock_deducted: true }
const RETURNED = { ...TAKEN, stock_deducted: false, customer_return_state: 'received' }

test.each([
  ['still to be sent', {}, null, 'Передоплати не було'],
  ['taken and paid', { ...TAKEN, payment_status: 'paid' }, null, 'Передоплати не було'],
  ['taken and paid in part', TAKEN, null, undefined],
  ['told of by a bank', { prepaid_by_bank: 200 }, null, 'Відвʼязати'],
  ['told of by a bank in part', { prepaid_by_bank: 50 }, null, 'Передоплати не було'],
  ['returned and paid', { ...RETURNED, payment_status: 'paid' }, 'зніміть позначку «Оплачено»', undefined],
  ['returned and paid in part', RETURNED, 'натисніть «Гроші повернуто»', 'Гроші повернуто'],
  ['the same, with its receipt', { ...RETURNED, fiscal: { fiscal_code: '1' } }, 'зробіть «Чек повернення»', undefined],
  ['refused', { delivery_status: { category: 'returned' } }, null, 'Гроші повернуто'],
  ['cancelled', { status: 'canceled' }, 'натисніть «Гроші повернуто»', 'Гроші повернуто'],
  [
    'cancelled, and not credited',
    { status: 'canceled', prepaid: 0, uncredited: 200 },
    'натисніть «Гроші повернуто»',
    'Гроші повернуто',
  ],
  [
    'the same, where the server takes no part off',
    { status: 'canceled', is_prepaid_removable: undefined },
    /або зарахуйте їх у нове замовлення\.$/,
    undefined,
  ],
])('%s, with a prepayment: how its money goes back', (_, state, told, button) => {
  const money = { amount_total: 1200, prepaid: 200, is_prepaid_removable: true }
  const order = { marketplace: 'manual', status: 'received', ...money, ...state } as OrderDetail
  expect(moneyBackText(order)).toEqual(told && expect.stringMatching(told))
  expect(prepaidMistake(order)?.label).toBe(button)
  // Deleting it would take away the only note of that.
  if (told) expect(moneyOfDeleted(order)).toContain('поверніть йому гроші')
})
