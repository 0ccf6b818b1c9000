/*
 * Checks how an assistant gets access to a seller's data and how it loses it, by sending requests
 * to one test service that both tests share. The first test follows a personal key from its making
 * to the end of its connection. The second covers who may approve a request for consent, how often
 * and how late.
 */
import { expect, test, vi } from 'vitest'
import type { KpiByShopRecord } from '@/finance/kpi'
import { clock } from '../core/clock'
import { startTestService } from '../testService'

const { askAs, askAsStranger, app } = startTestService()
const owner = askAs('owner')
const withKey = (key: string) => (address: string, body?: unknown) =>
  askAsStranger(address, body, { authorization: `Bearer ${key}` })

test("an assistant's key reads, is logged, and ends with its connection", async () => {
  const ask = withKey((await owner('POST /api/mcp/personal-key')).body.key)
  const { shops } = (await owner('GET /api/kpi/by-shop?period=7d')).body as KpiByShopRecord
  const inOverview = shops.map(({ shop_name, orders_count, revenue }) => [shop_name, orders_count, revenue])
  const { week } = (await ask('GET /api/mcp')).body
  // Object.values drops the field names, so each row of the week must hold just the name, the
  // order count and the revenue, in this order.
  expect(week.map(Object.values)).toEqual(inOverview)
  expect((await owner('GET /api/action-log')).body.items[0].actor).toBe('Claude Code')
  await owner(`DELETE /api/mcp/connections/${(await owner('GET /api/mcp/connections')).body.items[0].id}`)
  expect((await ask('GET /api/mcp')).status).toBe(401)
})

test('only the owner answers a request for consent, once, within ten minutes', async () => {
  const askForConsent = async () => {
    const { headers } = await app.inject({
      method: 'POST',
      url: '/outside/assistant-asks',
      payload: { name: 'Claude' },
    })
    // The request's code is read from the redirect address, after its first equals sign.
    return { req: String(headers.location).split('=')[1] }
  }
  // Both requests are made before the clock moves: one is used up by approval, the other is left
  // to age.
  const [first, late] = [await askForConsent(), await askForConsent()]
  expect((await askAs('manager')('POST /api/oauth/approve', first)).status).toBe(403)
  expect((await owner('POST /api/oauth/approve', first)).status).toBe(200)
  expect((await owner('POST /api/oauth/approve', first)).status).toBe(404)
  // Eleven minutes is just past the ten allowed. The new time is worked out before the mock takes
  // over.
  const later = vi.spyOn(clock, 'now').mockReturnValue(new Date(clock.now().getTime() + 11 * 60_000))
  expect((await owner('POST /api/oauth/approve', late)).status).toBe(404)
  later.mockRestore()
})
