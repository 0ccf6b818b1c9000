/*
 * Checks by title that `isConnected` changes the wow and rozetka scenes of a shop with neither
 * marketplace.
 */
import { expect, test } from 'vitest'
import { onboardingScene } from './scenes'

test.each([
  ['wow', true, 'Є контакт!'],
  ['wow', false, 'ФОП створено!'],
  ['rozetka', true, 'Ще один майданчик?'],
  ['rozetka', false, 'Захочете на маркетплейс?'],
])('step %s of a seller at neither Prom nor Rozetka, connected elsewhere: %s', (current, isConnected, title) => {
  const has = { shop: true, prom: false, rozetka: false }
  // With 300 orders the connected wow scene takes its branch with data, not «Магазин підключено!».
  const state = { eligible: true, current, has, context: { orders: 300, products: 57 } }
  expect(onboardingScene(state, { isConnected, mobile: false, mobileContinue: false, quiet: false }).title).toBe(title)
})
