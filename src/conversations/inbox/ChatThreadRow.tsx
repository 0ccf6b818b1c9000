/*
 * Draws one conversation of the inbox list as a button: picture and channel on one side, then the
 * customer, tags, topic, preview and time. Everything comes from the thread record except the
 * tags, which a hook supplies, and the avatar's memory of a picture that failed. A click only
 * reports the thread's id; which row is active is decided by the parent.
 */
import { memo, useState } from 'react'
import { pickLang } from '@/core/lang'
import { safePictureSrc } from '@/core/safeLink'
import { shopInRow } from '@/core/shopNames'
import { translateAttachmentLabel } from '../attachments'
import { ChatTagChip, useChatTags } from '../ChatTags'
import { brToNewline, type ChatThreadRecord, formatChatDate, gatewayBadge, threadChannelLabel } from '../chat'
import { inChannelColor } from '../thread/ThreadHeader'

/**
 * Chosen once, when the module loads, and shared by all rows.
 */
const URGENT = pickLang('Терміново', 'Urgent')

/**
 * An order goes before an article number, and that before the subject. Order 512 without a date
 * gives "Order #512"; with neither order nor article the subject is returned, and if that is null
 * the row leaves the line out.
 */
function topicOf({ order_id, order_date, product_sku, subject }: ChatThreadRecord): string | null {
  if (!order_id) return product_sku ? `Артикул ${product_sku}` : subject
  const order = `${pickLang('Замовлення', 'Order')} #${order_id}`
  return order_date ? `${order} · ${formatChatDate(order_date)}` : order
}

interface Props {
  thread: ChatThreadRecord
  isActive: boolean
  /**
   * Takes the id, so the list can pass one and the same function to every row.
   */
  onSelect: (id: number) => void
}
/**
 * `memo` compares props by identity: a new thread object or a fresh `onSelect` closure draws the
 * row again.
 */
export const ChatThreadRow = memo(function ChatThreadRow({ thread, isActive, onSelect }: Props) {
  const { marketplace, is_unread, ai_intent } = thread
  const tags = useChatTags(thread)
  const isUrgent = thread.ai_urgency === 'high'
  const topic = topicOf(thread)
  const preview = brToNewline(thread.last_message_preview)
  // `|| undefined` leaves an attribute out altogether. React would write false as
  // `data-unread="false"`, which a bare `[data-unread]` selector still matches.
  return (
    <button
      type="button"
      className="chat-row"
      style={inChannelColor(marketplace)}
      aria-current={isActive || undefined}
      data-unread={is_unread || undefined}
      data-urgent={isUrgent || undefined}
      data-gb={isActive ? 'chat-active' : is_unread ? 'chat-unread' : undefined}
      onClick={() => onSelect(thread.id)}
    >
      <span className="chat-row-side">
        <ChatAvatar thread={thread} />
        {threadChannelLabel(thread)}
      </span>
      <span className="chat-row-text">
        <span className="chat-row-first">
          {is_unread && <i role="img" aria-label={pickLang('Непрочитане', 'Unread')} />}
          {isUrgent && <mark title={ai_intent ? `${URGENT}: ${ai_intent}` : URGENT}>{URGENT}</mark>}
          <b>{thread.customer_name || '—'}</b>
          {tags.slice(0, 2).map((tag) => (
            <ChatTagChip key={tag} tag={tag} small />
          ))}
          <small title={thread.shop_name ?? undefined}>{shopInRow(thread.shop_name ?? '')}</small>
        </span>
        {ai_intent && <span className="chat-row-intent">AI: {ai_intent}</span>}
        {topic && (
          <span className="chat-row-topic" title={topic}>
            {topic}
          </span>
        )}
        {preview && (
          <span className="chat-row-preview" title={preview}>
            {marketplace === 'instagram' ? translateAttachmentLabel(preview) : preview}
          </span>
        )}
        <time>{formatChatDate(thread.updated_at)}</time>
      </span>
    </button>
  )
})

function ChatAvatar({ thread }: Pick<Props, 'thread'>) {
  // Once a picture has failed, the letter stands in for it as long as this avatar stays mounted.
  const [isBroken, setBroken] = useState(false)
  const picture = isBroken ? undefined : safePictureSrc(thread.product_image)
  const badge = gatewayBadge(thread)
  // Destructuring takes the first whole character, even one made of two UTF-16 units: " olena"
  // gives "o", later shown as "O". A missing or blank name leaves nothing to take, hence "?".
  const [letter = '?'] = thread.customer_name?.trim() ?? ''
  return (
    <span className="chat-avatar">
      {picture ? (
        <img src={picture} alt="" loading="lazy" onError={() => setBroken(true)} />
      ) : (
        <span aria-hidden>{letter.toUpperCase()}</span>
      )}
      {badge && <img className="chat-avatar-badge" src={badge.src} alt={badge.alt} title={badge.title} />}
    </span>
  )
}
