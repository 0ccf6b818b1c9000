/*
 * Checks which answers to a request for new advice count as failures, and which marketplace is
 * sent with a made-to-order mark. Each case puts its own `fetch` in place, so no request leaves
 * the test.
 */
import { expect, test, vi } from 'vitest'
import type { ProductDecisionRecord } from '../decision'
import { renewInsights, saveOnOrder } from './analyticsData'

// Imports run before these lines, so the stubs serve the calls made inside the tests, not the
// loading of the modules.
vi.stubGlobal('window', {})
vi.stubGlobal('localStorage', { getItem: () => null })

// There is no `expect`: a rejected promise would fail the test by itself.
test.each(['', '<html>', '{"insights":[]}'])(
  'new advice, answered with "%s" once its screen has gone, is no failure',
  async (body) => {
    vi.stubGlobal('fetch', async () => new Response(body))
    await renewInsights('prom', 30)
  },
)
test('new advice that the AI refuses is a failure', async () => {
  vi.stubGlobal('fetch', async () => new Response('{"error":"Ліміт вичерпано"}'))
  await expect(renewInsights('prom', 30)).rejects.toThrow('Ліміт вичерпано')
})

test.each([
  ['', 'rozetka'],
  ['prom', 'prom'],
])('goods of the marketplace "%s" are marked as made to order on %s', async (marketplace, marked) => {
  const send = vi.fn(async (_address: string, _init: RequestInit) => Response.json({}))
  vi.stubGlobal('fetch', send)
  // The list shown is that of 'rozetka': a product without a marketplace takes it, one that names
  // 'prom' keeps its own.
  await saveOnOrder({ sku: 'A1', marketplace, product_id: 7 } as ProductDecisionRecord, ['rozetka', 30], true)
  expect(JSON.parse(String(send.mock.calls[0]?.[1].body))).toMatchObject({ marketplace: marked, on: true })
})
