/*
 * Pins down which standard automations are blocked for a shop by its connections, and how many
 * rule examples each set of channels is offered. The expected keys are compared as one joined
 * string, so their order must follow the catalogue.
 */
import { expect, test } from 'vitest'
import type { ShopRecord } from '@/core/shop'
import { examplesFor } from './rules/examples'
import { blockingText } from './shopRoutines'
import { STANDARD_AUTOMATIONS } from './standard/catalogue'

const ITEMS = STANDARD_AUTOMATIONS.flatMap(({ items }) => items)
const BEYOND_CHATS = 'buyer_ttn arrived_3d delivered_prom prepay_qr thanks notify_low_balance'
/**
 * Items without needs are never counted. The shop is a partial record: a flag that is not given
 * reads as undefined and so counts as lacking.
 */
const idleAt = (shop: Partial<ShopRecord>) =>
  ITEMS.filter((item) => 'needs' in item && blockingText(shop as ShopRecord, item.needs))
    .map(({ key }) => key)
    .join(' ')
const IDLE = {
  has_rozetka: 'delivered_prom ttn_status delivered_other',
  has_epicentr: `${BEYOND_CHATS} ttn_status paid_ttn delivered_roz`,
  has_kasta: `${BEYOND_CHATS} auto_accept ttn_status paid_ttn delivered_roz`,
}
test.each(Object.entries(IDLE))('a shop with %s alone is told what has nothing to do there', (flag, idle) => {
  expect(idleAt({ [flag]: true, has_fiscal: true, has_sms: true, has_requisites: true })).toBe(idle)
})
// Everything else it might need is given here, so only has_requisites can block prepay_qr.
test('nobody can pay in advance to a shop without requisites', () => {
  expect(idleAt({ has_prom: true, has_rozetka: true, has_fiscal: true, has_sms: true })).toContain('prepay_qr')
})

// These counts depend on the list of examples and change when examples for a channel are added or
// removed.
test.each([
  [['prom', 'rozetka'], 11],
  [['prom'], 9],
  [['kasta'], 3],
])('who sells at %s is offered the examples of rules that do something there', (channels, count) => {
  expect(examplesFor(channels)).toHaveLength(count)
})
