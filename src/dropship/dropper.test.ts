/*
 * Checks the feed price and what is said before an order is deleted. Each order is a small base
 * record with a few fields changed, and the expected string lists what the question and the
 * deposit should mention.
 */
import { expect, test } from 'vitest'
import { type DropperOrderRecord, deleteQuestion, feedPrice, reportedDeposit } from './dropper'

// The first case is about rounding: 0.35 × 130 / 100 is 0.455, which becomes 0.46. In the last the
// extra 20 is added after the markup: 337.5 + 20.
test.each([
  [0.35, 30, 0, 0.46],
  [15.5, 30, 0, 20.15],
  [250, 35, 20, 357.5],
])('in the feed, %s with %s %% and %s more costs %s', (price, markup, plus, sum) =>
  expect(feedPrice(price, markup, plus)).toBe(sum),
)

const PAID = { paid_reported_at: '2026-01-01T10:00:00Z', pay_amount: 50 }
const order = (more: Partial<DropperOrderRecord>) =>
  ({ id: 37, recipient_name: 'Ткач', ship_mode: 'seller', delivery_state: null, ...more }) as DropperOrderRecord

test.each([
  [{ delivery_state: null }, 'goods'],
  [{ delivery_state: 'in_transit' }, 'goods'],
  [{ delivery_state: 'refused' }, 'goods'],
  [{ delivery_state: 'delivered' }, ''],
  [{ delivery_state: 'delivered', is_written_off: false }, 'gone'],
  // What the dropper has sent comes back to him.
  [{ ship_mode: 'dropper', delivery_state: 'refused', is_taken_back: false, ...PAID }, ''],
  [{ ship_mode: 'dropper', delivery_state: 'refused', ...PAID }, 'goods money'],
  [{ ship_mode: 'dropper', delivery_state: 'refused', is_taken_back: true, ...PAID }, 'goods money'],
  [{ ship_mode: 'dropper', ...PAID }, 'goods money'],
  [PAID, 'goods balance'],
  [{ ...PAID, owner_confirmed: true }, 'goods'],
] as const)('before an order is deleted with %j, it is said what comes back: %s', (more, said) => {
  const asked = order(more)
  const words = { goods: /повернеться назад/, gone: /буде списано/, money: /50\sгрн.*поверніть їх/ }
  // Asked with `mayCredit` true, so a deposit where the seller ships shows up as 'balance', not as
  // 'money'.
  const told = Object.entries(words).flatMap(([word, text]) => (text.test(deleteQuestion(asked, true)) ? word : []))
  expect([...told, ...(reportedDeposit(asked) ? ['balance'] : [])].join(' ')).toBe(said)
})
