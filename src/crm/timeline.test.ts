/*
 * Checks where a run of chat messages is split in the timeline: by another event, another thread
 * or midnight, and not otherwise.
 */
import { expect, test } from 'vitest'
import { type CustomerTimelineItem, timelineEntries } from './timeline'

/**
 * A time written without a zone is read as local, so the midnight case holds wherever the test
 * runs.
 */
const at = (local: string) => new Date(`2026-06-${local}`).toISOString()
const message = (time: string, thread_id = 1): CustomerTimelineItem => ({
  kind: 'chat',
  id: time,
  at: at(time),
  text: '',
  ref: { thread_id },
  meta: { marketplace: 'prom', direction: 'in' },
})
const task: CustomerTimelineItem = {
  kind: 'task',
  id: 1,
  at: at('10T11:00'),
  title: '',
  meta: { done: false, due_at: null },
}

test.each([
  ['nothing', [message('10T12:00'), message('10T10:00')], ['day', 2]],
  ['another event', [message('10T12:00'), task, message('10T10:00')], ['day', 1, 'event', 1]],
  ['another thread', [message('10T12:00'), message('10T10:00', 2)], ['day', 1, 1]],
  ['midnight', [message('10T00:01'), message('09T23:59')], ['day', 1, 'day', 1]],
])('messages with %s between them', (_between, items, drawn) => {
  // A chat entry is reduced to its number of messages, the others to their kind.
  expect(timelineEntries(items).map((entry) => (entry.kind === 'chat' ? entry.messages.length : entry.kind))).toEqual(
    drawn,
  )
})
