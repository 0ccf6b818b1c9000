import { expect, test } from 'vitest'
import { ApiError } from '@/core/api/failures'
import { differences } from '@/core/seen'
import type { OrderDetail } from './order'
import { checkMoney, MONEY_FACTS, PARCEL_FACTS, type SeenOrder } from './seenOrder'

const order: SeenOrder = {
  id: 7,
  shop_id: 1,
  fulfill_shop_id: null,
  amount_total: 1399,
  prepaid: 0,
  payment_option_name: 'cod',
  payment_status: 'unpaid',
  status: 'received',
  client_first_name: 'Ірина',
  client_last_name: 'Мельник',
  recipient_first_name: '',
  recipient_last_name: '',
  recipient_phone: '',
  phone: '380671112233',
  delivery_address: 'Київ, відділення №5',
}

test.each<[string, Partial<SeenOrder>, string[]]>([
  ['the same order read again', { fulfill_shop_id: 1, payment_status: '', prepaid: 0 }, []],
  ['a prepaid part', { prepaid: 1000 }, ['Передоплата']],
  ['a receipt of a prepayment', { fiscal_prepay: { amount: 300 } }, ['Передоплата']],
  ['paid, and of another sum', { payment_status: 'paid', amount_total: 1200 }, ['Сума', 'Стан оплати']],
  ['another ФОП ships it', { fulfill_shop_id: 2 }, ['ФОП']],
  ['a recipient of its own', { recipient_first_name: 'Олег', recipient_phone: '380509998877' }, ['Одержувач']],
  ['another branch', { delivery_address: 'Київ, відділення №7' }, ['Адреса']],
  ['cancelled', { status: 'canceled' }, ['Замовлення']],
])('%s', (_, now, labels) =>
  expect(differences(PARCEL_FACTS, order, { ...order, ...now }).map(({ label }) => label)).toEqual(labels),
)

test('what the list’s row does not tell can’t differ, nor does a branch matter to a receipt', () => {
  const { recipient_first_name, prepaid, ...row } = order
  const now = { ...order, recipient_first_name: 'Олег', prepaid: 500, fulfill_shop_id: 2 }
  expect(differences(PARCEL_FACTS, { ...row, delivery_address: '' }, now)).toEqual([])
  expect(differences(MONEY_FACTS, order, { ...order, delivery_address: 'Львів' })).toEqual([])
})

test('nobody is asked for the money of an order that was cancelled before it was looked at', async () => {
  const canceled = { ...order, status: 'canceled' } as OrderDetail
  await expect(checkMoney(canceled, async () => canceled)).rejects.toThrow('Замовлення скасовано')
})

test('an order that gets no answer does not pass for a message that may have gone', async () => {
  const problem = await checkMoney(order, () => Promise.reject(new ApiError(504, 'Немає відповіді'))).catch(
    (one) => one,
  )
  expect(problem).toEqual(new Error('Немає відповіді'))
  expect(problem).not.toBeInstanceOf(ApiError)
})
