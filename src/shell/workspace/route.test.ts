import { beforeEach, expect, test, vi } from 'vitest'
import { getChannels, setChannels } from '@/core/chosenChannels'
import type { ShopRecord } from '@/core/shop'
import { admittedPage, buildRouteHash, effectiveMarketplace, isAt, isModalHash, readRouteFromHash } from './route'
import { seedChannelsFromShops } from './seedChannels'

let stored: Record<string, string> = {}
beforeEach(() => {
  stored = {}
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, value: string) => {
      stored[key] = value
    },
  })
})

test.each([
  ['#orders/all', {}, 'orders', 'all'],
  ['#/orders/rozetka?from=mail', {}, 'orders', 'rozetka'],
  ['#products/kasta', {}, 'products', 'prom'],
  ['#products/kasta', { kordyx_channels: '["kasta"]' }, 'products', 'kasta'],
  ['#stock', { marketplace: 'rozetka' }, 'stock', 'rozetka'],
  ['#unknown', {}, 'overview', 'prom'],
  ['', { kx_page: 'tasks', marketplace: 'gone' }, 'tasks', 'prom'],
  ['#m1790000000000ab3f', { kx_page: 'orders', marketplace: 'rozetka' }, 'orders', 'rozetka'],
])('the address %s with %j', (hash, known, page, marketplace) => {
  stored = known as Record<string, string>
  expect(readRouteFromHash(hash)).toEqual({ page, marketplace })
})

test.each([
  ['#stock', 'all'],
  ['#products/prom', 'all'], // what "all" stands for there
  ['#products/rozetka', 'rozetka'],
  ['#orders/prom', 'prom'],
])('with "all" chosen, %s leaves %s', (hash, marketplace) => {
  expect(readRouteFromHash(hash, 'all').marketplace).toBe(marketplace)
})

test('only some pages name the marketplace, and only some show all together', () => {
  stored = { marketplace: 'rozetka' }
  expect(effectiveMarketplace({ page: 'orders', marketplace: 'all' })).toBe('all')
  expect(effectiveMarketplace({ page: 'stock', marketplace: 'all' })).toBe('rozetka')
  // Switched off in the settings since.
  stored = { marketplace: 'rozetka', kordyx_channels: '["prom","kasta"]' }
  expect(effectiveMarketplace({ page: 'stock', marketplace: 'all' })).toBe('prom')
  expect(buildRouteHash('products', 'rozetka')).toBe('#products/rozetka')
  expect(buildRouteHash('stock', 'rozetka')).toBe('#stock')
  expect(buildRouteHash('adshub', 'prom', '#adshub/landings?id=4')).toBe('#adshub/landings?id=4')
  expect(buildRouteHash('adshub', 'prom', '#orders/all')).toBe('#adshub')
})

test('a dialog’s history entry is no page, and what a screen has yet to read stays in the address', () => {
  expect(['#m1ab', '#market', '#m12', '#orders'].map(isModalHash)).toEqual([true, false, true, false])
  expect(isAt('#market?url=https%3A%2F%2Fprom.ua', '#market')).toBe(true)
  expect(isAt('#market', '#market/x')).toBe(false)
})

test.each([
  [{ sections: ['orders'], actions: [] }, 'finance', 'orders'],
  [{ sections: ['production'], actions: [] }, 'orders', 'production'],
  [{ sections: [], actions: [] }, 'overview', 'settings'],
  [{ sections: ['orders'], actions: [] }, 'admin', 'orders'],
])('a member with %j who asks for %s sees %s', (permissions, asked, page) => {
  stored = { kordyx_user: JSON.stringify({ id: 5, is_sub: true, permissions }) }
  expect(admittedPage(asked as 'orders')).toBe(page)
})

test('channels of the shops are switched on once', async () => {
  const shop = (has: Partial<ShopRecord>) => has as ShopRecord
  const shops = [shop({ has_kasta: true }), shop({ has_horoshop: true, has_epicentr: true })]
  const channels = () => JSON.parse(stored.kordyx_channels ?? 'null')
  seedChannelsFromShops(shops)
  await null
  expect(channels(), '«Усі» and the own orders stand beside a single marketplace too').toEqual([
    'epicentr',
    'kasta',
    'horoshop',
    'prom',
    'rozetka',
  ])
  stored.kordyx_channels = '["kasta"]'
  seedChannelsFromShops(shops)
  expect(channels()).toEqual(['kasta'])
  seedChannelsFromShops([...shops, shop({ has_magento: true, has_prom: true })])
  expect(channels()).toEqual(['kasta', 'prom', 'magento'])
})

test('who sells without a marketplace has his own sales alone, until a shop is connected', () => {
  const shop = (has: Partial<ShopRecord>) => has as ShopRecord
  seedChannelsFromShops([shop({ has_manual: true })])
  expect(getChannels()).toEqual(['manual'])
  seedChannelsFromShops([shop({ has_manual: true, has_prom: true })])
  expect(getChannels()).toEqual(['manual', 'prom'])
  setChannels(['manual'])
  seedChannelsFromShops([shop({ has_manual: true, has_prom: true })])
  expect(getChannels()).toEqual(['manual'])
})

test('a marketplace that was the only one comes back with its shop', () => {
  const seed = (has: Partial<ShopRecord>) => seedChannelsFromShops([has as ShopRecord])
  seed({ has_kasta: true })
  setChannels(['kasta'])
  seed({ has_manual: true })
  expect(getChannels()).toEqual(['manual'])
  seed({ has_manual: true, has_kasta: true })
  expect(getChannels()).toEqual(['manual', 'kasta'])
})

test('two accounts in one browser have the channels of their own shops', async () => {
  const enter = async (id: number, has: Partial<ShopRecord>) => {
    stored.kordyx_user = JSON.stringify({ id })
    seedChannelsFromShops([has as ShopRecord])
    await null
    return getChannels()
  }
  expect(await enter(1, { has_kasta: true })).toEqual(['kasta', 'prom', 'rozetka'])
  setChannels(['prom'])
  expect(await enter(2, { has_epicentr: true, has_kasta: true })).toEqual(['epicentr', 'kasta', 'prom', 'rozetka'])
  expect(await enter(1, { has_kasta: true })).toEqual(['prom'])
})
