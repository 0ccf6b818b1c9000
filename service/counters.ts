import { route } from './route'
import type { Seed } from './seed'

declare module './facts' {
  interface Facts {
    chatThread: { id: number; marketplace: string; buyer: string; unread: number }
    /** Orders that droppers have handed in. */
    dropperOrder: { id: number; status: 'pending' | 'accepted' | 'declined' }
    supportMessage: { id: number; from: 'user' | 'team'; text: string; at: string; is_read: boolean }
  }
}

/** What the menus count. Each person may ask: who lacks a section gets no count of it. */
export default [
  route('GET /api/chats/counts', ({ store }) => ({
    unread: store.chatThread.all().reduce((sum, { unread }) => sum + unread, 0),
  })),
  route('GET /api/dropper-orders/pending-count', ({ store }) => ({
    pending: store.dropperOrder.all().filter(({ status }) => status === 'pending').length,
  })),
  route('GET /api/support/unread', ({ store }) => ({
    unread: store.supportMessage.all().filter(({ from, is_read }) => from === 'team' && !is_read).length,
  })),
]

export const counterSeed: Seed = {
  name: 'counters',
  version: 1,
  accounts: ['owner', 'demo'],
  run: ({ name, store, ago }) => {
    const unread = name === 'owner' ? [3, 1, 0, 2, 0, 0, 1] : [1, 0]
    const buyers = [
      'Ірина Мельник',
      'Тарас Бойко',
      'Олена Гончар',
      'Максим Коваль',
      'Юлія Швець',
      'Роман Лисенко',
      'Софія Мороз',
    ]
    for (const [position, count] of unread.entries())
      store.chatThread.put({
        id: position + 1,
        marketplace: position % 2 ? 'rozetka' : 'prom',
        buyer: buyers[position] ?? '',
        unread: count,
      })
    for (let id = 1; id <= (name === 'owner' ? 128 : 3); id++)
      store.dropperOrder.put({ id, status: id % 16 ? 'pending' : 'accepted' })
    store.supportMessage.put({
      id: 1,
      from: 'team',
      text: 'Вітаємо в Kordyx! Якщо щось незрозуміло, напишіть нам сюди.',
      at: ago(0.5),
      is_read: false,
    })
  },
}
