/*
 * Checks how an edited chat list is merged with chats that changed meanwhile, and in which order
 * overlapping requests go out. A fake server keeps one list in chats, and sent records what was
 * written to it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { changeChatIds, sendTestAlert } from './notifyData'

let chats: string | null
let sent: unknown[]
beforeEach(() => {
  sent = []
  vi.stubGlobal('window', new EventTarget())
  // Only calls that name a method are recorded: by their body, or by their address when they have
  // none. A body also replaces the stored list, so later reads see it.
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit = {}) => {
    if (method) sent.push(body ? JSON.parse(String(body)) : address)
    if (body) chats = JSON.parse(String(body)).telegram_chat_id
    return Response.json({ telegram_chat_id: chats })
  })
})

test.each([
  { opened: '111', typed: ' 111, 222 ', now: '111', kept: '111, 222' },
  { opened: '111', typed: '111, 222', now: '111,333', kept: '111,333,222' },
  { opened: '111', typed: '', now: '111,333', kept: '333' },
  { opened: '111', typed: ' ', now: '111', kept: null },
])('"$typed" over "$opened" leaves $kept, where the chats are $now by now', async ({ opened, typed, now, kept }) => {
  chats = now
  // The button of the test is pressed while the field that it leaves is still being saved.
  await Promise.all([changeChatIds(opened, typed), sendTestAlert()])
  // The order matters too: the alert was started during the save, yet its request must come
  // second.
  expect(sent).toEqual([{ telegram_chat_id: kept }, '/api/notify/test'])
})

test('a chat that is corrected while it is being saved does not stay', async () => {
  chats = '111'
  await Promise.all([changeChatIds('111', '111, 232'), changeChatIds('111', '111, 223')])
  expect(chats).toBe('111, 223')
})
