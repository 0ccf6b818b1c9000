import { afterEach, expect, test, vi } from 'vitest'
import { type DropperBalanceRow, payableSum } from './dropper'
import { payDropper } from './dropperData'

const seen = { link_id: 7, balance: 500, requested: 200, pending: 0 } as DropperBalanceRow

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['a payout that a colleague has just booked is not booked again', { balance: 0 }, 'Ми винні: було'],
  ['a request that the dropper has just made is told first', { requested: 500 }, 'Просить виплату'],
  ['parcels that are on their way stop no payout', { pending: 90 }, null],
])('%s', async (_name, change, told) => {
  const sent: string[] = []
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit) => {
    if (method !== 'GET') sent.push(address)
    return Response.json({ items: [{ ...seen, ...change }] })
  })
  const failure = await payDropper(seen, { amount: 300, note: '', payout_id: null }).then(
    () => null,
    (problem: Error) => problem.message,
  )
  if (told) expect(failure).toContain(told)
  expect(sent.length).toBe(told ? 0 : 1)
})

test.each([
  [500, 200, 300],
  [500, 500, 0],
  [-50, 0, 0],
  [0.3, 0.1, 0.2],
])('of %d with %d asked for, %d is offered', (balance, requested, offered) =>
  expect(payableSum({ balance, requested })).toBe(offered),
)
