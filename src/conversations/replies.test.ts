import { beforeEach, expect, test, vi } from 'vitest'
import { toggleChatTag } from './ChatTags'
import { draftOf, writeDraft } from './drafts'
import { beginChat, sendChatReply } from './replies'

/** The seller's earlier message, and what else the thread holds once a reply has been sent. */
const OLD = { id: 1, direction: 'out', text: 'Дякуємо!' }
let thread: object[]
let arrives: object[]
let sent: unknown[]
let isFound: boolean

beforeEach(() => {
  thread = [OLD]
  sent = []
  const kept = new Map<string, string>()
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
    removeItem: (key: string) => kept.delete(key),
  })
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit) => {
    if (address.includes('find-by-order')) return isFound ? Response.json({ thread_id: 7 }) : Response.error()
    if (method === 'GET') return Response.json({ id: 7, marketplace: 'prom', messages: thread })
    sent.push(JSON.parse(String(body)))
    if (address.endsWith('/tags')) return Response.json({})
    thread = [OLD, ...arrives]
    throw new TypeError('the answer got lost')
  })
})

test.each([
  ['Вітаємо!\nВідправили.', [{ id: 2, direction: 'out', text: 'Вітаємо!<br />Відправили.' }], ''],
  ['Дякуємо!', [], 'Дякуємо!'],
])('after a lost answer the reply %j stays in the field only if the buyer has not got it', async (text, got, left) => {
  arrives = got
  writeDraft(7, text)
  // Sent before the thread's messages have come.
  await sendChatReply(7, undefined)
  expect(draftOf(7)).toBe(left)
})

test('a new tag takes none away where the record of the thread names no tags', async () => {
  await toggleChatTag({ id: 7, tags: ['Важливо'] }, 'Готово')
  expect(sent).toEqual([{ tags: ['Важливо', 'Готово'] }])
})

test('a first message whose answer was lost goes once, and what was typed since is the draft', async () => {
  arrives = []
  isFound = false
  await expect(beginChat(5, 'Вітаємо!')).rejects.toThrow()
  isFound = true
  expect(await beginChat(5, 'Вітаємо! Коли вам зручно?')).toBe(7)
  expect(sent).toEqual([{ order_pk: 5, custom_text: 'Вітаємо!' }])
  expect(draftOf(7)).toBe('Коли вам зручно?')
})
