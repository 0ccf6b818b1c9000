/*
 * Checks that deleting a task drops the texts kept for its new step and subtask, and that a
 * refused deletion leaves them.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readKept, writeKept } from '@/core/kept'
import { deleteTask, stepKey, subtaskKey } from './taskData'

afterEach(() => vi.unstubAllGlobals())

test.each([
  [200, undefined],
  [409, 'Виміряти стіл'],
])('what was begun in a task goes with it once it is deleted (%i)', async (status, left) => {
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async () => Response.json({}, { status }))
  for (const key of [stepKey(7), subtaskKey(7)]) writeKept(key, 'Виміряти стіл')
  // With 409 the deletion rejects; the test looks only at what is kept afterwards.
  await deleteTask(7).catch(() => {})
  expect([stepKey(7), subtaskKey(7)].map(readKept)).toEqual([left, left])
})
