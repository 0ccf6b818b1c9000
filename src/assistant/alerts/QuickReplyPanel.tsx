/*
 * Lets the seller answer a waiting buyer from the assistant's panel, starting from a suggested
 * reply when there is no draft. The field shows the thread's draft or, failing that, a suggestion
 * kept only in this component. Sending and opening the full chat both move the shown text into the
 * draft first, because neither is handed the text itself. After a successful send the form gives
 * way to a confirmation and the buyer's alert is dropped.
 */
import { ArrowRight } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { authorOf, brToNewline, type ChatThreadDetail } from '@/conversations/chat'
import { askSuggestion, markThreadRead, useThread } from '@/conversations/chatsData'
import { draftOf, useReplyDraft, writeDraft } from '@/conversations/drafts'
import { sendChatReply, showReplyError, useReplying } from '@/conversations/replies'
import { useWrite } from '@/core/api/useWrite'
import { withInserted } from '@/core/draftText'
import { dotted } from '@/core/format'
import { Bubble, BubbleList } from '@/ui_kit/Bubble'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextAreaField } from '@/ui_kit/Field'
import { Dots } from '../chat/ChatView'
import { dropAlerts, refreshAlerts, report } from '../widget/assistantData'
import { failureText } from '../widget/failureText'
import { useAssistant } from '../widget/useAssistant'

const CHANNEL_NAMES: Record<string, string> = {
  prom: 'Prom',
  rozetka: 'Розетка',
  telegram: 'Telegram',
  olx: 'OLX',
  instagram: 'Instagram',
  viber: 'Viber',
}
const NO_SUGGESTION = 'Не вдалося підготувати відповідь — напишіть своїми словами'
const NOT_SENT = 'Не надіслалось — відкрийте чат і спробуйте там'

/** Answers a waiting buyer without leaving the page. */
export function QuickReplyPanel({ threadId }: { threadId: number }) {
  const { update, run } = useAssistant()
  const thread = useThread(threadId).data
  // What is typed is the thread's own draft: its chat goes on with it.
  const draft = useReplyDraft(threadId)
  // Kept apart from the draft, so a suggestion that nobody has touched is not saved as the
  // seller's own words.
  const [suggestion, setSuggestion] = useState('')
  const text = draft || suggestion
  function type(typed: string) {
    // Without this, deleting the whole text would empty the draft and bring the old suggestion
    // back into the field.
    setSuggestion('')
    writeDraft(threadId, typed)
  }
  const [isSent, setSent] = useState(false)
  const suggesting = useWrite()
  const { isSending, error } = useReplying(threadId)
  // Either operation locks both buttons, so a new suggestion cannot be requested during a send,
  // nor a send begun while one is being written.
  const isBusy = suggesting.isBusy || isSending
  const channel = thread && CHANNEL_NAMES[thread.marketplace]
  const back = () => update({ mode: 'step' })

  function suggest() {
    // Clears the error of an earlier send, which would otherwise stay under the field beside the
    // new suggestion.
    showReplyError({ id: threadId }, null)
    void suggesting.write(async () => {
      const answer = await askSuggestion(threadId)
      // An empty answer becomes a failure, so the seller sees a message instead of an unchanged
      // field.
      if (!answer) throw new Error(NO_SUGGESTION)
      // What was typed meanwhile stays.
      if (draftOf(threadId) !== draft) return
      // `draft` is the value from when the request began, and the check above has just shown that
      // it is still current. Nothing typed in between can be overwritten.
      const filled = withInserted(draft, answer)
      // An existing draft is updated in place. With no draft, the text stays a mere suggestion
      // until it is edited, sent or taken to the chat.
      if (draft) writeDraft(threadId, filled)
      else setSuggestion(filled)
    })
  }
  // A thread that already has a draft gets no automatic suggestion; the button can still ask for
  // one.
  const suggestAtOnce = useEffectEvent(() => draft || suggest())
  useEffect(() => void suggestAtOnce(), [])

  async function handleSend() {
    suggesting.forgetFailure()
    // Turns a suggestion on display into the draft. The call below receives the buyer, the
    // messages and the wording for failures, but no text.
    type(text)
    const buyer = { id: threadId, customer_name: thread?.customer_name }
    // A falsy result ends here: the form stays with its text, nothing is reported and the alert
    // remains.
    if (!(await sendChatReply(buyer, thread?.messages, (problem) => failureText(problem, NOT_SENT)))) return
    setSent(true)
    report('alerts', 'replied')
    // The alert goes at once, without waiting for the server. The refresh comes only after the
    // thread is marked read, so that it does not ask too early.
    void dropAlerts(({ reply }) => reply === threadId)
    // The same alert tells of the other buyers who wait.
    void markThreadRead(threadId).then(refreshAlerts)
  }

  if (isSent)
    return (
      <>
        <h3 className="gb-title">Надіслано</h3>
        <p>Відповідь пішла клієнту{channel && ` у ${channel}`}. Чат позначено прочитаним.</p>
        <div className="gb-buttons" data-fill>
          <Button size="lg" kind="primary" onClick={back}>
            Готово
          </Button>
        </div>
      </>
    )
  return (
    <div className="gb-stack gb-reply">
      <div>
        <h3 className="gb-title">Відповідь {thread?.customer_name ? `· ${thread.customer_name}` : 'клієнту'}</h3>
        {channel && <p className="gb-quiet">{dotted(channel, thread.subject)}</p>}
      </div>
      <BubbleList label="Останні повідомлення">
        {thread ? <LastWords thread={thread} /> : <Dots label="Завантаження" />}
      </BubbleList>
      <TextAreaField
        label="Ваша відповідь"
        rows={4}
        maxLength={4000}
        placeholder={suggesting.isBusy ? 'Блимаш пише відповідь…' : 'Напишіть відповідь'}
        value={text}
        onChange={type}
      />
      <ErrorNote>{suggesting.failure && failureText(suggesting.failure, NO_SUGGESTION)}</ErrorNote>
      <ErrorNote error={error} />
      <div className="gb-buttons" data-fill>
        <Button size="lg" kind="primary" disabled={isBusy || !text.trim()} onClick={handleSend}>
          {isSending ? 'Надсилаю…' : 'Надіслати'} <ArrowRight size={14} aria-hidden />
        </Button>
        <Button size="lg" disabled={isBusy} onClick={suggest}>
          {suggesting.isBusy ? 'Пишу…' : 'Інший варіант'}
        </Button>
      </div>
      <div className="gb-buttons">
        <button type="button" className="gb-link" onClick={back}>
          ← Назад
        </button>
        <button
          type="button"
          className="gb-link"
          data-end
          onClick={() => {
            // A suggestion lives only in this panel, so it has to become the draft before leaving
            // or the chat would open without it.
            writeDraft(threadId, text)
            run(`chats:thread:${threadId}`)
          }}
        >
          Відкрити чат
        </button>
      </div>
    </div>
  )
}

function LastWords({ thread }: { thread: ChatThreadDetail }) {
  // Messages without text, such as a lone file, are skipped before the cut. If four of six have
  // text, the last three of those four are shown.
  const last = thread.messages.filter(({ text }) => text).slice(-3)
  // With no text to show, the thread's preview is used as the buyer's words; with no preview
  // either, the list stays empty.
  if (last.length === 0)
    return (
      thread.last_message_preview && (
        <Bubble author={thread.customer_name} text={brToNewline(thread.last_message_preview)} />
      )
    )
  return last.map((message) => (
    <Bubble
      key={message.id}
      author={authorOf(message, thread.customer_name)}
      isOwn={message.direction === 'out'}
      text={brToNewline(message.text)}
    />
  ))
}
