/*
 * Checks that stored values of any shape become complete layouts, that presets are recognised, and
 * that moves and visibility changes keep the layout's rules. Layouts are mostly compared as three
 * joined strings, which leaves the version out.
 */
import { expect, test } from 'vitest'
import {
  DEFAULT_ORDER_CARD_LAYOUT,
  moveOrderCardBlock,
  normalizeOrderCardLayout,
  orderCardPresetOf,
  setOrderCardBlockVisibility,
} from './layout'

const lists = ({ order, hidden, collapsed }: typeof DEFAULT_ORDER_CARD_LAYOUT) =>
  [order, hidden, collapsed].map((blocks) => blocks.join(' '))
const usual = lists(DEFAULT_ORDER_CARD_LAYOUT)

// In the first case shipment goes in after items, payment after buyer, finance after payment and
// details after labels. In the second, finance is missing from the stored order, so its stored
// hiding is ignored and it comes in collapsed as usual.
test.each([
  [
    { v: 1, order: ['buyer', 'items', 'labels'], hidden: ['labels'], collapsed: ['buyer'] },
    ['buyer payment finance items shipment labels details', 'labels', 'buyer finance details'],
  ],
  [
    { order: ['details', 'items', 'details', 'chats'], hidden: ['finance'], collapsed: [] },
    ['details items shipment buyer payment finance labels', '', 'finance'],
  ],
  [{ v: 0, order: [...DEFAULT_ORDER_CARD_LAYOUT.order], hidden: 7, collapsed: null }, [usual[0], '', '']],
  [{ v: 2, order: ['details'] }, usual],
  [['items'], usual],
  ['items', usual],
  [null, usual],
])('%j becomes a whole layout', (stored, expected) => expect(lists(normalizeOrderCardLayout(stored))).toEqual(expected))

test('a preset is known by its blocks, whatever the order of what it hides', () => {
  const { order, collapsed } = DEFAULT_ORDER_CARD_LAYOUT
  const turned = { v: 1, order: [...order], hidden: [], collapsed: [...collapsed].reverse() }
  expect(orderCardPresetOf(turned)).toBe('standard')
  // One step up puts details before labels, and the order of the blocks does count.
  expect(orderCardPresetOf(moveOrderCardBlock(turned, 'details', -1))).toBeNull()
})

test('moving past an end changes nothing; a block is hidden or collapsed, never both', () => {
  const layout = normalizeOrderCardLayout(null)
  // `toBe` asks for the very same object, not an equal copy.
  expect(moveOrderCardBlock(layout, 'items', -1)).toBe(layout)
  expect(moveOrderCardBlock(layout, 'details', 1)).toBe(layout)
  expect(moveOrderCardBlock(layout, 'items', 1).order.slice(0, 2)).toEqual(['shipment', 'items'])
  expect(lists(setOrderCardBlockVisibility(layout, 'finance', 'hidden')).slice(1)).toEqual(['finance', 'details'])
})
