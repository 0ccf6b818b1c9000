import { beforeEach, expect, test, vi } from 'vitest'

const stored = new Map<string, string>()
const log: string[] = []
beforeEach(() => {
  vi.resetModules()
  stored.clear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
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

test('a page goes on for the shop that it began with, whatever another tab chooses', async () => {
  stored.set('kordyx_token', 'own').set('kordyx_active_shop_id', '1')
  const { storeActiveShop } = await import('./browserSession')
  const { apiHeaders } = await import('./face')
  expect(apiHeaders()).toMatchObject({ 'X-Active-Shop-Id': '1' })
  stored.set('kordyx_active_shop_id', '2')
  expect(apiHeaders()).toMatchObject({ 'X-Active-Shop-Id': '1' })
  storeActiveShop('')
  expect(apiHeaders()).toEqual({ Authorization: 'Bearer own' })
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
  const { apiHeaders, currentFace } = await import('./face')
  currentFace().onSessionRefused?.('sellers')
  expect(apiHeaders()).toEqual({})
  expect(stored.get('kordyx_token')).toBe('operators')
})
