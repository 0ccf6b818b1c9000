/*
 * Checks the wording chosen for unknown shops, for both main marketplaces, for one alone and for
 * others.
 */
import { expect, test } from 'vitest'
import { marketWords } from './marketWords'
import { CONNECTED_KEYS, type ConnectedKey } from './vocab/channels'

/**
 * Keys that aren't named become false, so a bare `shop()` stands for a shop without any
 * marketplace.
 */
const shop = (...keys: ConnectedKey[]) =>
  Object.fromEntries(CONNECTED_KEYS.map((key) => [`has_${key}`, keys.includes(key)])) as Record<
    `has_${ConnectedKey}`,
    boolean
  >

test.each([
  [undefined, 'Prom/Розетці'],
  [[shop('prom'), shop('rozetka', 'kasta')], 'Prom/Розетці'],
  [[shop('prom'), shop()], 'Prom'],
  [[shop('rozetka')], 'Розетці'],
  [[shop('prom'), shop('kasta')], 'маркетплейсах'],
  [[shop('epicentr')], 'маркетплейсах'],
])('%#: %s', (shops, words) => expect(marketWords(shops, 'Prom/Розетці')).toBe(words))
