import { expect, test } from 'vitest'
import { nextRows, places, rowRuns } from './drawnRows'

const still = { first: 10, last: 13, isTyping: false, isScrolling: false, speed: 0, rowMs: 4 }
const without = (...drawn: number[]) => new Set(places(30).filter((row) => !drawn.includes(row)))
const inWindow = [10, 11, 12, 13]

test.each([
  ['the window is filled in one step', without(11), {}, [10, 12, 13]],
  ['then come the nearest, on both sides', without(...inWindow), {}, [9, 14, 8, 15, 7, 16]],
  ['typing waits for the window', without(11), { isTyping: true }, [10, 12, 13]],
  ['but for nothing beyond it', without(...inWindow), { isTyping: true }, []],
  ['scrolling takes what fits in a frame', without(), { isScrolling: true, speed: 0.1 }, inWindow],
  ['also right after typing', without(...inWindow), { isScrolling: true, isTyping: true, rowMs: 8 }, [9, 14]],
  ['a slow device keeps up with a reader', without(), { isScrolling: true, speed: 0.01, rowMs: 30 }, [10]],
  ['and lets rows fly by that it cannot draw in time', without(), { isScrolling: true, speed: 0.1, rowMs: 30 }, []],
])('%s', (_name, missing, moment, rows) => {
  expect(nextRows(missing, { ...still, ...moment })).toEqual(rows)
})

test('missing rows keep their room, also in a list that has become shorter', () => {
  expect(rowRuns(6, new Set([1, 2, 4, 5, 6, 7]))).toEqual([
    { at: 0, gap: 0 },
    { at: 1, gap: 2 },
    { at: 3, gap: 0 },
    { at: 4, gap: 2 },
  ])
})
