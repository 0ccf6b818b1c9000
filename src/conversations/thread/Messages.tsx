import { type KeyboardEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import { focusAtEnd } from '@/core/selectAtOnce'
import { useKept } from '@/core/useKept'
import { Bubble, BubbleNote } from '@/ui_kit/Bubble'
import { Button } from '@/ui_kit/Button'
import { isSendKey } from '@/ui_kit/Composer'
import { authorOf, brToNewline, type ChatMessageRecord, formatChatDate, type ShownThread } from '../chat'
import { attachmentAddress, chatErrorText, saveMessageEdit } from '../chatsData'
import { MessageAttachment } from '../MessageAttachment'
import { ReactionLine } from '../ReactionLine'

export function Messages({ thread, messages }: { thread: ShownThread; messages: readonly ChatMessageRecord[] }) {
  const [editedId, setEditedId] = useState<number | null>(null)
  if (messages.length === 0) return <Beginning {...thread} />
  return messages.map((message) => (
    <Message
      key={message.id}
      threadId={thread.id}
      buyer={thread.customer_name}
      message={message}
      isEdited={message.id === editedId}
      onEdit={() => setEditedId(message.id)}
      onEdited={() => setEditedId((now) => (now === message.id ? null : now))}
    />
  ))
}

/** Some channels tell only the subject of a conversation, until somebody writes in it. */
function Beginning({ subject, last_message_preview: preview }: ShownThread) {
  if (subject)
    return (
      <Bubble author={null} text={brToNewline(preview && preview !== subject ? `${subject}\n${preview}` : subject)} />
    )
  return (
    <BubbleNote>
      {pickLang(
        'Початок переписки — напиши перше повідомлення нижче.',
        'Start of the conversation — write the first message below.',
      )}
    </BubbleNote>
  )
}

interface MessageProps {
  threadId: number
  buyer: string | null
  message: ChatMessageRecord
  isEdited: boolean
  onEdit: () => void
  onEdited: () => void
}
function Message({ threadId, buyer, message, isEdited, onEdit, onEdited }: MessageProps) {
  const isOwn = message.direction === 'out'
  const footer = message.sent_at && !isEdited && (
    <>
      {message.editable && canDo('chat_reply') && (
        <button type="button" className="kx-op-link" onClick={onEdit}>
          {pickLang('Змінити', 'Edit')}
        </button>
      )}
      {message.edited && <span>{pickLang('змінено', 'edited')}</span>}
      <time>{formatChatDate(message.sent_at)}</time>
    </>
  )
  return (
    <Bubble
      author={authorOf(message, buyer)}
      isOwn={isOwn}
      isWide={isEdited}
      isMuted={message.is_deleted}
      text={isEdited ? null : brToNewline(message.text)}
      footer={footer}
    >
      {isEdited && <EditBox threadId={threadId} message={message} onEdited={onEdited} />}
      {message.attachments?.map((attachment, index) => {
        const address = attachmentAddress(threadId, message.id, index)
        return <MessageAttachment key={address} attachment={attachment} proxyUrl={attachment.url && address} />
      })}
      <ReactionLine reaction={message.reaction} isOwn={isOwn} />
    </Bubble>
  )
}

function EditBox({ threadId, message, onEdited }: Pick<MessageProps, 'threadId' | 'message' | 'onEdited'>) {
  const stored = brToNewline(message.text) ?? ''
  const [text, setText, dropText] = useKept(`chat-edit:${message.id}`, stored)
  const { write, isBusy, failure } = useWrite()
  const trimmed = text.trim()

  function leave() {
    dropText()
    onEdited()
  }
  async function handleSave() {
    if (!trimmed) return
    const isSame = trimmed === stored.trim()
    if (isSame || (await write(() => saveMessageEdit(threadId, message.id, trimmed).then(() => dropText())))) leave()
  }
  function handleKey(event: KeyboardEvent) {
    if (isSendKey(event)) void handleSave()
    else if (event.key === 'Escape' && !isBusy) leave()
    else return
    event.preventDefault()
  }
  return (
    <div className="chat-edit">
      <textarea
        ref={focusAtEnd}
        className="lg-input kx-chat-reply"
        aria-label={pickLang('Текст повідомлення', 'Message text')}
        rows={Math.min(6, Math.max(2, text.split('\n').length))}
        value={text}
        readOnly={isBusy}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={handleKey}
      />
      {failure && <p role="alert">{chatErrorText(failure)}</p>}
      <div>
        <Button kind="ghost" disabled={isBusy} onClick={leave}>
          Скасувати
        </Button>
        <Button kind="primary" isBusy={isBusy} busyLabel="Зберігаю..." disabled={!trimmed} onClick={handleSave}>
          Зберегти
        </Button>
      </div>
    </div>
  )
}
