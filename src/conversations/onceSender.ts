import { isRefusal, isUnanswered } from '@/core/api/failures'
import { brToNewline, type ChatMessageRecord, type ChatThreadDetail } from './chat'

/** A message on its way to a buyer. */
interface Attempt {
  /** Empty for a file, which the channel may call by another name. */
  text: string
  /** The ids of the messages that were there before it. */
  before: readonly number[]
}
/** A channel gives a text back with its own line breaks. */
const wordsOf = (text: string | null) => brToNewline(text)?.trim().replace(/\s+/g, ' ')

const hasArrived = ({ text, before }: Attempt, messages: readonly ChatMessageRecord[]) =>
  messages
    .filter(({ id, direction }) => direction === 'out' && !before.includes(id))
    .some((message) => (text ? wordsOf(message.text) === wordsOf(text) : message.attachments?.length))

interface Message extends Pick<Attempt, 'text'> {
  /** Reads the conversation; null while there is none. */
  look: () => Promise<ChatThreadDetail | null>
  /** Gives the thread. */
  post: () => Promise<number>
}

/** Sends each message once: after a lost answer the conversation tells whether the buyer has it. */
export function onceSender() {
  /** By thread or order: of this message nobody knows whether it has arrived. */
  const inDoubt = new Map<number, Attempt>()

  /** Ends the doubt if these messages have the one that it is about, and gives its text. */
  function settle(key: number, messages: readonly ChatMessageRecord[]): string | undefined {
    const last = inDoubt.get(key)
    if (!last || !hasArrived(last, messages)) return
    inDoubt.delete(key)
    return last.text
  }

  /** Gives what has arrived: it may be the last message, which was in doubt, and then this one has not been sent. */
  async function send(key: number, { text, look, post }: Message): Promise<{ thread: number; text: string }> {
    const before = await look().catch((problem) => {
      // Without a connection nothing is sent. A server that only refuses to show the conversation may still take the text.
      if (inDoubt.has(key) || isUnanswered(problem)) throw problem
    })
    if (before) {
      const last = settle(key, before.messages)
      if (last !== undefined) return { thread: before.id, text: last }
    }
    inDoubt.delete(key)
    try {
      return { thread: await post(), text }
    } catch (problem) {
      if (before === undefined || (isRefusal(problem) && !isUnanswered(problem))) throw problem
      inDoubt.set(key, { text, before: before?.messages.map(({ id }) => id) ?? [] })
      const now = await look().catch(() => null)
      if (!now || settle(key, now.messages) === undefined) throw problem
      return { thread: now.id, text }
    }
  }
  return { send, settle }
}
