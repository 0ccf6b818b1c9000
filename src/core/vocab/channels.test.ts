/*
 * Checks the names of order sources: «manual» reads differently on orders, and an unknown key is
 * shown as it is.
 */
import { expect, test } from 'vitest'
import { channelLabel, orderChannelLabel } from './channels'

test('every source of orders has a name, also where nothing switches to it', () => {
  expect(['opencart', 'pos', 'manual'].map(channelLabel)).toEqual(['OpenCart', 'Каса', 'Мій магазин'])
  expect(['prom', 'pos', 'manual', 'new-one'].map(orderChannelLabel)).toEqual(['Prom', 'Каса', 'Магазин', 'new-one'])
})
