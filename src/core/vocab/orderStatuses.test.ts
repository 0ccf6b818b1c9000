/*
 * Checks what an order's status is called, which board column and filter group it falls into, and
 * how its parcel moves it on. Single rows fix the exceptions, while two sweeps run over the
 * channels and compare the status helpers with the phase table. A status added to one side alone
 * is therefore likely to fail here.
 */
import { expect, test } from 'vitest'
import { knownStatuses, nextStatuses, orderPhase, orderStage, settableStatuses } from './orderPhases'
import {
  isCanceledStatus,
  kanbanColumnOf,
  kanbanRozetkaCode,
  kanbanTargetStatus,
  matchesStatusFilter,
  ORDER_STATUS_LABELS,
  orderStatusLabel,
  statusFilterOptions,
} from './orderStatuses'

/**
 * Written out by hand with the same ten keys as the phase table. A channel added there is not
 * swept until it is added here too.
 */
const CHANNELS = [
  'prom',
  'rozetka',
  'epicentr',
  'kasta',
  'woocommerce',
  'magento',
  'horoshop',
  'opencart',
  'manual',
  'pos',
]

// Adding or removing a label has to change this number.
test('82 statuses are known', () => expect(Object.keys(ORDER_STATUS_LABELS)).toHaveLength(82))

// One code can mean different things: `delivered` is ready for collection at Epicentr and finished
// at Prom. Codes are matched by exact case, a label sent with the order beats the general one, and
// "constructor" must not find an inherited property.
test.each([
  [{ marketplace: 'rozetka', status: 45 }, 'Скасовано покупцем', 'danger'],
  [{ marketplace: 'prom', status: 'custom-17' }, 'Власний статус', 'neutral'],
  [{ marketplace: 'prom', status: 'custom-17', status_label_uk: 'Пакуємо' }, 'Пакуємо', 'neutral'],
  [{ marketplace: 'woocommerce', status: 'on-hold' }, 'on-hold', 'neutral'],
  [{ marketplace: 'prom', status: '' }, '—', 'neutral'],
  [{ marketplace: 'epicentr', status: 'delivered' }, 'Готове до видачі', 'warn'],
  [{ marketplace: 'prom', status: 'delivered' }, 'Виконано', 'success'],
  [{ marketplace: 'epicentr', status: 'closed' }, 'Закрито', 'success'],
  [{ marketplace: 'prom', status: 'Pending' }, 'Pending', 'neutral'],
  [{ marketplace: 'prom', status: 'constructor' }, 'constructor', 'neutral'],
])('%o reads %s', (order, label, tone) => expect(orderStatusLabel(order)).toEqual({ label, tone }))

// Columns are coarser than phases: Rozetka's 4 is shipped and 5 has arrived, yet both stand under
// shipped. Unlike the label, the column ignores the case of "Pending".
test.each([
  ['prom', 'Pending', 'pending'],
  ['prom', 'cancelled', 'canceled'],
  ['prom', 'custom-17', 'processing'],
  ['manual', 'received', 'processing'],
  ['rozetka', 45, 'canceled'],
  ['rozetka', 4, 'shipped'],
  ['rozetka', 5, 'shipped'],
  ['rozetka', 26, 'processing'],
  ['kasta', 'Delivered', 'delivered'],
  ['epicentr', 'delivered', 'shipped'],
  ['horoshop', 'hs_1', 'pending'],
])('%s %s stands in the column %s', (marketplace, status, column) =>
  expect(kanbanColumnOf({ marketplace, status })).toBe(column),
)

// A parcel can only move a card forward. The delivered order whose parcel came back keeps its
// column, though `orderStage` answers 'shipped' for the same pair.
test.each([
  ['received', 'in_transit', 'shipped'],
  ['received', 'arrived', 'shipped'],
  ['received', 'delivered', 'delivered'],
  ['paid', 'in_transit', 'shipped'],
  ['delivered', 'returned', 'delivered'],
  ['canceled', 'in_transit', 'canceled'],
])('at Prom %s with a parcel that is %s stands in the column %s', (status, category, column) =>
  expect(kanbanColumnOf({ marketplace: 'prom', status, parcel: { category } })).toBe(column),
)

