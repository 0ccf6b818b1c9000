/*
 * Describes the events of a customer's timeline and turns a flat list of them into the entries to
 * draw. The list is walked once in its given order, with day headings put in and neighbouring
 * messages of a thread joined. It is not sorted here, so a list that is out of order would repeat
 * headings. Days are local ones, both for the grouping and for the labels.
 */
import type { CallAiAnalysis } from '@/conversations/call'
import { formatDayMonth, shiftDay } from '@/core/dayTexts'
import { clockOf, localDay, localToday, parseServerDate } from '@/core/time'

export interface OrderRef {
  order_id: string
  marketplace: string
}
interface Item<Kind extends string> {
  kind: Kind
  /** Unique within its kind. */
  id: number | string
  at: string
}

export interface OrderItem extends Item<'order'> {
  ref: OrderRef
  meta: {
    canceled: boolean
    marketplace: string
    price?: number
    status?: string | number
    delivery?: string
    shop?: string
  }
}
export interface ChatItem extends Item<'chat'> {
  text: string
  ref: { thread_id: number }
  meta: { marketplace: string; direction: string }
}
export interface CallItem extends Item<'call'> {
  id: number
  meta: {
    direction: 'in' | 'out'
    disposition: string
    billsec: number
    employee: string | null
    provider: string
    ai: CallAiAnalysis | null
  }
}

export type CustomerTimelineItem =
  | OrderItem
  | ChatItem
  | CallItem
  | (Item<'delivery'> & { title: string; ref: OrderRef; meta: { category: string } })
  | (Item<'task'> & { title: string; meta: { done: boolean; due_at: string | null } })
  | (Item<'viber'> & { title: string; ref: OrderRef })
  | (Item<'automation'> & { title: string; text: string; ref: OrderRef })

export interface TimelinePage {
  /** Newest first. */
  items: CustomerTimelineItem[]
  next_before: string | null
}

export interface ChatGroup {
  kind: 'chat'
  /**
   * Taken from the message that opened the group; those joined later do not change it.
   */
  key: string
  /** Newest first. */
  messages: [ChatItem, ...ChatItem[]]
}
type TimelineEntry =
  | ChatGroup
  | { kind: 'day'; key: string; at: string }
  | { kind: 'event'; key: string; item: Exclude<CustomerTimelineItem, ChatItem> }

/**
 * A time that cannot be read falls back to the start of 1970, so such items still get a day and a
 * heading.
 */
const dayOf = (at: string) => localDay(parseServerDate(at) ?? new Date(0))

/** A heading before each day; messages of one thread that follow each other within a day become one entry. */
export function timelineEntries(items: readonly CustomerTimelineItem[]): TimelineEntry[] {
  const entries: TimelineEntry[] = []
  let day: string | undefined
  for (const item of items) {
    // Ids repeat between kinds, so the kind is put in front: order 5 and task 5 become "order:5"
    // and "task:5".
    const key = `${item.kind}:${item.id}`
    // At the first item day is still undefined, so the list opens with a heading.
    if (dayOf(item.at) !== day) entries.push({ kind: 'day', key: `day:${key}`, at: item.at })
    day = dayOf(item.at)
    // Read after the heading may have been added: on a new day the last entry is that heading,
    // which keeps a thread from being joined across midnight.
    const last = entries.at(-1)
    if (item.kind !== 'chat') entries.push({ kind: 'event', key, item })
    else if (last?.kind === 'chat' && last.messages[0].ref.thread_id === item.ref.thread_id) last.messages.push(item)
    else entries.push({ kind: 'chat', key, messages: [item] })
  }
  return entries
}

/**
 * Gives an empty string for a time that cannot be read, so callers need no check.
 */
export function formatTimeHm(at: string): string {
  const time = parseServerDate(at)
  return time ? clockOf(time) : ''
}

export function dayLabel(at: string, today = localToday()): string {
  const day = dayOf(at)
  if (day === today) return 'Сьогодні'
  // Comes before the year is looked at, so on 1 January the day before is still "yesterday" and
  // not a date with its year.
  if (day === shiftDay(today, -1)) return 'Вчора'
  const year = day.slice(0, 4)
  // The year is added only when it differs: seen on 2 January 2026, 30 December 2025 carries it,
  // while 1 June 2026 seen in July does not.
  return today.startsWith(year) ? formatDayMonth(day) : `${formatDayMonth(day)} ${year} р.`
}
