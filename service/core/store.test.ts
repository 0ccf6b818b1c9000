import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type Collection, moveDates, Records, type Renew } from './store'

interface Note {
  id: number
  text: string
  at?: string
}
const DAY = 86_400_000
let folder = ''
let now = Date.parse('2026-03-05T10:00:00Z')
let records: Records
const openFile = (renewed?: Record<string, Renew>) => {
  records = new Records(path.join(folder, 'test.db'), {
    now: () => now,
    isDemo: (account) => account === 1,
    canRewind: true,
    renewed,
  })
}
const notes = (account = 1) => records.change((open) => [...open<Note>(account, 'note').all()])

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'kordyx-store-'))
  openFile()
})
afterEach(() => {
  records.close()
  rmSync(folder, { recursive: true })
})

test('writes to several accounts take effect together, or not at all', () => {
  const write = (problem?: Error) =>
    records.change((open) => {
      open<Note>(1, 'note').put({ id: 1, text: 'one' })
      open<Note>(2, 'note').put({ id: 1, text: 'two' })
      expect(open<Note>(1, 'note').all()).toHaveLength(1)
      if (problem) throw problem
    })
  expect(() => write(new Error('refused'))).toThrow('refused')
  expect([...notes(1), ...notes(2)]).toEqual([])
  write()
  records.close()
  openFile()
  expect([notes(1)[0]?.text, notes(2)[0]?.text]).toEqual(['one', 'two'])
})

test('a number is never given twice, also after its record is gone', () => {
  const add = () =>
    records.change((open) => {
      const all = open<Note>(1, 'note')
      return all.put({ id: all.nextId(), text: '' }).id
    })
  expect([add(), add()]).toEqual([1, 2])
  records.change((open) => open<Note>(1, 'note').remove(2))
  records.close()
  openFile()
  expect(add()).toBe(3)
})

test('a record cannot be changed but by writing it anew, and not after its request', () => {
  const kept = records.change((open) => {
    open<Note>(1, 'note').put({ id: 1, text: 'one' })
    return open<Note>(1, 'note')
  })
  expect(() => Object.assign(kept.get(1) ?? {}, { text: 'two' })).toThrow()
  expect(() => kept.put({ id: 1, text: 'two' })).toThrow()
  expect(notes()[0]?.text).toBe('one')
})

test('records of an earlier version are renewed once, and stay so', () => {
  records.change((open) => open<Note>(2, 'note').put({ id: 1, text: 'old' }))
  records.close()
  openFile({ note: (stored) => stored.map((one) => ({ ...one, text: 'new' })) })
  expect(notes(2)).toEqual([{ id: 1, text: 'new' }])
  records.close()
  openFile()
  expect(notes(2)).toEqual([{ id: 1, text: 'new' }])
})

test('the dates of a demo account move on by whole days since they were written', () => {
  const at = '2026-03-05T08:30:00.000Z'
  for (const account of [1, 2]) records.change((open) => open<Note>(account, 'note').put({ id: 1, text: '', at }))
  const atNextStart = (passed: number) => {
    records.close()
    now += passed
    openFile()
    return [notes(1)[0]?.at, notes(2)[0]?.at]
  }
  expect(atNextStart(0.9 * DAY)).toEqual([at, at])
  expect(atNextStart(2.2 * DAY)).toEqual(['2026-03-08T08:30:00.000Z', at])
  expect(atNextStart(0)).toEqual(['2026-03-08T08:30:00.000Z', at])
})

test('only dates and times are moved', () => {
  const doc = {
    day: '2026-02-28',
    time: '2026-12-31 23:59',
    phone: '2026-02-2',
    text: '2026-02-28 прийшло',
    deep: [{ at: '2024-02-28T00:00:00+02:00' }],
  }
  expect(moveDates(doc, 1)).toEqual({
    ...doc,
    day: '2026-03-01',
    time: '2027-01-01 23:59',
    deep: [{ at: '2024-02-29T00:00:00+02:00' }],
  })
})

test('a rewind takes back what was changed since the mark', () => {
  records.change((open) => open<Note>(1, 'note').put({ id: 1, text: 'first' }))
  records.mark()
  records.change((open) => open<Note>(1, 'note').put({ id: 1, text: 'second' }))
  records.change((open) => {
    open<Note>(1, 'note').put({ id: 1, text: 'third' })
    open<Note>(1, 'note').put({ id: 2, text: 'new' })
  })
  records.rewind()
  expect(notes()).toEqual([{ id: 1, text: 'first' }])
  expect(records.change((open) => open<Note>(1, 'note').nextId())).toBe(2)
})

test('a look-up by a field follows every write, its own at once and no refused one', () => {
  const idsOf = (text: string, write: (all: Collection<Note>) => void = () => {}) =>
    records.change((open) => {
      const all = open<Note>(1, 'note')
      all.where('text', text)
      write(all)
      return all
        .where('text', text)
        .map(({ id }) => id)
        .sort()
    })
  expect(idsOf('a', (all) => [1, 2, 3].map((id) => all.put({ id, text: 'a' })))).toEqual([1, 2, 3])
  expect(
    idsOf('a', (all) => {
      all.put({ id: 1, text: 'b' })
      all.remove(2)
      all.put({ id: 4, text: 'a' })
      all.put({ id: 4, text: 'b' })
    }),
  ).toEqual([3])
  expect(() =>
    idsOf('b', (all) => {
      all.put({ id: 3, text: 'b' })
      throw new Error('refused')
    }),
  ).toThrow()
  expect([idsOf('a'), idsOf('b')]).toEqual([[3], [1, 4]])
})

test('a record that is changed keeps its place in a look-up', () => {
  const change = (id: number, at?: string) =>
    records.change((open) => open<Note>(1, 'note').put({ id, text: 'a', at }).id)
  const listed = () =>
    records.change((open) =>
      open<Note>(1, 'note')
        .where('text', 'a')
        .map(({ id }) => id),
    )
  expect([change(1), change(2), listed()]).toEqual([1, 2, [1, 2]])
  expect([change(1, 'now'), listed()]).toEqual([1, [1, 2]])
})
