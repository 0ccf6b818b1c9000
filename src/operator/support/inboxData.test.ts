import { expect, test, vi } from 'vitest'
import { sendDraft } from './inboxData'

test.each([
  ['waits', 7, 1],
  ['has been sent by a colleague', undefined, 0],
  ['has made room for another', 8, 0],
])('a draft that %s', async (_, id, sent) => {
  const posted = vi.fn()
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (_address: string, { method }: RequestInit = {}) => {
    if (method === 'POST') posted()
    return Response.json({ messages: [], draft: id ? { id, text: 'Вітаю', created_at: '' } : null })
  })
  await sendDraft(3, { id: 7, text: 'Вітаю', created_at: '' }).catch(() => {})
  expect(posted).toHaveBeenCalledTimes(sent)
})
