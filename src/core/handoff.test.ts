/*
 * Checks that `leaveFor` runs just one of its two callbacks, chosen by the answer to the confirm
 * question while a kept note is unsaved.
 */
import { expect, test, vi } from 'vitest'
import { leaveFor } from './handoff'
import { writeKept } from './kept'
import { mayReload } from './unsaved'

test.each([
  ['taken back when typed text keeps the page, though the new address asks only later', false, ['taken back']],
  ['there for the next page', true, ['gone']],
])('what was left is %s', (_what, isLeaving, expected) => {
  vi.useFakeTimers()
  vi.stubGlobal('window', { addEventListener() {}, removeEventListener() {}, confirm: () => isLeaving })
  vi.stubGlobal('document', { activeElement: null })
  vi.stubGlobal('HTMLElement', class {})
  writeKept('note:7', 'Добрий день')
  const told: string[] = []
  // Asks after `goThere` has returned, yet well before `leaveFor` compares the counts at 140 ms.
  const goThere = () => void setTimeout(mayReload)
  leaveFor(
    goThere,
    () => told.push('taken back'),
    () => told.push('gone'),
  )
  vi.runAllTimers()
  expect(told).toEqual(expected)
})
