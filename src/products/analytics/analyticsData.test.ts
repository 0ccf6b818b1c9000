import { expect, test, vi } from 'vitest'
import type { ProductDecisionRecord } from '../decision'
import { renewInsights, saveOnOrder } from './analyticsData'

vi.stubGlobal('window', {})
vi.stubGlobal('localStorage', { getItem: () => null })

test.each([
  // No screen shows any here: looking for one is the next step.
  ['', 'Nothing on the screen reads'],
  ['<html>', 'Nothing on the screen reads'],
  ['{"error":"Ліміт вичерпано"}', 'Ліміт вичерпано'],
])('new advice that was answered with "%s" is read where it is kept, unless it failed', async (body, end) => {
  vi.stubGlobal('fetch', async () => new Response(body))
  await expect(renewInsights('prom', 30)).rejects.toThrow(end)
})

test.each([
  ['', 'rozetka'],
  ['prom', 'prom'],
])('goods of the marketplace "%s" are marked as made to order on %s', async (marketplace, marked) => {
  const send = vi.fn(async (_address: string, _init: RequestInit) => Response.json({}))
  vi.stubGlobal('fetch', send)
  await saveOnOrder({ sku: 'A1', marketplace, product_id: 7 } as ProductDecisionRecord, 'rozetka', true)
  expect(JSON.parse(String(send.mock.calls[0]?.[1].body))).toMatchObject({ marketplace: marked, on: true })
})
