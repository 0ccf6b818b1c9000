/*
 * Pins down the rules by which the phone app chooses, names, counts and asks for things, without
 * drawing a component. Most tests call plain functions with small made-up records and compare the
 * whole result, so an extra field or a changed label fails them too. The two that read orders put
 * a stub in place of fetch and follow the real reading code through it. Where a limit matters, the
 * values stand right beside it.
 */
import { expect, test, vi } from 'vitest'
import { orderStatusLabel } from '@/core/vocab/orderStatuses'
import type { OrderDetail, OrderRecord } from '@/orders/order'
import { threadSeedOf } from './chat/threadSeed'
import { mobileFormatMoney, mobileMoneyCurrency } from './format'
import { afterSwipe, chosenOf, type ShopChoice, type ShopEntries, shopEntries } from './main/shopChoice'
import { activeOrderFilterChips, filtersAt } from './orderFilters'
import { orderStatusInfo, withPatch } from './orderStatus'
import { readOrderRefs, readThreadOrder } from './orders_tab/ordersData'
import { NOT_NARROWED, ordersQuery } from './orders_tab/ordersQuery'
import { attentionItems, attentionSummary } from './overview/attention'
import { aggregateDaily } from './overview/sales'
import { periodBetween } from './period'
import { buildMobilePermissions } from './permissions'
import { marketplaceLabel } from './vocab'

/**
 * Between them the two shops share no marketplace, which the swipe from one to the other relies
 * on.
 */
const FIRST = { id: 1, name: 'Перший', has_prom: true, has_rozetka: true }
const SECOND = { id: 2, name: 'Другий', has_kasta: true }

// With no has_ flag set the marketplaces are ["manual"], not an empty list, so there is something
// to show. A sum of all ФОПи would only repeat a single shop.
test('a shop without marketplaces sells by itself, and one entry needs no sum of all', () => {
  expect(shopEntries([{ id: 3, name: 'Порожній' }])).toEqual([{ id: 3, name: 'Порожній', marketplaces: ['manual'] }])
})

// Sideways moves change the marketplace, upward ones the ФОП. A distance of 41 counts and 40 does
// not, unless the speed helps: 10 at a speed of 301 is enough. At either end the choice stays
// where it is.
test.each([
  ['left from all takes the first', { isAll: true }, { x: -41 }, 'Всі ФОПи prom'],
  ['right from all stays', { isAll: true }, { x: 41 }, 'Всі ФОПи all'],
  ['a short flick counts', {}, { x: -10, vx: -301 }, 'Всі ФОПи rozetka'],
  ['a short slow move does not', {}, { x: -40 }, 'Всі ФОПи prom'],
  ['the marketplace goes along', { mp: 'rozetka' }, { y: -41 }, 'Перший rozetka'],
  ['unless the next ФОП lacks it', { shopId: 1, mp: 'rozetka' }, { y: -41 }, 'Другий kasta'],
  ['the last ФОП is the end', { shopId: 2, isAll: true }, { y: -90 }, 'Другий kasta'],
] as const)('swipe: %s', (_, from, swipe, shown) => {
  const entries = shopEntries([FIRST, SECOND]) as unknown as ShopEntries
  // With neither mp nor isAll set, the first marketplace is shown: the slow move that doesn't
  // count ends at prom, and the flick goes on from there to rozetka.
  const choice: ShopChoice = { shopId: undefined, mp: undefined, isAll: false, direction: [0, 0], ...from }
  const { entry, marketplace } = chosenOf(entries, afterSwipe(entries, choice, { x: 0, y: 0, vx: 0, vy: 0, ...swipe }))
  expect(`${entry.name} ${marketplace}`).toBe(shown)
})

// The choice holds the shop's id, not its place in the list. Другий stands first when alone and
// moves back as others join, yet has to be found each time.
test('the chosen ФОП stays when others come and go', () => {
  const choice: ShopChoice = { shopId: 2, mp: undefined, isAll: true, direction: [0, 0] }
  for (const shops of [[SECOND], [FIRST, SECOND], [{ ...FIRST, id: 3 }, FIRST, SECOND]])
    expect(chosenOf(shopEntries(shops) as unknown as ShopEntries, choice).entry.name).toBe('Другий')
})

test('an order is told where it was sold, also where there is nothing to switch to', () => {
  expect(['manual', 'pos', 'opencart', 'new-one'].map(marketplaceLabel)).toEqual([
    'Ручні',
    'Каса',
    'OpenCart',
    'new-one',
  ])
})

// A search looks through all time: the chosen range is given up for period=all. The text is
// encoded, so its & can't begin a parameter of its own, while the focus brings a ready piece of
// query that is added as it is.
test('the query of the orders', () => {
  const filters = { ...NOT_NARROWED.filters, delivery: 'arrived' }
  const focus = { label: 'Без ТТН', q: '&attention=no_ttn' }
  const period = periodBetween('2025-01-20', '2025-01-05')
  expect(ordersQuery({ ...NOT_NARROWED, filters, focus, period, search: 'a&b', isOldestFirst: true })).toBe(
    '&search=a%26b&period=all&sort=asc&delivery_status=arrived&attention=no_ttn',
  )
})

// Marketplaces name their statuses differently, so a filter is translated when the marketplace
// changes. What was chosen as "received" must show up at rozetka as one chip with that
// marketplace's own wording, not vanish or stay unreadable.
test.each([
  ['received', 'rozetka', 'В обробці'],
  ['processing', 'prom', 'Прийняті'],
  ['waiting', 'all', 'Нові'],
])('the status filter %s goes along to %s as «%s»', (status, marketplace, label) =>
  expect(activeOrderFilterChips(filtersAt(marketplace, { ...NOT_NARROWED.filters, status }), marketplace)).toEqual([
    { key: 'status', label },
  ]),
)

