import { ArrowLeft, ExternalLink, Plus } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { handOff } from '@/core/handoff'
import { pickLang } from '@/core/lang'
import { LazyPart } from '@/core/loading/LazyPart'
import { canSeePage } from '@/core/rights'
import { safeHref } from '@/core/safeLink'
import { openAddress } from '@/ui_kit/useModalHistory'
import { ChatTagChip, ChatTagPicker, toggleChatTag, useChatTags } from '../ChatTags'
import {
  brToNewline,
  type ChatThreadRecord,
  channelRgb,
  gatewayBadge,
  type ShownThread,
  threadChannelLabel,
} from '../chat'
import type { ReplyWindow } from '../instagram'
import { newOrderDialog } from '../lazyParts'
import { ReplyWindowBadge } from '../ReplyWindow'

export const inChannelColor = (marketplace: string) => ({ '--channel': channelRgb(marketplace) }) as CSSProperties

export const BackButton = ({ onBack }: { onBack: () => void }) => (
  <button type="button" className="chat-round" aria-label={pickLang('Назад', 'Back')} onClick={onBack}>
    <ArrowLeft size={17} />
  </button>
)

interface Props {
  thread: ShownThread
  replyWindow: ReplyWindow
  onBack?: () => void
}
export function ThreadHeader({ thread, replyWindow, onBack }: Props) {
  const { id, tags } = thread
  const tagged = tags && { id, tags }
  const badge = gatewayBadge(thread)
  return (
    <header className="chat-thread-head">
      <div className="chat-thread-title">
        {onBack && <BackButton onBack={onBack} />}
        <div className="chat-thread-who">
          <span className="chat-channel" style={inChannelColor(thread.marketplace)}>
            {badge && <img src={badge.src} alt="" width={12} height={12} />}
            {threadChannelLabel(thread)}
            {badge && ' · E-chat'}
          </span>
          <h2>{thread.customer_name || '—'}</h2>
          {tagged && <Tags thread={tagged} />}
        </div>
        <div className="chat-thread-tools">
          {tagged && <ChatTagPicker thread={tagged} />}
          <NewOrderButton thread={thread} />
          <ChannelLink thread={thread} />
        </div>
      </div>
      <div className="chat-thread-about">
        <ReplyWindowBadge state={replyWindow} />
        {thread.customer_phone && <span className="kx-mono">{thread.customer_phone}</span>}
        <Topic thread={thread} />
      </div>
    </header>
  )
}

function Tags({ thread }: { thread: Pick<ChatThreadRecord, 'id' | 'tags'> }) {
  return useChatTags(thread).map((tag) => (
    <ChatTagChip key={tag} tag={tag} onRemove={() => toggleChatTag(thread, tag)} />
  ))
}

/** Offered while the buyer has no order here. One that comes meanwhile leaves the open form alone. */
function NewOrderButton({ thread }: Pick<Props, 'thread'>) {
  const [isOpen, setOpen] = useState(false)
  if (!canSeePage('orders')) return null
  const title = pickLang(
    'Створити замовлення з цим клієнтом (зі свого каталогу)',
    'Create an order for this customer (from your catalog)',
  )
  const { shop_id, customer_phone: phone } = thread
  const name = thread.known_name || thread.customer_name
  const close = () => setOpen(false)
  return (
    <>
      {!thread.order_id && (
        <button type="button" className="chat-round" title={title} aria-label={title} onClick={() => setOpen(true)}>
          <Plus size={15} />
        </button>
      )}
      {isOpen && (
        <LazyPart
          part={newOrderDialog}
          prefill={{ thread_id: thread.id, shop_id, name, phone }}
          onClose={close}
          onCreated={close}
        />
      )}
    </>
  )
}

function ChannelLink({ thread }: Pick<Props, 'thread'>) {
  const href = safeHref(thread.external_url)
  if (!href) return null
  const title =
    thread.marketplace === 'instagram'
      ? pickLang('Відкрити чат в Instagram', 'Open chat in Instagram')
      : 'Відкрити чат у кабінеті маркета'
  return (
    <a className="chat-round" href={href} target="_blank" rel="noreferrer" title={title} aria-label={title}>
      <ExternalLink size={14} />
    </a>
  )
}

const goTo = (hash: string) => () => openAddress(hash)

/** What the conversation is about, and the way there. */
function Topic({ thread: { order_id, product_sku, subject } }: Pick<Props, 'thread'>) {
  if (order_id)
    return !canSeePage('orders') ? (
      <span>Замовлення #{order_id}</span>
    ) : (
      <button
        type="button"
        className="kx-op-link"
        title={`Відкрити замовлення #${order_id} у Kordyx`}
        // Agreed on in a marketplace's chat, it may still be the seller's own.
        onClick={() => handOff('open-order', { q: String(order_id) }, goTo('#orders/all'))}
      >
        Замовлення #{order_id}
      </button>
    )
  if (product_sku)
    return !canSeePage('stock') ? (
      <span>Артикул {product_sku}</span>
    ) : (
      <button
        type="button"
        className="kx-op-link"
        title="Перейти до товару на складі"
        onClick={() => handOff('stock-search', { q: product_sku }, goTo('#stock'))}
      >
        Артикул {product_sku}
      </button>
    )
  return subject ? <span>{brToNewline(subject)}</span> : null
}
