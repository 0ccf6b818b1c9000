/*
 * Checks that drafts, replies, first messages, files, tags and payment links survive a bad network
 * without a text being lost or sent twice. The code under test runs for real against a fake
 * `fetch`, which keeps a small conversation in the variables below: a write is recorded in `sent`,
 * may add `arrives` to `thread`, and then fails as if its answer were lost. A test sets those
 * variables first, then acts, then compares `sent` with the draft that is left. The senders in the
 * imported modules keep their state from one test to the next, by thread or order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { onEvent } from '@/core/events'
import { toggleChatTag } from './ChatTags'
import { type ChatMessageRecord, type ShownThread, wholeThread } from './chat'
import { saveMessageEdit } from './chatsData'
import { draftOf, forgetDrafts, writeDraft } from './drafts'
import { replyInDirect, replyToComment } from './instagramData'
import { beginChat, insertPaymentLink, sendChatReply, sendReplyFile } from './replies'

/** The seller's earlier message. */
const OLD = { id: 1, direction: 'out', text: 'Дякуємо!', attachments: [{ source: 'prom', kind: 'image' }] }
const CHAT = { id: 7, customer_name: 'Ірина' }
const REQUISITES = { iban: 'UA213223130000026007233566001', legal_name: 'ФОП', edrpou: '1234567890' }
const SHOPS = [1, 2].map((id) => ({ id, ...REQUISITES }))
/**
 * Taken before the stub below replaces the global, which would otherwise call itself without end.
 */
const { setTimeout: later } = globalThis
/** What the server has, and what a message adds to it. The answer to a message always gets lost. */
let thread: object[]
let arrives: object[]
/**
 * The thread that is found for an order; null while the order has no conversation.
 */
let orderThread: number | null
/**
 * Whether reads get through. When false they fail as a browser's `fetch` does without a network.
 */
let isReadable: boolean
/** Whether the server still passes the message on when its answer is lost. */
let isLate: boolean
/** Whether the network goes with the answer. */
let cutsOff: boolean
/**
 * The bodies of all writes in their order, with 'file' for a form. An empty list proves that
 * nothing was posted.
 */
let sent: unknown[]
let told: unknown[]

beforeEach(() => {
  thread = [OLD]
  arrives = []
  orderThread = 7
  isReadable = true
  isLate = false
  cutsOff = false
  sent = []
  told = []
  const kept = new Map<string, string>()
  // Nobody waits here for a second look.
  vi.stubGlobal('setTimeout', (work: () => void, ms: number) => later(work, ms / 100))
  vi.stubGlobal('window', new EventTarget())
  onEvent('toast', (toast) => told.push(toast))
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
    removeItem: (key: string) => kept.delete(key),
  })
  forgetDrafts()
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit) => {
    if (method === 'GET') {
      if (!isReadable) throw new TypeError('no network')
      if (address === '/api/shops') return Response.json({ shops: SHOPS })
      if (address.includes('find-by-order')) return Response.json({ thread_id: orderThread })
      return Response.json({ id: 7, marketplace: 'prom', messages: thread })
    }
    sent.push(body instanceof FormData ? 'file' : JSON.parse(String(body)))
    // Tags are the one write that gets its answer; the others end in the error below.
    if (address.endsWith('/tags')) return Response.json({})
    const arrive = () => (thread = [...thread, ...arrives])
    // This is the stubbed timer, so the message comes about 10 ms after the answer was lost: a
    // look made at once still misses it.
    if (isLate) setTimeout(arrive, 1_000)
    else arrive()
    // With `cutsOff` the check after the lost answer fails as well, so the doubt remains until a
    // test makes the server readable again.
    isReadable = !cutsOff
    throw new TypeError('the answer got lost')
  })
})
const out = (text: string) => ({ id: 2, direction: 'out', text })