// The same status may mean different things: "delivered" is done at prom but still processing at
// epicentr. "constructor" is a name that every plain object inherits, so a careless lookup in a
// table would find a function; it must come out as an unknown status under its own name.
test.each([
  ['CANCELED', 'prom', 'danger', 'Скасовано'],
  [29, 'rozetka', 'danger', orderStatusLabel({ status: 29 }).label],
  ['delivered', 'epicentr', 'processing', 'Готове до видачі'],
  ['delivered', 'prom', 'done', 'Виконано'],
  ['constructor', 'prom', 'processing', 'constructor'],
  ['custom-129', 'prom', 'processing', 'Пакуємо'],
])('status %s at %s is %s: %s', (status, marketplace, cls, label) => {
  // Only the custom status brings a name along, so the other rows prove that the label comes from
  // the status itself.
  const status_label_uk = String(status).startsWith('custom') ? 'Пакуємо' : null
  expect(orderStatusInfo({ status, marketplace, status_label_uk })).toEqual({ label, cls })
})

/**
 * The key (7) and the visible number (204518) differ on purpose: a conversation knows the number,
 * while an order is read by its key.
 */
const MEANT = { id: 7, order_id: '204518', shop_id: 1, items: [] } as unknown as OrderDetail
test.each([
  ['by its number', MEANT],
  ['by the list, where that number is the key of another order', { ...MEANT, id: 204518, order_id: '371' }],
  ['by the list, where that number is no key', null],
])("a conversation's order is found %s", async (_, answer) => {
  // The reading code expects a browser; these give it an empty window and a storage that holds
  // nothing.
  vi.stubGlobal('window', {})
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (address: string) => {
    // The list always knows the order. Any other address gets the row's answer: the right order, a
    // stranger whose key happens to be 204518, or a 404. All three have to end at key 7.
    if (address.startsWith('/api/orders/list')) return Response.json({ items: [MEANT], total: 1 })
    return answer ? Response.json(answer) : Response.json({ detail: 'Not found' }, { status: 404 })
  })
  expect((await readThreadOrder(threadSeedOf(9, MEANT))).id).toBe(7)
})

// The list's rows carry more than a reference needs. The empty ttn in the answer must be gone from
// the result, or toEqual fails.
test('an order that is chosen with all others goes to the server by its key alone', async () => {
  const ref = { id: 7, marketplace: 'prom', shop_id: 1 }
  vi.stubGlobal('fetch', async () => Response.json({ items: [{ ...ref, ttn: '' }], total: 1 }))
  const asked = { ...NOT_NARROWED, search: '', period: 'all', isOldestFirst: false }
  expect((await readOrderRefs({ shopId: 1, marketplace: 'prom' }, asked)).items).toEqual([ref])
})

// 12 / 41.5 is 0.289…, shown as 0,29; 41 500 / 41.5 is exactly 1000, shown without cents and with
// a no-break space between the thousands.
test('a sum in dollars has no more than cents', () => {
  // The currency is one shared object that is changed in place, so a copy is kept and put back for
  // the tests that follow.
  const hryvnias = { ...mobileMoneyCurrency }
  Object.assign(mobileMoneyCurrency, { code: 'USD', rate: 41.5 })
  expect([12, 41_500].map(mobileFormatMoney)).toEqual(['0,29 $', '1\u00a0000 $'])
  Object.assign(mobileMoneyCurrency, hryvnias)
})

// The name belongs to the status it came with. A patch that repeats the status keeps it; a new
// status clears it, or the row would go on showing the old one.
test('a row that changes its status loses the name of the last one', () => {
  const row = { status: 'custom-129', status_label_uk: 'Пакуємо', ttn: '' } as OrderRecord
  expect(withPatch(row, { ttn: '1', status: 'custom-129' }).status_label_uk).toBe('Пакуємо')
  expect(withPatch(row, { status: 'custom-130' }).status_label_uk).toBeNull()
})

// The count is of kinds, not of things: five kinds are five points, though their numbers add up to
// 12. The summary names the first two and ends in an ellipsis. With tasks alone, the two overdue
// ones make a single point.
test('a member is told only of his own sections', () => {
  const summaryFor = (sections: string[]) => {
    const perm = buildMobilePermissions({ is_sub: true, permissions: { sections } })
    return attentionSummary(attentionItems({ newCnt: 3, noTtn: 2, low: 1 }, perm, 4, { overdue: 2, today: 0 }))
  }
  expect(summaryFor(['orders', 'stock', 'chats', 'tasks'])).toBe('5 пунктів · нові 3, без ТТН 2…')
  expect(summaryFor(['tasks'])).toBe('1 пункт · задачі 2')
})

// 1 January 2025 is a Wednesday, so its week starts on 30 December 2024 and also takes in Sunday
// the 5th: 10 + 10 = 20. Monday the 6th opens the next. The rows come unsorted, the weeks go out
// in order.
test('a week begins on its Monday, also in the year before', () => {
  const rows = ['2025-01-06', '2025-01-01', '2025-01-05'].map((day) => ({ day, revenue: 10, orders: 1 }))
  expect(aggregateDaily(rows, 'week')).toEqual([
    { date: '2024-12-30', revenue: 20, orders: 2 },
    { date: '2025-01-06', revenue: 10, orders: 1 },
  ])
})
