import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/failures'
import { saveForm } from './saveForm'

const askWhichStays = vi.hoisted(() => vi.fn(async () => [true]))
vi.mock('./ConflictDialog', () => ({ askWhichStays }))
beforeEach(() => {
  vi.stubGlobal('window', new EventTarget())
  askWhichStays.mockClear()
})

let records = 0
/** A record that a colleague has made `now` of. */
function stored<T extends object>(now: T) {
  const record = { key: `record:${records++}`, read: async () => now }
  function change(part: Partial<T>) {
    now = { ...now, ...part }
  }
  const send = vi.fn(async (whole: T, _changes: Partial<T>) => change(whole))
  return { record, send, change, now: () => now }
}

test.each([
  ['each took away another', [1], [2], [1], 1],
  ['both took away the same', [1], [1], [1], 0],
  ['the user chose all', [], [1, 2], [], 0],
  ['a colleague chose all, the user fewer', [1], [], [1], 1],
  ['the user chose all, a colleague fewer', [], [1], [], 1],
  ['one was added meanwhile', [1], [1, 2, 3], [1, 3], 0],
])('a list that means all when it is empty: %s', async (_, own, theirs, kept, asked) => {
  const { record, send, now } = stored({ shops: theirs })
  const lists = ['shops'] as const
  const form = { opened: { shops: [1, 2] }, typed: { shops: own }, lists, emptyIsAll: lists, names: {} }
  await saveForm(record, form, send)
  expect(now().shops).toEqual(kept)
  expect(askWhichStays).toHaveBeenCalledTimes(asked)
})

test("the colleague's value takes only what both have changed, and what is saved during the question stays", async () => {
  const opened = { name: 'Чай', texts: { title: 'А', lead: 'Б' } }
  const { record, send, change } = stored({ ...opened, texts: { title: 'їх', lead: 'Б' } })
  askWhichStays.mockImplementationOnce(async () => {
    change({ name: 'Кава' })
    return [false]
  })
  await saveForm(record, { opened, typed: { ...opened, texts: { title: 'мій', lead: 'мій' } }, names: {} }, send)
  const texts = { title: 'їх', lead: 'мій' }
  expect(send).toHaveBeenCalledExactlyOnceWith({ name: 'Кава', texts }, { texts })
})

test("a form goes on from a colleague's text that was chosen over its own, though nothing is sent", async () => {
  const { record, send, now } = stored({ name: 'їх' })
  askWhichStays.mockResolvedValueOnce([false])
  const form = { opened: { name: 'Чай' }, typed: { name: 'мій' }, names: {} }
  expect(await saveForm(record, form, send)).toEqual({ whole: now() })
  expect(send).not.toHaveBeenCalled()
})

test.each([
  ['a login has arrived, and the password beside it that nobody can read', { login: 'new', password: 'secret' }, 'new'],
  ['a sum has arrived, though it is stored in other words', { login: '1 200,50', password: '' }, '1200,5'],
])('after a lost answer the record tells that %s', async (_, typed, login) => {
  const opened = { login: 'old', password: '' }
  const { record, change } = stored(opened)
  await saveForm(record, { opened, typed, names: { login: 'Логін' } }, async () => {
    change({ login })
    throw new ApiError(0, 'No answer')
  })
})

test('what the user has saved himself is no colleague’s, though his next form began before it', async () => {
  const opened = { name: 'Чай', price: '100' }
  const { record, send, now } = stored(opened)
  await saveForm(record, { opened, typed: { ...opened, price: '120' }, names: {} }, send)
  await saveForm(record, { opened, typed: { ...opened, price: '130' }, names: {} }, send)
  expect(now().price).toBe('130')
  expect(askWhichStays).not.toHaveBeenCalled()
})
