import { useState } from 'react'
import { pickLang } from '@/core/lang'
import { BubbleList, BubbleNote } from '@/ui_kit/Bubble'
import { LoadFailed } from '@/ui_kit/Loaded'
import { type ChatThreadRecord, wholeThread } from '../chat'
import { useThread } from '../chatsData'
import { useInstagramReplyWindow } from '../ReplyWindow'
import { Messages } from './Messages'
import { ReplyBox } from './ReplyBox'
import { BackButton, ThreadHeader } from './ThreadHeader'
import './thread.css'

interface Props {
  threadId: number
  /** Its row, while the list has one: the header is filled before the messages come. */
  listed: ChatThreadRecord | undefined
  /** On phones, where the list is hidden. */
  onBack?: () => void
}

/** One conversation and its reply. Mount it with the thread's id as its key. */
export function ChatThreadView({ threadId, listed, onBack }: Props) {
  const { data: detail, error, mutate } = useThread(threadId)
  const replyWindow = useInstagramReplyWindow(detail)
  // Once read it leaves a list of unread threads, and without a tag the list of that tag.
  const [lastListed, setLastListed] = useState(listed)
  if (listed && listed !== lastListed) setLastListed(listed)
  // The next answer need not name the tags that have just been saved.
  else if (!listed && lastListed && detail?.tags && detail.tags !== lastListed.tags)
    setLastListed({ ...lastListed, tags: detail.tags })
  const thread = listed ?? wholeThread(lastListed, detail)

  return (
    <section className="chat-thread" aria-label={pickLang('Розмова', 'Conversation')}>
      {thread && <ThreadHeader thread={thread} replyWindow={replyWindow} onBack={onBack} />}
      {!thread && onBack && (
        <header className="chat-thread-head">
          <BackButton onBack={onBack} />
        </header>
      )}
      <BubbleList label={pickLang('Повідомлення', 'Messages')}>
        {thread && detail ? (
          <Messages thread={thread} messages={detail.messages} />
        ) : (
          <BubbleNote>
            {error ? <LoadFailed error={error} onRetry={mutate} /> : pickLang('Завантаження…', 'Loading…')}
          </BubbleNote>
        )}
      </BubbleList>
      {thread && <ReplyBox thread={thread} messages={detail?.messages} isWindowClosed={replyWindow.open === false} />}
    </section>
  )
}
