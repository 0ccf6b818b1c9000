import { expect, test, vi } from 'vitest'
import { overLatest } from './ownChanges'

const askWhichStays = vi.hoisted(() => vi.fn(async () => [true]))
vi.mock('./ConflictDialog', () => ({ askWhichStays }))

test.each([
  ['each took away another', [1], [2], [1], 1],
  ['both took away the same', [1], [1], [1], 0],
  ['the user chose all', [], [1, 2], [], 0],
  ['a colleague chose all, the user fewer', [1], [], [1], 1],
  ['the user chose all, a colleague fewer', [], [1], [], 1],
  ['one was added meanwhile', [1], [1, 2, 3], [1, 3], 0],
])('a list that means all when it is empty: %s', async (_, own, theirs, kept, asked) => {
  askWhichStays.mockClear()
  const lists = ['shops'] as const
  const form = { opened: { shops: [1, 2] }, typed: { shops: own }, read: async () => ({ shops: theirs }) }
  const { whole } = await overLatest({ ...form, lists, emptyIsAll: lists, names: {} })
  expect(whole.shops).toEqual(kept)
  expect(askWhichStays).toHaveBeenCalledTimes(asked)
})

test("the colleague's value takes only what both have changed, and what is saved during the question stays", async () => {
  const opened = { name: 'Чай', texts: { title: 'А', lead: 'Б' } }
  let now = { ...opened, texts: { title: 'їх', lead: 'Б' } }
  askWhichStays.mockImplementationOnce(async () => {
    now = { ...now, name: 'Кава' }
    return [false]
  })
  const typed = { ...opened, texts: { title: 'мій', lead: 'мій' } }
  const { whole, changes } = await overLatest({ opened, typed, read: async () => now, names: {} })
  expect(whole).toEqual({ name: 'Кава', texts: { title: 'їх', lead: 'мій' } })
  expect(changes).toEqual({ texts: { title: 'їх', lead: 'мій' } })
})
