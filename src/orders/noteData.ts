import { at } from '@/core/api/contract'
import { sendJson } from '@/core/api/requests'
import type { Note } from '@/core/api/useSavedNote'
import { untilWritten } from '@/core/api/writeRecord'
import { rereadOrder } from './orderData'
import { type OrderId, refreshWithOrders } from './orderListData'

const KEY = 'storekeeper-note:'

/** What the storekeeper has to know of an order; `orderNo` is told where it could not be saved. */
export const storekeeperNote = (id: OrderId, orderNo = ''): Note => ({
  key: `${KEY}${id}`,
  read: async () => ({ text: (await rereadOrder(id)).crm_note ?? '' }),
  refresh: () => refreshWithOrders(),
  send: (note, isLast) => sendJson('PATCH', at('/api/orders/:id/crm-note', { id }), { note }, { keepalive: isLast }),
  title: 'Коментар для комірника не збережено',
  where: `Відкрийте замовлення ${orderNo} ще раз: текст чекає в картці.`,
})
export const storekeeperNoteAt = (key: string) =>
  key.startsWith(KEY) ? storekeeperNote(key.slice(KEY.length)) : undefined
/** What the storekeeper reads next holds the notes that are still being saved. */
export const notesSettled = () => untilWritten(KEY)
