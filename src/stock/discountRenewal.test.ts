/*
 * Checks which product groups sendRenewal really sends when calls overlap. The stubbed fetch
 * answers requests without a body with the list of ending discounts and records the ids of the
 * others.
 */
import { expect, test, vi } from 'vitest'
import { sendRenewal } from './discountRenewal'

test('discounts that are renewed in the background, or by a colleague, get their days once, however long the list shows them', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
  const sent: number[][] = []
  vi.stubGlobal('localStorage', { getItem: () => null })
  const ending = [1, 2, 3]
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) => {
    if (!body) return Response.json({ product_ids: ending })
    sent.push(JSON.parse(String(body)).product_ids)
    return Response.json({ background: true, queued: 1 })
  })
  await sendRenewal([[1], [2]], { extend_days: 30 })
  // Group 2 went out in the first call with the same terms, so only 3 is sent.
  await sendRenewal([[2], [3]], { extend_days: 30 })
  await expect(sendRenewal([[1]], { extend_days: 30 })).rejects.toThrow('вже продовжуємо')
  // Different terms make it a new request, so 1 goes out again.
  await sendRenewal([[1]], { extend_to_date: '2027-02-01' })
  vi.advanceTimersByTime(240_000)
  await sendRenewal([[1]], { extend_days: 7 })
  // Takes 2 out of the ending list, leaving 1 and 3.
  ending.splice(1, 1)
  await expect(sendRenewal([[2]], { extend_days: 7 })).rejects.toThrow('тим часом уже продовжено')
  // Groups pass or drop whole: 4 is not in the ending list but goes along with 3.
  await sendRenewal([[2], [3, 4]], { extend_days: 7 })
  expect(sent).toEqual([[1, 2], [3], [1], [1], [3, 4]])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
