import { expect, test, vi } from 'vitest'
import { changeChatIds, sendTestAlert } from './notifyData'

test.each([
  { opened: '111', typed: ' 111, 222 ', now: '111', kept: '111, 222' },
  { opened: '111', typed: '111, 222', now: '111,333', kept: '111,333,222' },
  { opened: '111', typed: '', now: '111,333', kept: '333' },
  { opened: '111', typed: ' ', now: '111', kept: null },
])('"$typed" over "$opened" leaves $kept, where the chats are $now by now', async ({ opened, typed, now, kept }) => {
  const sent: unknown[] = []
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit = {}) => {
    if (method) sent.push(body ? JSON.parse(String(body)) : address)
    return Response.json({ telegram_chat_id: now })
  })
  // The button of the test is pressed while the field that it leaves is still being saved.
  await Promise.all([changeChatIds(opened, typed), sendTestAlert()])
  expect(sent).toEqual([{ telegram_chat_id: kept }, '/api/notify/test'])
})
