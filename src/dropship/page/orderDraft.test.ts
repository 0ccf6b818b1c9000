/*
 * Checks when a forgotten sum is asked about: who ships, what was typed as the sum, and whether
 * there is a waybill.
 */
import { expect, test } from 'vitest'
import { EMPTY_DRAFT, isSumForgotten, NO_PLACE } from './orderDraft'

/**
 * Name and branch are filled in, so each row turns only on its own three values.
 */
const FILLED = {
  ...EMPTY_DRAFT,
  recipient_name: 'Мельник Ольга',
  place: { ...NO_PLACE, branch: { ref: 'branch-1', name: 'Відділення №1' } },
}

// Unreadable text such as "≈500" counts as forgotten, a typed 0 does not.
test.each([
  ['dropper', '', '', true],
  ['dropper', '≈500', ' ', true],
  ['dropper', '0', '', false],
  ['dropper', '', '20451234567890', false],
  ['seller', '', '', false],
] as const)(
  'where the %s ships, the sum "%s" with the waybill "%s" is asked about: %s',
  (mode, cod_amount, manual_ttn, isAsked) =>
    expect(isSumForgotten(mode, { ...FILLED, cod_amount, manual_ttn })).toBe(isAsked),
)

test('without a name or a branch the sum is not asked about yet', () => {
  expect(isSumForgotten('dropper', { ...FILLED, recipient_name: ' ' })).toBe(false)
  expect(isSumForgotten('dropper', { ...FILLED, place: NO_PLACE })).toBe(false)
})
