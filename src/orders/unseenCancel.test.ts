import { afterEach, expect, test, vi } from 'vitest'
import { changeStatuses } from './bulk/bulkActions'
import { OrderDesk } from './desk'
import type { OrderRecord } from './order'
import { unseenCancelCheck } from './unseenCancel'

afterEach(() => vi.unstubAllGlobals())

const shown = { id: 7, marketplace: 'manual', status: 'received' }
const now = (status: string) => ({ status: 200, body: { id: 7, order_id: '204518', status } })
const GONE = { status: 404, body: { detail: 'Замовлення не знайдено' } }
const TOLD = expect.stringContaining('Замовлення #204518: було «чинне», тепер «скасоване»')

test.each([
  ['that a colleague has cancelled since: told once', shown, now('canceled'), { paid: TOLD, received: '' }],
  ['that is to be cancelled once more', shown, now('canceled'), { canceled: '' }],
  ['that was shown as cancelled', { ...shown, status: 'canceled' }, now('canceled'), { received: '' }],
  ['of a marketplace, which refuses by itself', { ...shown, marketplace: 'prom' }, now('canceled'), { received: '' }],
  ['that has moved on', shown, now('paid'), { delivered: '' }],
  ['that is gone: the server says so', shown, GONE, { paid: '' }],
])('an order %s', async (_, order, { status, body }, moves) => {
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async () => Response.json(body, { status }))
  const check = unseenCancelCheck([order])
  for (const [move, answer] of Object.entries(moves)) expect(await check(move).then(() => '', String)).toEqual(answer)
})

test('of orders that are changed together, one that a colleague has cancelled is no longer ticked', async () => {
  const statuses: Record<string, string> = { 7: 'canceled', 8: 'received' }
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async (address: string) => {
    const id = /orders\/(\d+)/.exec(address)?.[1] ?? ''
    return Response.json({ id: Number(id), order_id: id, status: statuses[id] })
  })
  const desk = new OrderDesk()
  desk.selected.set([7, 8])
  await changeStatuses(
    desk,
    [7, 8].map((id) => ({ ...shown, id }) as OrderRecord),
    { status: 'delivered' },
  )
  expect([...desk.selected.current()]).toEqual([8])
})
