import { afterEach, expect, test, vi } from 'vitest'
import { cancelGuard } from './cancelGuard'

afterEach(() => vi.unstubAllGlobals())

const shown = { id: 7, marketplace: 'manual', status: 'received' }
const now = (status: string) => ({ status: 200, body: { id: 7, order_id: '204518', status } })
const GONE = { status: 404, body: { detail: 'Замовлення не знайдено' } }
const TOLD = expect.stringContaining('Замовлення №204518: було «чинне», тепер «скасоване»')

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
  const check = cancelGuard([order])
  for (const [move, answer] of Object.entries(moves)) expect(await check(move).then(() => '', String)).toEqual(answer)
})
