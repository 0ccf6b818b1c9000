import { Check, ChevronRight } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { brToNewline, type ChatMessageRecord, saidOf } from '@/conversations/chat'
import { ReplyWindowBadge, useInstagramReplyWindow } from '@/conversations/ReplyWindow'
import { showReplyError } from '@/conversations/replies'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { dropKept, readKept, writeKept } from '@/core/kept'
import { shortFop } from '@/core/shopNames'
import { useKept } from '@/core/useKept'
import { BubbleNote } from '@/ui_kit/Bubble'
import { ErrorLine } from '../controls'
import { formatChatTime } from '../format'
import { haptic } from '../native'
import { Presence } from '../Presence'
import { currentPermissions } from '../permissions'
import { ManualOrderSheet } from '../sale/ManualOrderSheet'
import { readOwnProducts } from '../sale/saleData'
import { BackButton, FullScreen } from '../screen_kit/FullScreen'
import { MessageList } from '../screen_kit/MessageList'
import { Caption, SmallButton, tap } from '../screen_kit/pieces'
import { ChatComposer, type EditedMessage } from './ChatComposer'
import { MobileChatAvatar } from './ChatList'
import { ChatMessage } from './ChatMessage'
import { markRead, useOpenThread } from './threadData'
import type { ThreadSeed } from './threadSeed'
import '../screen_kit/conversation.css'

interface Props {
  threadId: number
  /** What the opener knows of it, shown until the thread is read. */
  initial?: ThreadSeed | null
  onClose: () => void
  onRead?: (threadId: number) => void
  onOpenOrder: (thread: ThreadSeed) => void
  onOpenCustomer: (phone: string) => void
}

/** Another thread starts afresh: no edit, error or mark of the last one stays. */
export const ChatThread = (props: Props) => <OneThread key={props.threadId} {...props} />

function OneThread({ threadId, initial, onClose, onRead, onOpenOrder, onOpenCustomer }: Props) {
  const { data, error } = useOpenThread(threadId)
  const thread: ThreadSeed = { ...initial, ...saidOf(data) }
  const { customer_phone: phone, order_id: orderId } = thread
  const replyWindow = useInstagramReplyWindow(data)
  const seesOrders = currentPermissions.can('orders')
  const seesBuyers = seesOrders || currentPermissions.can('customers') || currentPermissions.can('calls')
  const [edited, setEdited] = useKept<EditedMessage | null>(`edited-message:${threadId}`, null)

  const isMarked = useRef(false)
  const tellRead = useEffectEvent(() => onRead?.(threadId))
  useEffect(() => {
    // Whoever may not answer leaves it unread for those who may.
    if (!data?.is_unread || isMarked.current || !currentPermissions.act('chat_reply')) return
    isMarked.current = true
    markRead(threadId).then(
      () => tellRead(),
      () => {},
    )
  }, [data?.is_unread, threadId])

  function startEdit({ id, text }: ChatMessageRecord) {
    showReplyError({ id: threadId }, null)
    const stored = brToNewline(text) ?? ''
    const waiting = (message: number) => `chat-edit:${message}`
    // What was changed in another message waits for its next edit.
    if (edited && edited.text !== edited.stored) writeKept(waiting(edited.id), edited.text)
    setEdited({ id, stored, text: readKept<string>(waiting(id)) ?? stored })
    dropKept(waiting(id))
  }

  return (
    <FullScreen label={thread.customer_name || 'Чат'} onClose={onClose} closesBySwipe className="pw-conversation">
      <header className="pw-screen-bar">
        <BackButton onClick={onClose} />
        <MobileChatAvatar thread={thread} />
        <Caption title={thread.customer_name || 'Чат'}>{dotted(shortFop(thread.shop_name ?? ''), phone)}</Caption>
        {phone && seesBuyers && <SmallButton onClick={() => onOpenCustomer(phone)}>Клієнт</SmallButton>}
      </header>
      <div className="pw-conversation-top">
        <ReplyWindowBadge state={replyWindow} />
        {orderId && (
          <button type="button" className="pw-strip" disabled={!seesOrders} onClick={() => onOpenOrder(thread)}>
            Замовлення №{orderId}
            {thread.order_date && ` · ${formatChatTime(thread.order_date)}`}
            {seesOrders && <ChevronRight size={16} />}
          </button>
        )}
        <OrderFromChat threadId={threadId} thread={thread} />
        {error && <ErrorLine>Не вдалось завантажити чат</ErrorLine>}
      </div>
      <MessageList count={data?.messages.length ?? 0} followsAlways>
        {!data && !error && <BubbleNote>Завантаження…</BubbleNote>}
        {data?.messages.map((message) => (
          <ChatMessage
            key={message.id}
            threadId={threadId}
            buyer={thread.customer_name}
            message={message}
            onEdit={startEdit}
          />
        ))}
      </MessageList>
      <ChatComposer
        threadId={threadId}
        thread={thread}
        messages={data?.messages}
        isWindowClosed={replyWindow.leftMs !== null && !replyWindow.open}
        edited={edited}
        onEdited={setEdited}
      />
    </FullScreen>
  )
}

/** Offered while the buyer has no order here. One that comes meanwhile leaves the open form alone. */
function OrderFromChat({ threadId, thread }: { threadId: number; thread: ThreadSeed }) {
  const [products, setProducts] = useState<ManualProductRecord[] | null>(null)
  const [isMade, setMade] = useState(false)
  const { write, isBusy } = useWrite()
  function open() {
    const tell = (problem: unknown) => showReplyError({ id: threadId }, errorText(problem))
    void write(() => readOwnProducts().then(setProducts, tell))
  }
  function handleCreated() {
    setProducts(null)
    setMade(true)
    haptic(true)
  }
  const prefill = {
    thread_id: threadId,
    shop_id: thread.shop_id,
    name: thread.known_name || thread.customer_name,
    phone: thread.customer_phone,
  }
  return (
    <>
      {!thread.order_id && (
        <button
          type="button"
          className="pw-strip"
          data-ink={isMade ? 'green' : 'accent'}
          disabled={isBusy}
          onClick={tap(open)}
        >
          {isMade
            ? 'Замовлення оформлено — дивіться в Замовленнях, картка «Ручні»'
            : 'Оформити замовлення з цієї розмови'}
          {isMade ? <Check size={16} /> : <ChevronRight size={16} />}
        </button>
      )}
      <Presence>
        {products && (
          <ManualOrderSheet
            products={products}
            prefill={prefill}
            onClose={() => setProducts(null)}
            onCreated={handleCreated}
          />
        )}
      </Presence>
    </>
  )
}