// The first text comes back with `<br />` for its line break and still counts as the same. The
// third equals the text of OLD, but OLD was there before the post, so it proves nothing: the draft
// stays and the result is false.
test.each([
  ['Вітаємо!\nВідправили.', [out('Вітаємо!<br />Відправили.')], '', false],
  ['Вітаємо!', [out('Вітаємо!')], '', true],
  ['Дякуємо!', [], 'Дякуємо!', false],
])('after a lost answer the reply %j stays only if the buyer does not get it', async (text, got, left, comesLate) => {
  isLate = comesLate
  arrives = got
  writeDraft(7, text)
  expect(await sendChatReply(CHAT, undefined)).toBe(!left)
  expect(draftOf(7)).toBe(left)
  // Nobody looks at the conversation by now.
  expect(told).toEqual(left ? [expect.objectContaining({ ok: false, title: 'Чат · Ірина' })] : [])
})

// OLD has an image too, but it was known before the first post, so that send fails. The second
// passes because a new outgoing message with an attachment has come; a file is matched by that
// alone, not by its name.
test('an earlier file does not stand for one whose answer was lost', async () => {
  await expect(sendReplyFile(7, new File([''], 'new.png'))).rejects.toThrow()
  arrives = [{ ...OLD, id: 2, text: null }]
  await sendReplyFile(7, new File([''], 'new.png'))
})

// The conversation is read before anything is posted, and that read already fails here.
test('without a connection nothing is sent', async () => {
  isReadable = false
  writeDraft(7, 'Вітаємо!')
  expect(await sendChatReply(CHAT, undefined)).toBe(false)
  expect([sent, draftOf(7)]).toEqual([[], 'Вітаємо!'])
})

// The gap is refused before any request. `sendChatReply` turns the refusal into false, while
// `beginChat` rejects and leaves the message to its caller.
test.each(['Відгук: [URL]', 'Ваша ТТН {ttn}', 'Замовлення #{номер}'])(
  '%j, which has a gap, goes to no buyer',
  async (text) => {
    writeDraft(7, text)
    expect(await sendChatReply(CHAT, undefined)).toBe(false)
    await expect(beginChat(5, text)).rejects.toThrow('впишіть')
    expect([sent, draftOf(7)]).toEqual([[], text])
  },
)

// The first text arrives, but the network is gone and nobody can tell. The second try reads the
// conversation, finds «Вітаємо!» there, takes only that out of the draft and stops, so there is
// one post and the rest waits for the writer.
test('a text changed after a lost answer is not taken for sent when only the first one has arrived', async () => {
  arrives = [out('Вітаємо!')]
  cutsOff = true
  writeDraft(7, 'Вітаємо!')
  expect(await sendChatReply(CHAT, undefined)).toBe(false)
  isReadable = true
  writeDraft(7, 'Вітаємо! Є в наявності.')
  expect(await sendChatReply(CHAT, undefined)).toBe(false)
  expect([sent, draftOf(7)]).toEqual([[{ text: 'Вітаємо!' }], 'Є в наявності.'])
})

test('what a colleague has answered since is seen before a reply goes; the own one, which is not shown yet, is none', async () => {
  async function reply(text: string) {
    arrives = [{ id: thread.length + 1, direction: 'out', text }]
    writeDraft(7, text)
    // The screen is taken to show only OLD all the time. The second reply thus finds «Вітаємо!»
    // unseen but knows it as its own, whereas «Продано» is somebody else's and stops the third
    // before it is posted.
    return sendChatReply(CHAT, [OLD] as ChatMessageRecord[])
  }
  expect(await reply('Вітаємо!')).toBe(true)
  expect(await reply('Є в наявності.')).toBe(true)
  thread = [...thread, { id: 9, direction: 'out', text: 'Продано' }]
  expect(await reply('Надіслати?')).toBe(false)
  expect([sent.length, draftOf(7)]).toEqual([2, 'Надіслати?'])
})

test('no payment link is made while it is unknown whose conversation it is', async () => {
  const detail = { id: 7, marketplace: 'prom', window_expires_at: null, messages: [] }
  expect(await insertPaymentLink(wholeThread(undefined, detail) as ShownThread)).toBe(false)
  expect([sent, draftOf(7)]).toEqual([[], ''])
})

