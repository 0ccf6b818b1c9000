import { ApiError, errorText, isOffline, isRefusal, isUnanswered } from '@/core/api/failures'
import { appended, leftAfterSending } from '@/core/draftText'
import { pickLang } from '@/core/lang'
import { type ChatMessageRecord, type ChatThreadRecord, NO_CONNECTION_TEXT } from './chat'
import {
  askSuggestion,
  chatErrorText,
  findOrderThread,
  postFirstMessage,
  postReply,
  rereadThread,
  statusText,
} from './chatsData'
import { draftOf, hasArrived, type ReplyAttempt, withSuggestion, writeDraft } from './drafts'
import { keyedStore, useKeyed } from './keyedStore'
import { makePaymentText } from './thread/paymentData'

type Action = 'send' | 'suggest' | 'pay'
interface Replying {
  running: readonly Action[]
  error: string | null
  /** A reply whose answer never came: the buyer may have it. */
  unanswered: ReplyAttempt | null
}

/** Kept by thread, not by view: whatever ends late touches only the conversation that it was begun in. */
const replying = keyedStore<Replying>(() => ({ running: [], error: null, unanswered: null }))
const update = (thread: number, change: Partial<Replying>) =>
  replying.set(thread, { ...replying.get(thread), ...change })

export const useReplying = (thread: number) => useKeyed(replying, thread)

export function showReplyError(thread: number, error: string | null) {
  if (replying.get(thread).error !== error) update(thread, { error })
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

/** Ends the doubt about a reply once the thread shows it: its text leaves the field. True when it did. */
export function settleUnanswered(thread: number, messages: readonly ChatMessageRecord[]): boolean {
  const { unanswered } = replying.get(thread)
  if (!unanswered || !hasArrived(unanswered, messages)) return false
  writeDraft(thread, leftAfterSending(draftOf(thread), unanswered.text))
  update(thread, { unanswered: null, error: null })
  return true
}

function unsentTextOf(problem: unknown): string | undefined {
  const body = problem instanceof ApiError ? problem.body : null
  const text = body && typeof body === 'object' && 'unsent_text' in body ? body.unsent_text : null
  return typeof text === 'string' ? text : undefined
}

async function deliver(thread: number, attempt: ReplyAttempt) {
  try {
    await postReply(thread, attempt.text)
    writeDraft(thread, leftAfterSending(draftOf(thread), attempt.text))
  } catch (problem) {
    const unsent = unsentTextOf(problem)
    if (unsent !== undefined) writeDraft(thread, leftAfterSending(draftOf(thread), attempt.text, unsent))
    if (unsent !== undefined || !isUnanswered(problem)) throw problem
    update(thread, { unanswered: attempt })
    const now = await rereadThread(thread).catch(() => null)
    if (now) settleUnanswered(thread, now.messages)
    if (replying.get(thread).unanswered) throw new Error(NO_CONNECTION_TEXT)
  }
}

/**
 * Sends the draft. `shown` are the messages on the screen, by which a lost reply is told from an older one like it;
 * none while they are on their way.
 */
export function sendChatReply(
  thread: number,
  shown: readonly ChatMessageRecord[] | undefined,
  wordsOf = chatErrorText,
) {
  const reread = async () => (await rereadThread(thread)).messages
  async function send() {
    const text = draftOf(thread).trim()
    const { unanswered } = replying.get(thread)
    showReplyError(thread, null)
    const messages = unanswered ? await reread() : (shown ?? (await reread().catch(() => [])))
    if (unanswered && hasArrived(unanswered, messages)) return void settleUnanswered(thread, messages)
    update(thread, { unanswered: null })
    await deliver(thread, { text, before: messages.map(({ id }) => id) })
  }
  return run(thread, 'send', send, (problem) => showReplyError(thread, wordsOf(problem)))
}

/** By order: the first messages of which nobody knows whether the buyer has them. */
const firstInDoubt = new Map<number, string>()

/**
 * Writes to the buyer of an order that has no conversation yet, and gives the one that this begins. What `typed` then
 * holds beside the message is its draft.
 */
export async function beginChat(orderPk: number, text: string, typed = () => text): Promise<number> {
  function goOn(thread: number, sent: string) {
    firstInDoubt.delete(orderPk)
    writeDraft(thread, leftAfterSending(typed(), sent))
    return thread
  }
  /** A conversation that is there now came with the message. */
  async function settle() {
    const sent = firstInDoubt.get(orderPk)
    const thread = sent === undefined ? null : await findOrderThread(orderPk)
    return thread && sent !== undefined ? goOn(thread, sent) : null
  }
  const begun = await settle()
  if (begun) return begun
  try {
    return goOn(await postFirstMessage(orderPk, text), text)
  } catch (problem) {
    if (isRefusal(problem) && !isUnanswered(problem)) throw problem
    firstInDoubt.set(orderPk, text)
    const found = await settle().catch(() => null)
    if (!found) throw problem
    return found
  }
}

export function requestAiDraft(thread: number) {
  const draftWhenAsked = draftOf(thread)
  async function suggest() {
    const suggestion = await askSuggestion(thread)
    writeDraft(thread, withSuggestion(draftOf(thread), draftWhenAsked, suggestion))
  }
  return run(thread, 'suggest', suggest, (problem) => {
    const text = errorText(problem, statusText)
    alert(isOffline(problem) ? pickLang(`Помилка: ${text}`, `Error: ${text}`) : text)
  })
}

export function insertPaymentLink(thread: ChatThreadRecord) {
  async function insert() {
    showReplyError(thread.id, null)
    const text = await makePaymentText(thread)
    if (text !== null) writeDraft(thread.id, appended(draftOf(thread.id), text))
  }
  return run(thread.id, 'pay', insert, (problem) =>
    showReplyError(thread.id, errorText(problem, 'Не вдалося створити посилання')),
  )
}
