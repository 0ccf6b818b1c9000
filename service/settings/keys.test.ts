import { expect, test, vi } from 'vitest'
import { clock } from '../core/clock'
import { startTestService } from '../testService'

const { askAs, askAsStranger, app } = startTestService()
const owner = askAs('owner')
const withKey = (key: string) => (address: string, body?: unknown) =>
  askAsStranger(address, body, { authorization: `Bearer ${key}` })

test('a reading key pages through the stock, writes nothing and signs nobody in', async () => {
  const { body } = await owner('POST /api/api-keys', { name: 'BAS', scopes: 'read' })
  const ask = withKey(body.key)
  const { body: all } = await ask('GET /api/v1/stock?limit=4')
  const { body: first } = await ask('GET /api/v1/stock?limit=2')
  const { body: second } = await ask(`GET /api/v1/stock?limit=2&cursor=${first.next_cursor}`)
  expect([...first.data, ...second.data]).toEqual(all.data)
  expect((await ask('GET /api/v1/stock?cursor=x')).body.error.code).toBe('invalid_cursor')
  expect((await ask('POST /api/v1/stock', { items: [] })).body.error.code).toBe('read_only_key')
  expect((await ask('GET /api/auth/me')).status).toBe(401)
  expect((await ask('GET /api/mcp')).status).toBe(401)
  for (const list of ['api-keys', 'action-log']) expect((await owner(`GET /api/${list}`)).text).not.toContain(body.key)
})

test('a writing key changes the stock row by row, until it is revoked', async () => {
  const { body } = await owner('POST /api/api-keys', { name: 'Облік', scopes: 'write' })
  const ask = withKey(body.key)
  const { sku } = (await ask('GET /api/v1/stock')).body.data[0]
  const items = [
    { sku, qty: 3 },
    { sku: 'none', qty: 1 },
    { sku, qty: 3 },
    { sku, delta: -5 },
  ]
  expect((await ask('POST /api/v1/stock', { items })).body.data).toMatchObject([
    { ok: true, new_qty: 3 },
    { ok: false, error: { code: 'sku_not_found' } },
    { ok: true, changed: false },
    { old_qty: 3, new_qty: 0, clamped: true },
  ])
  expect((await owner('GET /api/action-log')).body.items[0]).toMatchObject({ actor: 'API «Облік»', entity: 'stock' })
  await owner(`DELETE /api/api-keys/${body.id}`)
  expect(await ask('GET /api/v1/me')).toMatchObject({ status: 401, body: { error: { code: 'invalid_key' } } })
})

test("an assistant's key reads, is logged, and ends with its connection", async () => {
  const ask = withKey((await owner('POST /api/mcp/personal-key')).body.key)
  expect((await ask('GET /api/mcp')).body.week.length).toBeGreaterThan(1)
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
    return { req: String(headers.location).split('=')[1] }
  }
  const [first, late] = [await askForConsent(), await askForConsent()]
  expect((await askAs('manager')('POST /api/oauth/approve', first)).status).toBe(403)
  expect((await owner('POST /api/oauth/approve', first)).status).toBe(200)
  expect((await owner('POST /api/oauth/approve', first)).status).toBe(404)
  const later = vi.spyOn(clock, 'now').mockReturnValue(new Date(clock.now().getTime() + 11 * 60_000))
  expect((await owner('POST /api/oauth/approve', late)).status).toBe(404)
  later.mockRestore()
})
