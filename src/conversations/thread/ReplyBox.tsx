import { CreditCard, Sparkles } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { withInserted } from '@/core/draftText'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { openRequisites } from '@/shops/openShops'
import { Composer } from '@/ui_kit/Composer'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { ChatFileSendButton } from '../ChatFileSendButton'
import { type ChatMessageRecord, fileChannelOf, type ShownThread } from '../chat'
import { useChatTemplates } from '../chatsData'
import { useReplyDraft, writeDraft } from '../drafts'
import { WINDOW_CLOSED_TEXT } from '../instagram'
import { ReplyWindowClosedNotice } from '../ReplyWindow'
import {
  insertPaymentLink,
  NO_REQUISITES,
  requestAiDraft,
  sendChatReply,
  showReplyError,
  useReplying,
} from '../replies'
import { expandTemplateText, reviewRequestText } from '../templates'
import { focusInserted, focusLate, TemplatesMenu } from './TemplatesMenu'

export const NO_REPLY_RIGHT = 'Немає права відповідати покупцям'
function placeholderOf(mayReply: boolean, isWindowClosed: boolean) {
  if (!mayReply) return NO_REPLY_RIGHT
  return isWindowClosed ? WINDOW_CLOSED_TEXT : pickLang('Напиши відповідь…', 'Type a reply…')
}
function reviewTitle(product: ShownThread['context_item_id']) {
  if (!product)
    return pickLang('Шаблон запиту на відгук (URL впишеш сам)', 'Review request template (add the URL yourself)')
  return pickLang(
    `Вставити шаблон з посиланням на відгук товара #${product}`,
    `Insert a review request with a link to product #${product}`,
  )
}

export const SendKeyHint = () => (
  <span className="chat-key-hint">{pickLang('Cmd/Ctrl + Enter — надіслати', 'Cmd/Ctrl + Enter — send')}</span>
)

interface Props {
  thread: ShownThread
  /** None while they are on their way. */
  messages: ChatMessageRecord[] | undefined
  isWindowClosed: boolean
}
export function ReplyBox({ thread, messages, isWindowClosed }: Props) {
  const { id } = thread
  const field = useRef<HTMLTextAreaElement>(null)
  const draft = useReplyDraft(id)
  const { running, isSending, error } = useReplying(id, messages)
  const templates = useChatTemplates().data?.items ?? []
  const mayReply = canDo('chat_reply')
  const isLocked = !mayReply || isWindowClosed
  const mayFillIn = error === NO_REQUISITES && canDo('settings')
  // Whoever has chosen a conversation types at once.
  useEffect(() => {
    if (!NO_AUTO_KEYBOARD) focusLate(field)
  }, [])

  function applyTemplate(text: string) {
    writeDraft(id, withInserted(draft, expandTemplateText(text, thread.customer_name, thread.context_item_id)))
    focusInserted(field, true)
  }
  function handleTyping(text: string) {
    writeDraft(id, text)
    showReplyError(thread, null)
  }
  const focusIfDone = (isDone: boolean) => isDone && focusLate(field)

  return (
    <footer className="chat-reply">
      <div className="chat-tools">
        <button
          type="button"
          className={thread.context_item_id ? 'kx-chip chat-review' : 'kx-chip'}
          title={reviewTitle(thread.context_item_id)}
          onClick={() => applyTemplate(reviewRequestText(templates))}
        >
          ★ {pickLang('Запит на відгук', 'Review request')}
        </button>
        <TemplatesMenu onChoose={applyTemplate} />
        <button
          type="button"
          className="kx-chip"
          title="Вставити посилання на оплату: банк покупця відкриється з уже заповненими реквізитами й сумою замовлення"
          disabled={running.includes('pay')}
          onClick={() => insertPaymentLink(thread).then(focusIfDone)}
        >
          <CreditCard size={13} />
          {running.includes('pay') ? 'Створюю…' : 'Оплата'}
        </button>
        <button
          type="button"
          className="kx-chip"
          title={pickLang(
            'AI запропонує відповідь на основі діалогу і даних замовлення',
            'AI drafts a reply from the conversation and order data; you review and send it manually',
          )}
          disabled={running.includes('suggest')}
          onClick={() => requestAiDraft(id).then(focusIfDone)}
        >
          <Sparkles size={13} />
          {running.includes('suggest') ? pickLang('Думаю…', 'Thinking…') : pickLang('AI-відповідь', 'AI draft')}
        </button>
        <SendKeyHint />
      </div>
      {isWindowClosed && mayReply && <ReplyWindowClosedNotice />}
      <ErrorNote error={mayFillIn ? null : error} isStill>
        {mayFillIn && (
          <>
            {error}{' '}
            <button type="button" className="kx-op-link" onClick={() => openRequisites(thread.shop_id)}>
              Заповнити →
            </button>
          </>
        )}
      </ErrorNote>
      <Composer
        fieldRef={field}
        label={pickLang('Відповідь', 'Reply')}
        placeholder={placeholderOf(mayReply, isWindowClosed)}
        sendTitle={pickLang('Надіслати (Cmd/Ctrl + Enter)', 'Send (Cmd/Ctrl + Enter)')}
        value={draft}
        disabled={isLocked}
        isSending={isSending}
        onChange={handleTyping}
        onSend={() => sendChatReply(thread, messages)}
      >
        <ChatFileSendButton
          threadId={id}
          marketplace={fileChannelOf(thread)}
          disabled={isLocked}
          onError={(text) => showReplyError(thread, text)}
        />
      </Composer>
    </footer>
  )
}
