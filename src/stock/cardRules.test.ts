import { expect, test } from 'vitest'
import { toHundredths } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { priceLock, promBasePrice } from './cardPrices'
import { changedContent, startingPrice } from './cardRules'
import type { MarketplaceCardRecord } from './stock'

test.each([
  [15, 18.5],
  [15, 1249.99],
  [15, 0.42],
  [20, 0.42],
  [30, 249],
])('with −%s %% at Prom the buyer pays the %s that were typed', (value, price) => {
  const discount = { type: 'percent' as const, value }
  const base = promBasePrice({ marketplace: 'prom', discount_active: true, discount }, price) ?? 0
  expect(toHundredths(base * (1 - value / 100))).toBe(price)
})

test.each([
  [[269, 269], '269'],
  [[269, 291], ''],
  [[269, null], ''],
  [[12.5], '12,5'],
])('the price for all cards begins from theirs %j as "%s"', (prices, text) => {
  expect(startingPrice(prices.map((price) => ({ price }) as MarketplaceCardRecord))).toBe(text)
})

test('a card whose marketplace has moved to another ФОП takes no price there', () => {
  const shops = [{ id: 1, has_prom: false } as ShopRecord, { id: 2, has_prom: true } as ShopRecord]
  const locks = [1, 2, 3].map((shop_id) => priceLock({ marketplace: 'prom', shop_id } as MarketplaceCardRecord, shops))
  expect(locks).toEqual([expect.stringContaining('відключено'), null, null])
})

test.each([
  [{ uk: 'Чашка', ru: 'Чашка' }, { uk: '', ru: '' }, [['uk', 'Чашка', null]]],
  [
    { uk: 'Чашка', ru: 'Кружка' },
    { uk: '', ru: 'Новая' },
    [
      ['uk', 'Чашка', null],
      ['ru', 'Кружка', 'Новая'],
    ],
  ],
])('of the titles %o and descriptions %o only what was typed goes to Prom, and all of it', (titles, texts, sent) => {
  const changes = changedContent({ uk: 'Кухоль', ru: 'Чашка' }, titles, texts)
  expect(changes.map(({ language, name, description }) => [language, name, description])).toEqual(sent)
})
