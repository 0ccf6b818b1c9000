import { expect, test, vi } from 'vitest'
import { changeChatIds } from './notifyData'

test.each([
  { opened: '111', typed: ' 111, 222 ', now: '111', kept: '111, 222' },
  { opened: '111', typed: '111, 222', now: '111,333', kept: '111,333,222' },
  { opened: '111', typed: '', now: '111,333', kept: '333' },
  { opened: '111', typed: ' ', now: '111', kept: null },
])('"$typed" over "$opened" leaves $kept, where the chats are $now by now', async ({ opened, typed, now, kept }) => {
  const sent: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit = {}) => {
    if (body) sent.push(JSON.parse(String(body)))
    return Response.json({ telegram_chat_id: now })
  })
  await changeChatIds(opened, typed)
  expect(sent).toEqual([{ telegram_chat_id: kept }])
})
