import { SWRConfig } from 'swr'
import { expect, test, vi } from 'vitest'
import { type BankIncomingRecord, freeSumOf } from '../incomings'
import { markIncomingPaid } from './bankData'

test('one transfer is credited to three orders before the bank gives a new statement', async () => {
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  const sent: object[] = []
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    sent.push(JSON.parse(String(body)))
    return Response.json({})
  })
  const { cache } = SWRConfig.defaultValue
  const address = '/api/shops/1/mono/incoming?days=7'
  const transfer = { id: 'X', amount_uah: 1500, time: 0, description: '', comment: '', match: null }
  cache.set(address, Object.assign({ data: { incoming: [transfer] } }, { _k: address }))
  const lines = (): BankIncomingRecord[] => cache.get(address)?.data.incoming

  for (const [order_id, expected] of [
    ['1', 1000],
    ['2', 300],
    ['3', 200],
  ] as const) {
    const line = lines().find((one) => freeSumOf(one) > 0)
    if (!line) throw new Error('Nothing is left to credit')
    const match = { status: 'amount_mismatch', order_id, marketplace: 'manual', expected }
    await markIncomingPaid(1, 'mono', { ...line, amount_uah: freeSumOf(line), match })
  }
  expect(sent).toEqual([1500, 500, 200].map((amount) => expect.objectContaining({ txn_id: 'X', amount })))
  expect(lines().map(freeSumOf)).toEqual([0, 0, 0])
})
