import { expect, test, vi } from 'vitest'
import { writeBeside } from '@/core/api/writeRecord'
import type { OrderDetail } from './order'
import { rereadOrder } from './orderData'
import { savePacked } from './orderListData'
import {
  linkOrderItem,
  orderRecord,
  saveFulfillShop,
  saveOrderStatus,
  saveRozetkaPayment,
  saveRozetkaQuantities,
} from './orderWrites'
import { carrierQueue } from './paidRequest'
import { checkSeen, MONEY_FACTS, packingFacts } from './seenOrder'

vi.hoisted(() => vi.stubGlobal('window', new EventTarget()))

const seen = {
  id: 7,
  marketplace: 'rozetka',
  shop_id: 1,
  status: '26',
  ttn: '',
  amount_total: 500,
  payment_option_name: 'Готівка',
  packed: false,
  packed_at: null,
  items: [{ id: 3, purchase_id: 30, name: 'Чайник', sku: '', quantity: 1, unlinked: true }],
} as unknown as OrderDetail
const [line] = seen.items

const CHANGES: Record<string, { write: (id: number) => Promise<unknown>; leaves: object }> = {
  status: {
    write: (id) => saveOrderStatus(id, { status: 'canceled' }),
    leaves: { status: 'canceled' },
  },
  article: {
    write: (id) => linkOrderItem(id, 3, 'TK-450'),
    leaves: { items: [{ ...line, sku: 'TK-450', unlinked: false }] },
  },
  quantity: {
    write: (id) => saveRozetkaQuantities(id, [{ purchase_id: 30, quantity: 4 }]),
    leaves: { items: [{ ...line, quantity: 4 }], amount_total: 2000 },
  },
  'payment method': {
    write: (id) => saveRozetkaPayment(id, { id: 2, name: 'Безготівковий розрахунок' }),
    leaves: { payment_option_name: 'Безготівковий розрахунок' },
  },
  ФОП: {
    write: (id) => saveFulfillShop(id, 2),
    leaves: { fulfill_shop_id: 2 },
  },
  mark: {
    write: (id) => savePacked({ ...seen, id }, true),
    leaves: { packed: true, packed_at: '2024-03-05T10:00:00Z' },
  },
}
test.each(
  Object.entries(CHANGES).flatMap(([what, change], index) =>
    [false, true].map((isLost) => ({ what, ...change, isLost, id: 10 * index + Number(isLost) })),
  ),
)('an order’s $what that the user has changed is done and his own (answer lost: $isLost)', async (one) => {
  let order = { ...seen, id: one.id }
  vi.stubGlobal('fetch', async (_address: string, { method = 'GET' }: RequestInit) => {
    if (method === 'GET') return Response.json(order)
    order = { ...order, ...one.leaves }
    if (one.isLost) throw new TypeError('Failed to fetch')
    return Response.json({})
  })
  const before = await rereadOrder(one.id)
  await one.write(one.id)
  await checkSeen([...packingFacts(before), ...MONEY_FACTS], before, await rereadOrder(one.id))
})

test.each([
  ['quantity', 201],
  ['payment method', 202],
  ['ФОП', 203],
])('another %s waits for the waybill that is being made: it goes by the order as it was', async (what, id) => {
  const sent: string[] = []
  vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit) => {
    if (method !== 'GET') sent.push(address)
    return Response.json({ ...seen, id })
  })
  const make = async () => {
    await new Promise((resolve) => setTimeout(resolve, 50))
    sent.push('waybill')
  }
  const made = writeBeside(carrierQueue(id), orderRecord(id), { send: make })
  await Promise.all([made, CHANGES[what]?.write(id)])
  expect(sent).toEqual(['waybill', expect.stringContaining(`/api/orders/${id}/`)])
})
