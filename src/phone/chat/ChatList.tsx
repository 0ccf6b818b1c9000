import { brToNewline, type ChatThreadRecord } from '@/conversations/chat'
import { entryOf } from '@/core/collections'
import { shortFop } from '@/core/shopNames'
import { StateNote, toneOf, Waiting } from '../controls'
import { formatChatTime } from '../format'
import { Picture } from '../screen_kit/pieces'
import { CHANNEL_COLOURS } from '../vocab'
import type { ThreadSeed } from './threadSeed'
import '@/ui_kit/slidingRows.css'
import './ChatList.css'

export function MobileChatAvatar({ thread }: { thread: ThreadSeed }) {
  const [initial = '?'] = thread.customer_name?.trim() ?? ''
  return (
    <span
      className="pw-avatar ph-ink"
      style={toneOf(entryOf(CHANNEL_COLOURS, thread.marketplace) ?? '#6366F1')}
      aria-hidden="true"
    >
      <Picture src={thread.product_image} size={46}>
        {initial.toUpperCase()}
      </Picture>
    </span>
  )
}

interface Props {
  threads: readonly ChatThreadRecord[] | null | undefined
  onOpen: (thread: ChatThreadRecord) => void
}

export function ChatList({ threads, onOpen }: Props) {
  if (!threads) return <Waiting />
  if (threads.length === 0) return <StateNote>Чатів нема</StateNote>
  return (
    <div className="ph-stack kx-sliding">
      {threads.map((thread) => (
        <button
          key={thread.id}
          type="button"
          className="ph-row pw-thread"
          data-unread={thread.is_unread || undefined}
          onClick={() => onOpen(thread)}
        >
          <MobileChatAvatar thread={thread} />
          <span className="pw-caption">
            <span className="pw-line">
              <b className="ph-grow ph-cut">{thread.customer_name || 'Без імені'}</b>
              <small>{formatChatTime(thread.updated_at)}</small>
            </span>
            <span className="ph-ink ph-cut pw-thread-shop" style={toneOf(entryOf(CHANNEL_COLOURS, thread.marketplace))}>
              {shortFop(thread.shop_name ?? '')}
            </span>
            <span className="pw-two-lines">{brToNewline(thread.last_message_preview) || '—'}</span>
          </span>
          {thread.is_unread && <i role="img" aria-label="Непрочитано" />}
        </button>
      ))}
    </div>
  )
}
