/*
 * Checks which threshold saveTopUp sends when the stored one may have changed while the form was
 * open. Fetch is stubbed to answer with the current record and to collect the PUT bodies.
 */
import { expect, test, vi } from 'vitest'
import type { ServiceBalanceRecord } from '../panelRecords'
import { saveTopUp } from './panelData'

test.each([
  ['untouched', 10, 25],
  ['changed', 40, 40],
  ['emptied', undefined, undefined],
])('a threshold that was %s goes with the top-up', async (_what, typed, sent) => {
  const opened = { provider: 'text', threshold_usd: 10 } as ServiceBalanceRecord
  // With 10 or nothing typed, the server has moved from 10 to 25. With 40 typed it still holds 10,
  // so that case has no competing change.
  const now = { ...opened, threshold_usd: typed === 40 ? 10 : 25 }
  const bodies: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (_address: string, { method, body }: RequestInit = {}) => {
    if (method === 'PUT') bodies.push(JSON.parse(String(body)))
    return Response.json([now])
  })
  await saveTopUp(opened, { topup_usd: 20, threshold_usd: typed })
  expect(bodies).toEqual([{ topup_usd: 20, threshold_usd: sent }])
})
