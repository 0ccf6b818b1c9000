/*
 * Lets an operator answer a support thread, either with typed text and a file or with an AI draft
 * that is sent, moved into the field or dismissed. The text is kept per thread, while the chosen
 * file lives in component state and is gone after leaving. Writes of the draft card and of the
 * composer share one guard that outlives both components, and their keys tell the thread's reply
 * from the actions on a draft. Templates and edited drafts reach the field through the same
 * insert, and a successful send takes out only what was sent.
 */
import { Bot, Paperclip, X } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { SUPPORT_FILE_TYPES } from '@/assistant/supportMessage'
import { byStatus, errorText, isUnanswered } from '@/core/api/failures'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { leftAfterSending, withInserted } from '@/core/draftText'
import { dotted } from '@/core/format'
import { focusAtEnd } from '@/core/selectAtOnce'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { useKept } from '@/core/useKept'
import { Composer } from '@/ui_kit/Composer'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { useFileChooser } from '@/ui_kit/FileButton'
import { Button, IconButton } from '../consoleParts'
import { fmtClock } from '../format'
import type { SupportClientRecord, SupportDraft } from '../supportThread'
import { dismissDraft, rereadThread, sendDraft, sendReply } from './inboxData'
import { SupportTemplatePicker } from './SupportTemplatePicker'

/** Text and draft wait for their writer: whoever leaves while one is sent, and comes back, would send it twice. */
const guard = writeGuard()

interface DraftProps {
  threadId: number
  draft: SupportDraft
  /**
   * Called with the draft's id once an action has succeeded, and the composer then hides the card.
   */
  onHandled: (id: number) => void
  onEdit: (text: string) => void
}

function DraftCard({ threadId, draft, onHandled, onEdit }: DraftProps) {
  const reread = () => rereadThread(threadId)
  const { write, isBusy, isRunning, error } = useWrite({ guard, otherwise: byStatus, reread })
  // The action is part of the key, so with draft 7 the keys are send:7, edit:7 and dismiss:7, and
  // the button can say that it is sending only while send:7 runs.
  const keyOf = (action: string) => `${action}:${draft.id}`
  // The three buttons share this path. The card is reported as handled only when write gives a
  // truthy result; otherwise it stays, with the error under its text.
  async function finish(action: string, work: () => unknown) {
    if (await write(work, { key: keyOf(action) })) onHandled(draft.id)
  }
  return (
    <section className="adm-box adm-draft" aria-label="Чернетка ШІ">
      <p className="adm-row adm-dim" data-ink="accent">
        <Bot size={14} aria-hidden /> {dotted('Чернетка ШІ · клієнт її не бачить', fmtClock(draft.created_at))}
      </p>
      <p className="adm-lines">{draft.text}</p>
      <ErrorNote error={error} />
      <div className="adm-row adm-wrap">
        <Button className="primary" disabled={isBusy} onClick={() => finish('send', () => sendDraft(threadId, draft))}>
          {isRunning(keyOf('send')) ? 'Надсилаю…' : 'Надіслати клієнту'}
        </Button>
        <Button disabled={isBusy} onClick={() => finish('edit', () => onEdit(draft.text))}>
          Змінити
        </Button>
        <Button disabled={isBusy} onClick={() => finish('dismiss', () => dismissDraft(draft.id))}>
          Прибрати
        </Button>
      </div>
    </section>
  )
}

interface Props {
  threadId: number
  client: SupportClientRecord | undefined
  draft: SupportDraft | null | undefined
}

export function ReplyComposer({ threadId, client, draft }: Props) {
  const isMobile = useIsMobile()
  const field = useRef<HTMLTextAreaElement>(null)
  // The thread id is in the key, so an unfinished reply to one client never turns up in the field
  // of another.
  const [text, setText] = useKept(`support-reply:${threadId}`, '')
  const [file, setFile] = useState<File | null>(null)
  const chooser = useFileChooser({ accept: SUPPORT_FILE_TYPES, onFile: setFile })
  // Holds an id and not a flag: the handled draft disappears at once, without waiting for the
  // thread to be read again, and a later draft with another id is still shown.
  const [handledDraft, setHandledDraft] = useState<number>()
  // Unlike the draft card it names no text for other failures, since send reports those itself and
  // passes on only the unanswered ones.
  const { write, isBusy, error } = useWrite({ guard, reread: () => rereadThread(threadId) })

  // Whoever has chosen a conversation types at once.
  useEffect(() => {
    if (!NO_AUTO_KEYBOARD) focusAtEnd(field.current, { preventScroll: true })
  }, [])

  function insert(added: string) {
    // The updater works on what the field holds at that moment, so an insertion adds to the typed
    // text and does not replace it.
    setText((typed) => withInserted(typed, added))
    // After the picker has given the focus back to its button.
    requestAnimationFrame(() => field.current?.focus())
  }
  // Works with the text and file of the render in which sending began. A refusal is shown in an
  // alert and ends normally, so write sees no failure; a request without an answer is thrown on to
  // write, which has the reread.
  async function send() {
    try {
      await sendReply(threadId, text.trim(), file)
    } catch (problem) {
      // It may have arrived all the same: the thread is read again before anybody repeats it.
      if (isUnanswered(problem)) throw problem
      // Returning here skips the clearing below, so after a refusal the text and the file are
      // still there to be sent again.
      return alert(`Не вдалося надіслати: ${errorText(problem, String)}`)
    }
    // The field may have changed while the reply was on its way. The updater compares its present
    // content with the text that was sent, so that words typed meanwhile are not wiped out with
    // it.
    setText((typed) => leftAfterSending(typed, text.trim()))
    // Compared by identity: a file that replaced the sent one in the meantime stays chosen.
    setFile((chosen) => (chosen === file ? null : chosen))
  }

  // The draft's id is the card's key, so a new draft gets a fresh card without the error of the
  // one before. A file alone is enough to send, with no text.
  return (
    <footer>
      {draft && draft.id !== handledDraft && (
        <DraftCard key={draft.id} threadId={threadId} draft={draft} onHandled={setHandledDraft} onEdit={insert} />
      )}
      {file && (
        <p className="adm-row">
          <Paperclip size={13} aria-hidden /> <span className="adm-cut">{file.name}</span>
          <IconButton icon={X} className="adm-plain" title="Прибрати" onClick={() => setFile(null)} />
        </p>
      )}
      <ErrorNote error={error} />
      {chooser.input}
      <Composer
        fieldRef={field}
        label="Повідомлення клієнту"
        placeholder="Повідомлення клієнту…"
        sendTitle="Надіслати (Enter)"
        sendsOnEnter
        maxHeight={140}
        value={text}
        onChange={setText}
        hasContent={Boolean(text.trim() || file)}
        isSending={isBusy}
        onSend={() => write(send, { key: threadId })}
      >
        <IconButton icon={Paperclip} title="Прикріпити фото або документ" disabled={isBusy} onClick={chooser.open} />
        <SupportTemplatePicker text={text} clientName={client?.name} onInsert={insert} />
      </Composer>
      {!isMobile && (
        <p className="adm-dim">
          Enter — надіслати, Shift+Enter — новий рядок. Клієнт побачить відповідь у чаті підтримки
          {client?.telegram_linked && ' і в Telegram'}.
        </p>
      )}
    </footer>
  )
}
