/*
 * Checks how the link draft turns typed texts and saved records into what is sent: prices, the
 * seller's terms, the list of payees and the list of SKUs. The last test goes the whole way of an
 * edit, from a saved link through the form and the merge to the body.
 */
import { expect, test } from 'vitest'
import { overKnown } from '@/ui_kit/saveForm'
import type { DropperLinkRecord } from '../dropper'
import {
  buildDropperLinkPayload,
  dropshipSettingsOf,
  linkBodyOf,
  linkFormOf,
  payeeOptions,
  withSkus,
} from './linkDraft'

const NEW = dropshipSettingsOf()

test.each([
  ['1 200,50', { 'a-1': 1200.5 }],
  ['1,200.50', { 'a-1': 1200.5 }],
  ['0', {}],
  ['-5', {}],
  ['дорого', {}],
])('the price %s', (typed, prices) => {
  // The SKU is written with a space and a capital, while the price stands under its normalised
  // key. The price of "removed" must not come out, as that SKU is not in the list.
  const withRemoved = new Map(Object.entries({ 'a-1': typed, removed: '10' }))
  expect(buildDropperLinkPayload([' A-1'], withRemoved, NEW).prices).toEqual(prices)
})

test('the seller’s terms are sent only where the seller ships, and then without prepayment', () => {
  // Blank hold days must fall back to the default of 7, while the typed debt limit must arrive as
  // a number.
  const pay = { ...NEW, prepay_required: true, hold_days: ' ', debt_limit: '450' }
  expect(buildDropperLinkPayload([], new Map(), pay)).not.toHaveProperty('hold_days')
  expect(buildDropperLinkPayload([], new Map(), { ...pay, ship_mode: 'seller' })).toMatchObject({
    prepay_required: false,
    hold_days: 7,
    debt_limit: 450,
    cod_fee_pct: 0,
  })
})

test('an account that a shop and a saved receiver share is offered once, as the shop’s', () => {
  // The two numbers differ by a space alone, and the empty legal name makes the shop's plain name
  // the expected one.
  const shop = { name: 'Крамниця', legal_name: '', iban: 'UA12 34', edrpou: '1' }
  expect(payeeOptions([shop], [{ name: 'Інший', iban: 'UA1234', code: '' }])).toMatchObject([{ name: 'Крамниця' }])
})

test('added goods come in lower case, each once', () => {
  expect(withSkus(['A-1'], [{ sku: 'a-1' }, { sku: 'B-2' }, { sku: 'b-2 ' }])).toEqual(['A-1', 'b-2'])
})

test.each([
  ['an emptied deposit', { seller_prepay: '' }, { seller_prepay: '', refusal_fee: '60', ship_shop_id: 2 }],
  ['an emptied fee', { refusal_fee: '' }, { seller_prepay: '100', refusal_fee: '', ship_shop_id: 2 }],
  ['the first sender', { ship_shop_id: null }, { seller_prepay: '100', refusal_fee: '60', ship_shop_id: null }],
])('%s is sent when the seller ships again', async (_, typed, sent) => {
  // Opened in the dropper's mode, where the seller's terms are not sent. The form must hold them
  // all the same, so that the terms left untouched go out after the switch.
  const link = { name: 'Марина', sku_list: ['a-1'], prices: { 'a-1': 200 }, ship_mode: 'dropper' }
  const terms = { seller_prepay: 100, refusal_fee: 60, ship_shop_id: 2 }
  const opened = linkFormOf({ ...link, ...terms } as unknown as DropperLinkRecord)
  const form = { ...opened, ship_mode: 'seller' as const, ...typed }
  // The opened form is also passed as the second argument, so the differences expected below come
  // from the typed fields alone.
  const whole = await overKnown({ opened, typed: form, names: {} }, opened)
  expect(linkBodyOf(whole)).toMatchObject({ ship_mode: 'seller', prices: { 'a-1': 200 }, ...sent })
})