test('a move sends the word of its column, or a Rozetka code that does not cancel', () => {
  expect(kanbanTargetStatus('rozetka', 'shipped')).toBe('paid')
  expect(kanbanTargetStatus('manual', 'processing')).toBe('received')
  expect(kanbanTargetStatus('prom', 'nowhere')).toBeNull()
  // 25 comes first but cancels the order, so 3 is taken. Where all the codes on offer cancel, as
  // 30 and 45 do, the answer is null unless the target column is the cancelled one.
  expect(kanbanRozetkaCode('processing', [25, 3])).toBe('3')
  expect(kanbanRozetkaCode('shipped', [82, 4, 5])).toBe('4')
  expect(kanbanRozetkaCode('shipped', [30, 45])).toBeNull()
  expect(kanbanRozetkaCode('canceled', [8])).toBe('8')
})

test('a phase is cancelled exactly where the tone says so, and every next code is known', () => {
  for (const marketplace of CHANNELS)
    for (const status of knownStatuses(marketplace)) {
      const order = { marketplace, status }
      // The status stands on both sides only so that a failure names it.
      expect([status, orderPhase(order) === 'canceled']).toEqual([status, isCanceledStatus(status)])
      // Settable codes are limited to those with a row in the channel's table, so a next code
      // without a row fails here.
      for (const next of nextStatuses(order)) expect(settableStatuses(marketplace)).toContain(next)
    }
})

test('the groups part the orders: each status is in one of them', () => {
  for (const status of Object.keys(ORDER_STATUS_LABELS))
    for (const marketplace of CHANNELS) {
      const groups = ['waiting', 'processing', 'completed', 'canceled']
      // Exactly one match rules out both a status that no group shows and one that is counted
      // twice. Each status is tried on each channel, even where that channel doesn't use it.
      expect(groups.filter((group) => matchesStatusFilter({ marketplace, status }, group))).toHaveLength(1)
    }
})

// A filter is either a group's word or a list of codes separated by commas. 71 is in its list; 7
// is not in the other, where no code equals it.
test.each([
  ['rozetka', 71, '19,71,85', true],
  ['rozetka', 7, '18,24,25,32,45', false],
  ['prom', 'paid', 'received', true],
  ['epicentr', 'sent', 'received', true],
  ['epicentr', 'delivered', 'completed', false],
])('%s %s under the filter %s: %s', (marketplace, status, filter, isIn) =>
  expect(matchesStatusFilter({ marketplace, status }, filter)).toBe(isIn),
)

// A parcel raises the stage but doesn't lower it, except when it was refused or returned:
// Rozetka's 6 is done, yet a refusal brings it back to shipped. A cancelled order stays cancelled
// even with a delivered parcel, and the categories `created` and `unknown` change nothing.
test.each([
  ['prom', 'pending', null, 'new', 'waiting'],
  // Its waybill lies here, and the order still waits for a yes.
  ['prom', 'pending', 'created', 'new', 'waiting'],
  ['manual', 'pending', 'in_transit', 'shipped', 'processing'],
  ['prom', 'received', 'arrived', 'arrived', 'processing'],
  ['prom', 'pending', 'in_transit', 'shipped', 'processing'],
  ['prom', 'received', 'delivered', 'done', 'completed'],
  ['woocommerce', 'paid', 'delivered', 'done', 'completed'],
  ['prom', 'delivered', 'in_transit', 'done', 'completed'],
  ['rozetka', 6, 'refused', 'shipped', 'processing'],
  ['prom', 'canceled', 'delivered', 'canceled', 'canceled'],
  ['rozetka', 1, 'unknown', 'new', 'waiting'],
])('%s %s with a parcel that is %s has come as far as %s', (marketplace, status, category, stage, group) => {
  const order = { marketplace, status, parcel: category ? { category } : null }
  expect(orderStage(order)).toBe(stage)
  expect(matchesStatusFilter(order, group)).toBe(true)
  // The list's tab «Прийняті» shows what the tile «В обробці» counts.
  expect(matchesStatusFilter(order, 'received')).toBe(group === 'processing')
})

// Epicentr gets only the four common choices.
test('only Prom and Rozetka have choices of their own', () => {
  expect(statusFilterOptions('epicentr')).toHaveLength(4)
  expect(statusFilterOptions('rozetka')).toHaveLength(16)
})
