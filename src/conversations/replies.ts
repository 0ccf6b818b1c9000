import { useEffect } from 'react'
import { ApiError, errorText, isOffline, isUnanswered } from '@/core/api/failures'
import { appended, leftAfterSending, withInserted } from '@/core/draftText'
import { showToast, whileBusy } from '@/core/events'
import { dotted } from '@/core/format'
import { pickLang } from '@/core/lang'
import { type ChatMessageRecord, type ChatThreadRecord, NO_CONNECTION_TEXT, type ShownThread } from './chat'
import {
  askSuggestion,
  chatErrorText,
  findOrderThread,
  postFirstMessage,
  postReply,
  rereadThread,
  sendChatFile,
  statusText,
} from './chatsData'
import { draftOf, writeDraft } from './drafts'
import { keyedStore, useKeyed } from './keyedStore'
import { onceSender } from './onceSender'
import { refuseGap } from './templates'

type Action = 'send' | 'suggest' | 'pay'
interface Replying {
  running: readonly Action[]
  error: string | null
}
/** The buyer's name is for a notice, and may be unknown. */
type Thread = Pick<ChatThreadRecord, 'id'> & Partial<Pick<ChatThreadRecord, 'customer_name'>>

/** Kept by thread, not by view: whatever ends late touches only the conversation that it was begun in. */
const replying = keyedStore<Replying>(() => ({ running: [], error: null }))
const update = (thread: number, change: Partial<Replying>) =>
  replying.set(thread, { ...replying.get(thread), ...change })

/** Null takes it away. A conversation that has been left would look answered: there a notice tells it as well. */
export function showReplyError({ id, customer_name }: Thread, error: string | null) {
  if (error && !replying.isOnScreen(id))
    showToast({ ok: false, title: dotted(pickLang('Чат', 'Chat'), customer_name), text: error })
  if (replying.get(id).error !== error) update(id, { error })
}

/** For the view in which a thread is answered; `messages` are those that it shows. */
export function useReplying(thread: number, messages?: readonly ChatMessageRecord[]) {
  const { running, error } = useKeyed(replying, thread)
  const isSending = running.includes('send')
  useEffect(() => {
    if (messages && !isSending) settleReply(thread, messages)
  }, [thread, messages, isSending])
  // What was seen goes with its view; what fails later waits for the seller's return.
  useEffect(() => () => showReplyError({ id: thread }, null), [thread])
  return { running, isSending, error }
}

/** One of each action at a time in a thread. True when it ran and succeeded. */
async function run(thread: number, action: Action, work: () => Promise<void>, onFailure: (problem: unknown) => void) {
  const { running } = replying.get(thread)
  if (running.includes(action)) return false
  update(thread, { running: [...running, action] })
  try {
    await work()
    return true
  } catch (problem) {
    onFailure(problem)
    return false
  } finally {
    update(thread, { running: replying.get(thread).running.filter((one) => one !== action) })
  }
}

const replies = onceSender()
const firstMessages = onceSender()

/** The thread shows a reply whose answer was lost: its text leaves the field. */
function settleReply(thread: number, messages: readonly ChatMessageRecord[]) {
  const sent = replies.settle(thread, messages)
  if (!sent) return
  writeDraft(thread, leftAfterSending(draftOf(thread), sent))
  showReplyError({ id: thread }, null)
}

const ONLY_LAST_SENT = pickLang(
  'Попередня відповідь усе ж дійшла. Перевірте, чи надсилати ще й цю.',
  'The previous reply did arrive. Check whether to send this one too.',
)

function unsentTextOf(problem: unknown): string | undefined {
  const body = problem instanceof ApiError ? problem.body : null
  const text = body && typeof body === 'object' && 'unsent_text' in body ? body.unsent_text : null
  return typeof text === 'string' ? text : undefined
}

/** Sends the draft to whoever has `seen` these messages. True when all of it has gone. */
export function sendChatReply(
  thread: Thread,
  seen: readonly ChatMessageRecord[] | undefined,
  wordsOf: (problem: unknown) => string = chatErrorText,
) {
  const { id } = thread
  const text = draftOf(id).trim()
  const takeOut = (sent: string, unsent?: string) => writeDraft(id, leftAfterSending(draftOf(id), sent, unsent))
  async function send() {
    showReplyError(thread, null)
    refuseGap(text)
    const post = () => postReply(id, text).then(() => id)
    const sent = await replies.send(id, { text, seen, look: () => rereadThread(id), post })
    takeOut(sent.text)
    if (sent.text !== text) throw new Error(ONLY_LAST_SENT)
  }
  // After a reload the draft would be there again, and its buyer might get it twice.
  return run(
    id,
    'send',
    () => whileBusy(send()),
    (problem) => {
      const unsent = unsentTextOf(problem)
      if (unsent !== undefined) takeOut(text, unsent)
      showReplyError(thread, wordsOf(isUnanswered(problem) ? new ApiError(0, NO_CONNECTION_TEXT) : problem))
    },
  )
}

/** One that did not arrive has to be chosen again, so no doubt about it is kept. */
export function sendReplyFile(thread: number, file: File) {
  const post = () => sendChatFile(thread, file).then(() => thread)
  return onceSender().send(thread, { text: '', look: () => rereadThread(thread), post })
}

/**
 * Writes to the buyer of an order that has no conversation yet, and gives the one that this begins. What `typed` then
 * holds beside the message goes on there as a draft.
 */
export async function beginChat(orderPk: number, text: string, typed = () => text): Promise<number> {
  refuseGap(text)
  async function look() {
    const thread = await findOrderThread(orderPk)
    return thread ? rereadThread(thread) : null
  }
  const sent = await firstMessages.send(orderPk, { text, look, post: () => postFirstMessage(orderPk, text) })
  const left = leftAfterSending(typed(), sent.text)
  // There may have been a conversation all the same, with a draft of its own.
  if (left) writeDraft(sent.thread, appended(draftOf(sent.thread), left))
  return sent.thread
}

export function requestAiDraft(thread: number) {
  async function suggest() {
    const suggestion = await askSuggestion(thread)
    writeDraft(thread, withInserted(draftOf(thread), suggestion))
  }
  return run(thread, 'suggest', suggest, (problem) => {
    const text = errorText(problem, statusText)
    alert(isOffline(problem) ? pickLang(`Помилка: ${text}`, `Error: ${text}`) : text)
  })
}

export const NO_REQUISITES =
  'Заповніть реквізити ФОПа: Налаштування → ФОПи → «Реквізити для оплати» — тоді «Оплата» вставить посилання.'

const NO_LINK = 'Не вдалося створити посилання'

export function insertPaymentLink(thread: ShownThread) {
  async function insert() {
    showReplyError(thread, null)
    const { makePaymentText } = await import('./thread/paymentData').catch(() => {
      throw new Error(NO_LINK)
    })
    const text = await makePaymentText(thread)
    if (text !== null) writeDraft(thread.id, appended(draftOf(thread.id), text))
  }
  return run(thread.id, 'pay', insert, (problem) => showReplyError(thread, errorText(problem, NO_LINK)))
}
