import { TextQuote } from 'lucide-react'
import { type Dispatch, type SetStateAction, useState } from 'react'
import { ChatFileSendButton } from '@/conversations/ChatFileSendButton'
import { type ChatMessageRecord, fileChannelOf } from '@/conversations/chat'
import { askSuggestion, saveMessageEdit } from '@/conversations/chatsData'
import { draftOf, useReplyDraft, writeDraft } from '@/conversations/drafts'
import { ReplyWindowClosedNotice } from '@/conversations/ReplyWindow'
import { sendChatReply, showReplyError, useReplying } from '@/conversations/replies'
import { expandTemplateText } from '@/conversations/templates'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { withInserted } from '@/core/draftText'
import type { ChatTemplateRecord } from '@/settings/chatTemplate'
import { Composer } from '@/ui_kit/Composer'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Chip } from '../controls'
import { haptic } from '../native'
import { currentPermissions } from '../permissions'
import { useReplyTemplates } from './threadData'
import type { ThreadSeed } from './threadSeed'

/** A message of the seller's that is being changed. Its text is kept apart from the draft, which waits untouched. */
export interface EditedMessage {
  id: number
  stored: string
  text: string
}

interface Props {
  threadId: number
  thread: ThreadSeed
  /** None while they are on their way. */
  messages: readonly ChatMessageRecord[] | undefined
  isWindowClosed: boolean
  edited: EditedMessage | null
  onEdited: Dispatch<SetStateAction<EditedMessage | null>>
}

export function ChatComposer({ threadId, thread, messages, isWindowClosed, edited, onEdited }: Props) {
  const draft = useReplyDraft(threadId)
  const { isSending, error } = useReplying(threadId, messages)
  const templates = useReplyTemplates()
  const [areTemplatesOpen, setTemplatesOpen] = useState(false)
  const editing = useWrite()
  const suggesting = useWrite()
  const mayReply = currentPermissions.act('chat_reply')
  const isLocked = !mayReply || isWindowClosed
  const asked = { ...thread, id: threadId }
  const showError = (text: string | null) => showReplyError(asked, text)

  function handleText(text: string) {
    showError(null)
    if (edited) onEdited({ ...edited, text })
    else writeDraft(threadId, text)
  }
  function send() {
    if (!edited) return void sendChatReply(asked, messages, errorText)
    showError(null)
    void editing.write(() =>
      saveMessageEdit(threadId, edited.id, edited.text.trim()).then(
        () => onEdited((now) => (now === edited ? null : now)),
        (problem) => showError(errorText(problem)),
      ),
    )
  }
  async function suggest() {
    const suggestion = await askSuggestion(threadId)
    if (!edited) return writeDraft(threadId, withInserted(draftOf(threadId), suggestion))
    onEdited((now) => (now?.id === edited.id ? { ...now, text: withInserted(now.text, suggestion) } : now))
  }
  function applyTemplate({ text }: ChatTemplateRecord) {
    const filled = expandTemplateText(text, thread.customer_name ?? null, thread.context_item_id)
    handleText(withInserted(edited?.text ?? draft, filled))
    setTemplatesOpen(false)
  }

  return (
    <footer className="pw-screen-foot">
      {suggesting.isBusy && <p className="ph-hint">AI підбирає відповідь на це повідомлення…</p>}
      {areTemplatesOpen && templates.length > 0 && (
        <div className="kx-hscroll" data-no-drag>
          {templates.map((template) => (
            <Chip key={template.id} onPress={() => applyTemplate(template)}>
              {template.is_review_request && '★ '}
              {template.label}
            </Chip>
          ))}
        </div>
      )}
      <div className="pw-line">
        <Chip
          title="Шаблони повідомлень"
          aria-label="Шаблони повідомлень"
          isOn={areTemplatesOpen}
          onPress={() => setTemplatesOpen(!areTemplatesOpen)}
        >
          <TextQuote size={16} />
        </Chip>
        <Chip
          title="AI напише варіант відповіді на останнє повідомлення клієнта"
          disabled={suggesting.isBusy}
          onPress={() => suggesting.write(suggest)}
        >
          ✦ AI відповідь
        </Chip>
      </div>
      {edited && (
        <div className="pw-line">
          <span className="ph-grow" data-ink="accent">
            Редагування повідомлення
          </span>
          <button type="button" className="ph-link" disabled={editing.isBusy} onClick={() => onEdited(null)}>
            Скасувати
          </button>
        </div>
      )}
      {mayReply && isWindowClosed && <ReplyWindowClosedNotice />}
      <ErrorNote error={error} isStill />
      <Composer
        label="Повідомлення"
        placeholder={
          !mayReply ? 'Немає права відповідати покупцям' : isWindowClosed ? 'Вікно відповіді закрите' : 'Повідомлення…'
        }
        maxHeight={200}
        value={edited?.text ?? draft}
        disabled={isLocked}
        isSending={isSending || editing.isBusy}
        onChange={handleText}
        onSend={send}
      >
        <ChatFileSendButton
          threadId={threadId}
          marketplace={fileChannelOf({ marketplace: thread.marketplace ?? '', external_id: thread.external_id ?? '' })}
          size={42}
          disabled={isLocked}
          onError={showError}
          onSent={haptic}
        />
      </Composer>
    </footer>
  )
}
