import { beforeEach, expect, test, vi } from 'vitest'

const stored = new Map<string, string>()
const log: string[] = []
const storageOf = (values: Map<string, string>) => ({
  getItem: (key: string) => values.get(key) ?? null,
  setItem: (key: string, value: string) => void values.set(key, value),
  removeItem: (key: string) => void values.delete(key),
})
beforeEach(() => {
  vi.resetModules()
  stored.clear()
  vi.stubGlobal('sessionStorage', storageOf(new Map()))
  vi.stubGlobal('localStorage', {
    ...storageOf(stored),
    setItem: (key: string, value: string) => {
      log.push(key)
      stored.set(key, value)
    },
    removeItem: (key: string) => {
      log.push(key)
      stored.delete(key)
    },
  })
})

test('a tab goes on for the shop that it shows, whatever another one chooses, until its account is another', async () => {
  stored.set('kordyx_token', 'own').set('kordyx_active_shop_id', '1')
  const load = async () => {
    vi.resetModules()
    return { ...(await import('./browserSession')), ...(await import('./face')) }
  }
  const { apiHeaders } = await load()
  expect(apiHeaders()).toMatchObject({ 'X-Active-Shop-Id': '1' })
  stored.set('kordyx_active_shop_id', '2')
  expect(apiHeaders()).toMatchObject({ 'X-Active-Shop-Id': '1' })
  expect((await load()).apiHeaders()).toMatchObject({ 'X-Active-Shop-Id': '1' })

  stored.set('kordyx_token', 'others')
  expect((await load()).apiHeaders()).toMatchObject({ 'X-Active-Shop-Id': '2' })
  stored.set('kordyx_token', 'own')
  const { storeActiveShop, apiHeaders: headersNow } = await load()
  storeActiveShop('')
  expect(headersNow()).toEqual({ Authorization: 'Bearer own' })
  expect(stored.has('kordyx_active_shop_id')).toBe(false)
})

test.each(['beginActing', 'restoreOperatorSession'] as const)(
  '%s: other tabs hear that the user is another before the token is',
  async (change) => {
    stored.set('kordyx_token', 'own').set('kordyx_user', '{"id":1}').set('kordyx_active_shop_id', '1')
    stored.set('kordyx_token_admin_backup', 'operator')
    const session = await import('./browserSession')
    session.getActiveShopId()
    log.length = 0
    session[change]('sellers', 'owner@demo.test')
    expect(log.filter((key) => /^kordyx_(user|token)$/.test(key))).toEqual(['kordyx_user', 'kordyx_token'])
    expect([stored.has('kordyx_user'), session.getActiveShopId()]).toEqual([false, ''])
  },
)

test('an operator whose acting session ends while he stays for a text saves nothing in his own name', async () => {
  stored.set('kordyx_token', 'sellers').set('kordyx_token_admin_backup', 'operators')
  vi.stubGlobal('location', { reload: () => {} })
  vi.stubGlobal('document', { body: {} })
  vi.stubGlobal('window', new EventTarget())
  const { apiHeaders, currentFace } = await import('./face')
  currentFace().onSessionRefused?.('sellers')
  expect(apiHeaders()).toEqual({})
  expect(stored.get('kordyx_token')).toBe('operators')
})

test.each([
  [undefined, '2'],
  [3, '3'],
  // The server knows no other way to ask for all.
  [0, null],
])('while ФОП 2 is chosen, a request for %s names %s', async (id, named) => {
  stored.set('kordyx_token', 'own').set('kordyx_active_shop_id', '2')
  const send = vi.fn(async (_address: string, _init: { headers: Headers }) => Response.json({}))
  vi.stubGlobal('fetch', send)
  const { ofShop, readOnce } = await import('./requests')
  await readOnce('/api/shops' as never, { headers: ofShop(id) })
  expect(send.mock.calls[0]?.[1].headers.get('X-Active-Shop-Id')).toBe(named)
})
