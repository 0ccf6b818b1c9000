/*
 * Holds the reading and writing of sums, phones, order numbers and times to tables of examples,
 * and plain numbers and two of the date formats to what `Intl` gives for Ukrainian. Where a test
 * sets the clock, the hook after it puts the real one back.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import {
  formatAgo,
  formatNumber,
  formatSum,
  formatUah,
  normalizePhoneUa,
  orderNoLabel,
  parseAmount,
  periodLabel,
  pluralForm,
} from './format'
import { withOneCode } from './phoneEntry'
import { formatDay, formatDayTime, formatMessageTime, formatShortDateTime, formatUtcDateTime } from './time'

afterEach(() => void vi.useRealTimers())

const plain = (text: string) => text.replace(/\s/g, ' ')

// With both a comma and a dot, the later kind begins the fraction: "1,200.50" and "1.200,50" are
// both 1200.5. A dot that repeats, as in "1.200.000", only groups. Without a digit the answer is
// null, not 0.
describe('typed sums', () => {
  test.each([
    ['1 500', 1500],
    ['1\u00a0500,50', 1500.5],
    ['1,200.50', 1200.5],
    ['1.200,50', 1200.5],
    ['1.234.567,8', 1234567.8],
    ['1.200.000', 1200000],
    ['12,5', 12.5],
    ['12,,5', 12],
    ['12.', 12],
    ['12 грн', 12],
    ['12\u00a0500,50 грн.', 12500.5],
    ['$1,203.40', 1203.4],
    ['€ 12,50', 12.5],
    [',5', 0.5],
    ['-3', -3],
    ['грн', null],
    ['', null],
  ])('%s is %s', (text, sum) => expect(parseAmount(text)).toBe(sum))
})

// `local_no` comes first, then `order_id`, then `id`; a `local_no` of 0 counts as none.
test.each([
  [{ id: 9, order_id: 318, local_no: 57 }, '№57'],
  [{ id: 9, order_id: 318, local_no: 0 }, '#318'],
  [{ id: 9 }, '#9'],
])('%o is shown as %s', (order, label) => expect(orderNoLabel(order)).toBe(label))

test.each([
  [1234.5, '1 235'],
  [0, '0'],
  [null, '—'],
  ['багато', '—'],
])('%s is written %s', (value, text) => expect(plain(formatNumber(value))).toBe(text))

// Kopecks take two digits or none, judged after rounding: 99.999 becomes 100, without ",00".
test.each([
  [1200, '1 200'],
  [1200.5, '1 200,50'],
  [-0.054, '-0,05'],
  [99.999, '100'],
  [null, '—'],
  ['багато', '—'],
])('the sum %s is written %s', (sum, text) => expect(plain(formatSum(sum))).toBe(text))

// A price below one hryvnia keeps its kopecks even as a whole sum, and 0.0451 all four digits:
// rounded, they would read as 0 and 0,05.
test.each([
  [1200, '1 200 ₴', '1 200 ₴', '1 200,00 ₴'],
  [129.5, '130 ₴', '129,50 ₴', '129,50 ₴'],
  [0.42, '0,42 ₴', '0,42 ₴', '0,42 ₴'],
  [0.0451, '0,0451 ₴', '0,0451 ₴', '0,0451 ₴'],
  [0, '0 ₴', '0 ₴', '0,00 ₴'],
])('one piece at %s costs %s, %s as a rate, %s in a column', (price, whole, rate, column) => {
  const written = ([undefined, 'rate', 'rateCents'] as const).map((digits) => plain(formatUah(price, { digits })))
  expect(written).toEqual([whole, rate, column])
})

test('who wants kopecks sees both digits of them', () => {
  // The preference is read from `window` as the sum is written; left there, it would reach the
  // tests below.
  vi.stubGlobal('window', { __kxUiPrefs: { kopecks: true } })
  expect([129.5, 1200, 0.4].map((sum) => plain(formatUah(sum)))).toEqual(['129,50 ₴', '1 200 ₴', '0,40 ₴'])
  vi.unstubAllGlobals()
})

test.each([
  ['067 123-45-67', '+380671234567'],
  ['380671234567', '+380671234567'],
  ['671234567', ''],
  ['80671234567', '+80671234567'],
  ['067 123-45-67, 050 111-22-33', '+380671234567'],
  ['+380671234567 / +380501112233', '+380671234567'],
  [null, ''],
])('the phone %s becomes "%s"', (typed, phone) => expect(normalizePhoneUa(typed)).toBe(phone))

// A second code or a 0 behind the code goes. "+380382651234" already has nine digits behind its
// code, so there the 38 is part of the number.
test.each([
  ['+3800', '+380'],
  ['+3800671234567', '+380671234567'],
  ['+380380671234567', '+380671234567'],
  ['+380 80671234567', '+380671234567'],
  // A free line.
  ['+380 800123456', '+380 800123456'],
  // Signing up, a number that doesn't begin with "+380" is not taken.
  ['+380+38 (067) 123-45-67', '+380 (67) 123-45-67'],
  ['+380 067 123', '+380 67 123'],
  ['+380382651234', '+380382651234'],
  ['0671234567', '0671234567'],
  ['6', '+3806'],
  ['67 123 45 67', '+38067 123 45 67'],
])('behind the code %s becomes %s', (typed, phone) => expect(withOneCode(typed)).toBe(phone))

test('numbers and times are written as the browser would', () => {
  for (const digits of [0, 2, 4]) {
    // `signDisplay` matters for -0.4 without digits: it rounds to a negative zero, which is to be
    // written "0".
    const browsers = new Intl.NumberFormat('uk-UA', { maximumFractionDigits: digits, signDisplay: 'negative' })
    for (const value of [0, -0.4, 0.5, -2.5, 999, 1000, -1000, 123_456.49, -12_345_678, 1.005, -0.00001, 1e-7, 0.0451])
      expect(formatNumber(value, digits)).toBe(browsers.format(value))
  }
  const times = new Intl.DateTimeFormat('uk-UA', { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' })
  const days = new Intl.DateTimeFormat('uk-UA', { day: '2-digit', month: 'short' })
  vi.setSystemTime('2025-06-30')
  for (let month = 0; month < 12; month++) {
    // In Kyiv this is past midnight, on the 6th, so a day taken from UTC would show.
    const time = new Date(Date.UTC(2025, month, 5, 22, 7))
    expect(formatUtcDateTime(time.toISOString())).toBe(times.format(time))
    expect(formatShortDateTime(time.toISOString())).toBe(days.format(time))
  }
})

// Distance counts here, not the calendar year: five days back need no year, 362 days do.
test('in January the days of December need no year, those of the January before do', () => {
  vi.setSystemTime('2027-01-02T10:00:00')
  const written = (time: string) =>
    [formatShortDateTime, formatUtcDateTime, formatDayTime, formatMessageTime, formatDay].map((format) =>
      format(new Date(time).toISOString()),
    )
  expect(written('2026-12-28T09:30:00')).toEqual([
    '28 груд.',
    '28 груд., 09:30',
    '28.12, 09:30',
    '28.12 09:30',
    '28.12',
  ])
  expect(written('2026-01-05T09:30:00')).toEqual([
    '05.01.26',
    '05.01.26, 09:30',
    '05.01.26, 09:30',
    '05.01.26 09:30',
    '05.01.26',
  ])
  expect(periodLabel('r:2026-12-01:2026-12-31')).toBe('01.12 – 31.12')
  expect(periodLabel('r:2026-01-01:2026-01-31')).toBe('01.01 – 31.01.26')
  expect(periodLabel('r:2026-12-01:')).toBe('01.12 – ?')
})

// The last two digits come before the last one: 111 ends in 11 and is "many", while 21 is "one".
// The fraction takes "many" too.
test.each([
  [1, 'one'],
  [12, 'many'],
  [21, 'one'],
  [24, 'few'],
  [111, 'many'],
  [1.5, 'many'],
])('%s takes the form "%s"', (count, form) => expect(pluralForm(count, 'one', 'few', 'many')).toBe(form))

test('periods and ages', () => {
  expect(periodLabel('14d')).toBe('14d')
  expect(formatAgo(Date.now() - 61_000)).toBe('1 хв тому')
  // A time ahead of this clock counts as just now, not as a negative age.
  expect(formatAgo(Date.now() + 61_000)).toBe('щойно')
})
