import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { paidStorageNote } from './paidStorage'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2024-03-05T22:30:00Z') }) // the sixth in Kyiv already
})
afterEach(() => void vi.useRealTimers())

const note = (paid_from: string, price = 0, category = 'arrived') =>
  paidStorageNote({ category, storage: { paid_from, price } })

test.each([
  ['2024-03-07T00:00:00', 0, { soon: true, late: false, text: 'Платне зберігання з 07.03 — завтра' }],
  ['09.03.2024', 0, { soon: false, late: false, text: 'Платне зберігання з 09.03 — через 3 дн.' }],
  ['2024-03-06', 37.6, { soon: false, late: true, text: 'Платне зберігання з 06.03 · нараховано 38\u00a0грн' }],
])('storage paid from %s', (from, price, expected) => expect(note(from, price)).toMatchObject(expected))

test('no note without a date, nor for a parcel that does not wait', () => {
  expect([note('скоро'), note('2024-03-06', 5, 'delivered'), paidStorageNote(null)]).toEqual([null, null, null])
})
