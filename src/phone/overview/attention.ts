/*
 * Turns raw counts into the rows that need attention and a one-line summary of them. A row carries
 * a target, which names the tab to open and, for orders and stock, what to ask of it, so that the
 * tab can show what was counted. attentionItems drops what is zero or not permitted, and
 * attentionSummary relies on the order it leaves.
 */
import { pluralUk } from '@/core/format'
import type { TaskCountsRecord } from '@/crm/task'
import type { Tone } from '../controls'
import type { Wanted } from '../orders_tab/ordersQuery'
import type { MobilePermissions } from '../permissions'

/** What the summary counts, and so what its lists show. */
export const SUMMARY_DAYS = 30
const SUMMARY_PERIOD = `${SUMMARY_DAYS}d`

/** A count that could not be read is missing. */
export type AttentionCounts = Partial<
  Record<'newCnt' | 'noTtn' | 'unpaid' | 'fiscal' | 'returns' | 'low' | 'out', number>
>

/**
 * The page tells the cases apart, and is also what perm.can checks and setTab opens.
 */
export type AttentionTarget =
  { page: 'orders'; wanted: Wanted } | { page: 'stock'; filter: string } | { page: 'chats' | 'tasks' }

interface AttentionItem {
  count: number
  label: string
  short: string
  tone: Tone
  target: AttentionTarget
}

/**
 * A missing count becomes 0 and so falls to the filter at the end of attentionItems.
 */
function item(count: number | undefined, label: string, short: string, tone: Tone, target: AttentionTarget) {
  return { count: count ?? 0, label, short, tone, target }
}
const inOrders = (wanted: Wanted): AttentionTarget => ({ page: 'orders', wanted })
/**
 * Without a period the key is left out altogether: an undefined one would overwrite the 'all' that
 * lookFor sets first.
 */
const focused = (label: string, q: string, period?: string) =>
  inOrders({ focus: { label, q }, ...(period && { period }) })

export function attentionItems(
  counts: AttentionCounts,
  perm: MobilePermissions,
  chatUnread: number | undefined,
  { overdue, today }: Pick<TaskCountsRecord, 'overdue' | 'today'> = { overdue: 0, today: 0 },
): AttentionItem[] {
  // With 2 overdue and 3 for today the row counts 5, names the 2 and turns red.
  const tasksLabel = overdue > 0 ? `Задачі: прострочено ${overdue}` : 'Задачі на сьогодні'
  // The order matters: the summary names just the first two rows that remain.
  return [
    item(counts.newCnt, 'Нові — прийняти', 'нові', 'accent', focused('Нові', '&status=waiting')),
    item(
      counts.noTtn,
      'В обробці без ТТН',
      'без ТТН',
      'amber',
      focused('Без ТТН', '&attention=no_ttn', SUMMARY_PERIOD),
    ),
    item(
      counts.unpaid,
      'Клієнт ще не оплатив',
      'не оплачено',
      'amber',
      focused('Не оплачено', '&attention=unpaid', SUMMARY_PERIOD),
    ),
    item(counts.fiscal, 'Чекають чек', 'без чека', 'accent', inOrders({ isAwaitingReceipt: true })),
    item(counts.returns, 'Повернення в дорозі', 'повернення', 'red', inOrders({ isReturning: true })),
    item(chatUnread, 'Непрочитані чати', 'чати', 'blue', { page: 'chats' }),
    item(overdue + today, tasksLabel, 'задачі', overdue > 0 ? 'red' : 'accent', { page: 'tasks' }),
    item(counts.out, 'Немає на складі', 'немає на складі', 'red', { page: 'stock', filter: 'out_of_stock' }),
    item(counts.low, 'Закінчується на складі', 'закінчується', 'amber', { page: 'stock', filter: 'low' }),
  ].filter(({ count, target }) => count > 0 && perm.can(target.page))
}

/**
 * Three rows that begin with 4 new orders and 2 without ТТН give «3 пункти · нові 4, без ТТН 2…».
 */
export function attentionSummary(items: readonly AttentionItem[]): string {
  const first = items.slice(0, 2).map(({ short, count }) => `${short} ${count}`)
  const counted = `${items.length} ${pluralUk(items.length, 'пункт', 'пункти', 'пунктів')}`
  return `${counted} · ${first.join(', ')}${items.length > 2 ? '…' : ''}`
}
