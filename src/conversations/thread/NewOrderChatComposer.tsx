import { MessageCirclePlus } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { byStatus, errorText, isOffline } from '@/core/api/failures'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { withInserted } from '@/core/draftText'
import { readKept } from '@/core/kept'
import { canDo } from '@/core/rights'
import { useKept } from '@/core/useKept'
import { channelLabel } from '@/core/vocab/channels'
import { useOrder } from '@/orders/orderData'
import { BubbleNote } from '@/ui_kit/Bubble'
import { Button } from '@/ui_kit/Button'
import { Composer } from '@/ui_kit/Composer'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { beginChat } from '../replies'
import { buyerToGreet, expandTemplateText, REVIEW_REQUEST_TEXT, shownBuyer } from '../templates'
import { NO_REPLY_RIGHT, SendKeyHint } from './ReplyBox'
import { focusInserted, TemplatesMenu } from './TemplatesMenu'
import { inChannelColor } from './ThreadHeader'
import './thread.css'

interface Props {
  orderPk: number
  onCancel: () => void
  onCreated: (threadId: number) => void
}

/** The text waits for its writer: whoever leaves while it is sent, and comes back, would send it twice. */
const guard = writeGuard()

/** The first message to the buyer of an order that has no conversation yet. */
export function NewOrderChatComposer({ orderPk, onCancel, onCreated }: Props) {
  const field = useRef<HTMLTextAreaElement>(null)
  const { data: order, error, mutate } = useOrder(orderPk)
  const place = `first-message:${orderPk}`
  const [text, setText] = useKept(place, '')
  const { write, isBusy } = useWrite({ guard })
  const item = order?.items[0]
  // The link of a review is Prom's: another marketplace's number would lead to other goods there.
  const product = order?.marketplace === 'prom' ? item?.product_id : null
  const marketplace = order?.marketplace ?? 'prom'
  const mayReply = canDo('chat_reply')
  useEffect(() => focusInserted(field), [])

  function applyTemplate(template: string) {
    setText(withInserted(text, expandTemplateText(template, order ? buyerToGreet(order) : '', product)))
    focusInserted(field, true)
  }
  function handleCancel() {
    // While it is sent, a failure still needs it.
    if (!isBusy) setText('')
    onCancel()
  }
  async function send() {
    try {
      const threadId = await beginChat(orderPk, text.trim(), () => readKept<string>(place) ?? '')
      setText('')
      return threadId
    } catch (problem) {
      alert(`${isOffline(problem) ? 'Помилка: ' : ''}${errorText(problem, byStatus)}`)
    }
  }

  return (
    <section className="chat-thread" aria-label="Новий чат">
      <header className="chat-thread-head">
        <div className="chat-thread-title">
          <div className="chat-thread-who">
            <span className="chat-channel" style={inChannelColor(marketplace)}>
              {channelLabel(marketplace)} · новий чат
            </span>
            <h2>{order ? shownBuyer(order) : '…'}</h2>
          </div>
          <div className="chat-thread-tools">
            <Button kind="ghost" onClick={handleCancel}>
              Скасувати
            </Button>
          </div>
        </div>
        <div className="chat-thread-about">
          Замовлення #{order?.order_id ?? orderPk}
          {item && ` · ${item.name.slice(0, 60)}`}
        </div>
      </header>
      <BubbleNote>
        <MessageCirclePlus size={34} strokeWidth={1.4} />
        <p>
          Це новий чат. Напиши перше повідомлення покупцю — він отримає його{' '}
          {marketplace === 'rozetka' ? 'на Розетці' : 'в Prom'}, а тред з'явиться у тебе в списку зліва.
        </p>
        {!order && error && <ReadProblem onRetry={mutate}>{errorText(error)}</ReadProblem>}
      </BubbleNote>
      <footer className="chat-reply">
        <div className="chat-tools">
          {product ? (
            <button
              type="button"
              className="kx-chip chat-review"
              title="Вставити шаблон запиту на відгук про товар"
              onClick={() => applyTemplate(REVIEW_REQUEST_TEXT)}
            >
              ★ Запит на відгук
            </button>
          ) : null}
          <TemplatesMenu onChoose={applyTemplate} />
          <SendKeyHint />
        </div>
        <Composer
          fieldRef={field}
          label="Перше повідомлення"
          placeholder={mayReply ? 'Напиши перше повідомлення…' : NO_REPLY_RIGHT}
          sendLabel="Надіслати"
          rows={2}
          maxHeight={200}
          value={text}
          disabled={!mayReply}
          isSending={isBusy}
          onChange={setText}
          onSend={() => void write(send, { key: orderPk, onDone: (threadId) => threadId && onCreated(threadId) })}
        />
      </footer>
    </section>
  )
}