// The tags to keep come from the thread that is passed in, as the server's record here has no
// `tags` at all.
test('a new tag takes none away where the record of the thread names no tags', async () => {
  await toggleChatTag({ id: 7, tags: ['Важливо'] }, 'Готово')
  expect(sent).toEqual([{ tags: ['Важливо', 'Готово'] }])
})

// At first the order has no thread, and the cut network leaves the message in doubt. The second
// call finds thread 7 with «Вітаємо!» in it, posts nothing, and appends only «Коли вам зручно?» to
// the draft that is already there.
test('a first message whose answer was lost goes once; what was typed since joins the draft of its conversation', async () => {
  orderThread = null
  arrives = [out('Вітаємо!')]
  cutsOff = true
  await expect(beginChat(5, 'Вітаємо!')).rejects.toThrow()
  isReadable = true
  orderThread = 7
  writeDraft(7, 'Розмір M?')
  expect(await beginChat(5, 'Вітаємо! Коли вам зручно?')).toBe(7)
  expect(sent).toEqual([{ order_pk: 5, custom_text: 'Вітаємо!' }])
  expect(draftOf(7)).toBe('Розмір M?\nКоли вам зручно?')
})

// The thread exists, yet it holds only OLD, which was known before the post. Order 6 is used
// because the sender may still keep something for order 5.
test('a conversation that the buyer has begun is no proof that a first message arrived', async () => {
  writeDraft(7, 'Розмір M?')
  await expect(beginChat(6, 'Вітаємо!')).rejects.toThrow()
  expect(draftOf(7)).toBe('Розмір M?')
})

test('who acts for a seller neither finds nor changes his own unsent replies there', () => {
  localStorage.setItem('chat_draft_7', 'Моє')
  localStorage.setItem('kordyx_impersonation_email', 'seller@example.com')
  localStorage.setItem('kordyx_user', '{"id":2}')
  expect(draftOf(7)).toBe('')
  writeDraft(7, 'Вітаємо!')
  expect(localStorage.getItem('chat_draft_7')).toBe('Моє')
})

/** A page that this account loads. */
async function pageOf(id: number) {
  localStorage.setItem('kordyx_user', JSON.stringify({ id }))
  // A fresh copy of the module remembers nothing, as after a reload; what it finds comes from the
  // `localStorage` that the copies share.
  vi.resetModules()
  return import('./drafts')
}

test('of two sellers at one browser each finds only his own unsent reply', async () => {
  // As an older version has left it.
  localStorage.setItem('chat_draft_7', 'Так')
  // The key without an account falls to the first who loads it: account 1 reads «Так» and makes it
  // «Так, є», and account 2 then finds nothing.
  const first = await pageOf(1)
  first.writeDraft(7, `${first.draftOf(7)}, є`)
  const second = await pageOf(2)
  expect(second.draftOf(7)).toBe('')
  second.writeDraft(7, 'Ні')
  expect((await pageOf(1)).draftOf(7)).toBe('Так, є')
})

test('what another tab has sent is no longer in the field', async () => {
  const { draftOf, writeDraft } = await pageOf(1)
  writeDraft(7, 'Так')
  // A browser sends `storage` only to the other tabs, so the test plays the other tab itself. The
  // key ends in the account's id: the one with 2 must leave the draft of account 1 alone.
  const tell = (key: string) => window.dispatchEvent(Object.assign(new Event('storage'), { key, newValue: null }))
  tell('chat_draft_7:2')
  expect(draftOf(7)).toBe('Так')
  tell('chat_draft_7:1')
  expect(draftOf(7)).toBe('')
})

// These writes do not go through the reply sender, so each has to refuse the gap by itself, before
// its first request.
test.each([
  ['a message that has gone', (text: string) => saveMessageEdit(7, 1, text)],
  ['an answer under a post', (text: string) => replyToComment({ id: 3, replied_at: null }, text)],
  ['a Direct message', (text: string) => replyInDirect(3, text)],
])('a variable that nobody has filled in reaches no buyer by %s', async (_, write) => {
  await expect(write('Ваша ТТН {ttn}')).rejects.toThrow('{ttn}')
  expect(sent).toEqual([])
})
