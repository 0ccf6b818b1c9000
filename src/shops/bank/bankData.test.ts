import { SWRConfig } from 'swr'
import { expect, test, vi } from 'vitest'
import { type BankIncomingRecord, freeSumOf } from '../incomings'
import { markIncomingPaid } from './bankData'

const { cache } = SWRConfig.defaultValue
const address = '/api/shops/1/mono/incoming?days=7'
const transfer = { id: 'X', amount_uah: 1500, time: 0, description: '', comment: '', match: null }
const lines = (): BankIncomingRecord[] => cache.get(address)?.data.incoming
/** The bank has told of these, and gives no new statement for a minute. */
function withStatement(incoming: BankIncomingRecord[]) {
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  const sent: object[] = []
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    sent.push(JSON.parse(String(body)))
    return Response.json({})
  })
  cache.set(address, Object.assign({ data: { incoming } }, { _k: address }))
  return sent
}

test('one transfer is credited to three orders before the bank gives a new statement', async () => {
  const sent = withStatement([transfer])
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

test.each([
  [1000, 1200, 300],
  // A server may tell no more than the price.
  [null, 1000, 300],
  [null, null, null],
])('of %s owed and a price of %s, a credited part leaves %s for the next one', async (expected, price, rest) => {
  const match = { status: 'amount_mismatch', order_id: '1', marketplace: 'manual', expected, price }
  const part = { ...transfer, amount_uah: 700, match }
  withStatement([part, { ...part, id: 'Y', amount_uah: 300 }])
  await markIncomingPaid(1, 'mono', part)
  expect(lines().map((line) => line.match?.expected)).toEqual([expected, rest])
})
