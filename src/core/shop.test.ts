/*
 * Checks the order in which a form's first shop is picked: the stored choice if offered, then the
 * first active one, then the first of all.
 */
import { afterEach, expect, test } from 'vitest'
import { storeActiveShop } from './api/browserSession'
import { startingShop } from './shop'

/**
 * Shop 1 is switched off; 2 and 3 work.
 */
const shops = [false, true, true].map((is_active, place) => ({ id: place + 1, is_active }))

afterEach(() => storeActiveShop(''))

test.each([
  ['the one that the workspace shows', '3', shops, 3],
  ['the first that works, where all are shown', '', shops, 2],
  ['another one, where the chosen one is not offered', '3', shops.slice(0, 2), 2],
  ['one that is switched off, where there is no other', '', shops.slice(0, 1), 1],
])('a form begins with %s', (_which, chosen, offered, id) => {
  storeActiveShop(chosen)
  expect(startingShop(offered)?.id).toBe(id)
})
