import { isUnanswered } from '@/core/api/failures'
import { type Sent, sendOnce, type Unanswered } from '@/core/api/sendOnce'
import { addedSince } from '@/core/collections'
import { pickLang } from '@/core/lang'
import { brToNewline, type ChatMessageRecord, type ChatThreadDetail } from './chat'

/** A channel gives a text back with its own line breaks. */
const wordsOf = (text: string | null) => brToNewline(text)?.trim().replace(/\s+/g, ' ')

export const answeredText = (words: string) =>
  pickLang(
    `Покупцеві щойно відповів хтось інший: «${words}». Перевірте, чи надсилати ще й вашу відповідь.`,
    `Somebody else has just answered the buyer: «${words}». Check whether to send your reply too.`,
  )

const hasArrived = ({ body, known }: Sent<string>, messages: readonly ChatMessageRecord[]) =>
  addedSince(known, messages).some(
    ({ direction, text, attachments }) =>
      direction === 'out' && (body ? wordsOf(text) === wordsOf(body) : attachments?.length),
  )

interface Message {
  /** Empty for a file, which the channel may call by another name. */
  text: string
  /** The messages that its writer has seen. Another answer than those waits for his second look. */
  seen?: readonly ChatMessageRecord[]
  /** Reads the conversation; null while there is none. */
  look: () => Promise<ChatThreadDetail | null>
  /** Gives the thread. */
  post: () => Promise<number>
}

/** Sends each message once: after a lost answer the conversation tells whether the buyer has it. */
export function onceSender() {
  /** By thread or order. */
  const messagesTo: Record<number, Unanswered<string>> = {}
  /** What has gone from here, which the screen may not show yet. */
  const own: Record<number, string[]> = {}

  /** Of two managers who answer one buyer the second has to learn of the first answer. */
  function refuseUnseen(key: number, seen: readonly ChatMessageRecord[], now: readonly ChatMessageRecord[]) {
    const isOwn = (words: string) => own[key]?.some((sent) => wordsOf(sent) === words)
    // One without words is a file, most often the user's own, which has gone a moment ago.
    const unseen = addedSince(seen, now).flatMap(({ direction, text }) => (direction === 'out' && wordsOf(text)) || [])
    const others = unseen.filter((words) => !isOwn(words))
    if (others.length > 0) throw new Error(answeredText(others.join(' ')))
  }

  /** Ends the doubt if these messages have the one that it is about, and gives its text. */
  function settle(key: number, messages: readonly ChatMessageRecord[]): string | undefined {
    const unanswered = messagesTo[key]
    const last = unanswered?.current
    if (!last || !hasArrived(last, messages)) return
    unanswered.current = null
    return last.body
  }

  /** Gives what has arrived: it may be the last message, which was in doubt, and then this one has not been sent. */
  async function send(key: number, { text, seen, look, post }: Message): Promise<{ thread: number; text: string }> {
    messagesTo[key] ??= { current: null }
    const unanswered = messagesTo[key]
    const before = await look().catch((problem) => {
      // Without a connection nothing is sent. A server that only refuses to show the conversation may still take the text.
      if (unanswered.current || isUnanswered(problem)) throw problem
    })
    if (before === undefined) return { thread: await post(), text }
    const last = before ? settle(key, before.messages) : undefined
    if (before && last !== undefined) return { thread: before.id, text: last }
    if (seen && before) refuseUnseen(key, seen, before.messages)
    const sent = { body: text, known: before?.messages ?? [] }
    const thread = await sendOnce(unanswered, sent, post, async (problem) => {
      const now = await look().catch(() => null)
      if (!now || !hasArrived(sent, now.messages)) throw problem
      return now.id
    })
    own[key] = [...(own[key] ?? []), text]
    return { thread, text }
  }
  return { send, settle }
}
