/*
 * Draws one message of a support thread with its author, time and read mark, and lets an operator
 * correct a sent reply in place. The open correction is held by the parent as an id and a text, so
 * a bubble shows the form only while that id is its own. What is typed goes both to that state and
 * to a kept copy under the message's key, from which the edit button starts again. Saving sends
 * the trimmed text, reports it through onCorrected, and then drops the kept copy and closes the
 * form.
 */
import { Bot, Check, CheckCheck, LifeBuoy, Pencil } from 'lucide-react'
import type { Dispatch, KeyboardEvent, SetStateAction } from 'react'
import { SupportAttachment } from '@/assistant/SupportAttachment'
import { isBotReply, type SupportMessageRecord, withoutBotMark } from '@/assistant/supportMessage'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { dropKept, readKept, writeKept } from '@/core/kept'
import { focusAtEnd } from '@/core/selectAtOnce'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Button } from '../consoleParts'
import { fmtClock, userDisplayName } from '../format'
import type { SupportClientRecord } from '../supportThread'
import { OWNER_LABEL_SINCE } from './inbox'
import { correctReply } from './inboxData'

export interface Correction {
  /**
   * The message being corrected. Its text is held as typed, spaces included, and is trimmed only
   * when saved.
   */
  id: number
  text: string
}
export interface Correcting {
  correction: Correction | null
  /**
   * It accepts an updater as well as a value, which leave needs to see which correction is open at
   * that moment.
   */
  setCorrection: Dispatch<SetStateAction<Correction | null>>
}
interface Props extends Correcting {
  message: SupportMessageRecord
  client: SupportClientRecord
  onCorrected: (id: number, text: string) => void
}

/**
 * Shown after a correction that was saved on the site but not in Telegram, and only for a client
 * who has Telegram linked.
 */
const OLD_IN_TELEGRAM =
  'Текст виправлено в чаті на сайті. У Telegram клієнта лишилась стара версія — повідомлення надіслане до появи редагування.'

/** A correction that was begun waits while another message is corrected. */
const keyOf = (id: number) => `support-correction:${id}`

function CorrectionForm({ message: { id }, client, correction, setCorrection, onCorrected }: Props) {
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  const text = correction?.text ?? ''
  // Closes the form only if this message is still the one being corrected. If the save of message
  // 5 ends after the operator has opened message 8, the updater finds id 8 and leaves it open.
  function leave() {
    dropKept(keyOf(id))
    setCorrection((open) => (open?.id === id ? null : open))
  }
  // The order matters: when correctReply throws, nothing after it runs, so the form stays open and
  // the kept text is not lost. The alert comes last because it blocks the page, and by then the
  // bubble has its new text.
  async function save() {
    const { edited_tg } = await correctReply(id, text.trim())
    onCorrected(id, text.trim())
    leave()
    if (!edited_tg && client.telegram_linked) alert(OLD_IN_TELEGRAM)
  }
  // Escape cancels, but not while a save is running: the form then stays until the answer is
  // known.
  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'Escape') return
    event.preventDefault()
    if (!isBusy) leave()
  }
  return (
    <div className="adm-correction">
      <textarea
        ref={focusAtEnd}
        className="lg-input"
        aria-label="Виправити текст"
        readOnly={isBusy}
        value={text}
        onKeyDown={handleKey}
        onChange={({ target }) => {
          // Stored at each change and not on leaving, since opening another message's correction
          // removes this form without calling leave.
          writeKept(keyOf(id), target.value)
          setCorrection({ id, text: target.value })
        }}
      />
      <ErrorNote error={error} />
      <div className="adm-row">
        <Button disabled={isBusy} onClick={leave}>
          Скасувати
        </Button>
        <Button className="primary" disabled={isBusy || !text.trim()} onClick={() => write(save)}>
          {isBusy ? 'Зберігаю…' : 'Зберегти'}
        </Button>
      </div>
    </div>
  )
}

/**
 * An outgoing message is told apart as bot or support by the mark in its text. An incoming one
 * names the staff member when it has an actor. Without an actor it is put down to the owner, but
 * only from OWNER_LABEL_SINCE on; earlier ones get no label.
 */
function Author({ message: { direction, text, actor, created_at }, client }: Props) {
  if (direction === 'out') {
    const [Icon, name] = isBotReply(text) ? [Bot, 'Бот'] : [LifeBuoy, 'Підтримка']
    return (
      <span className="adm-row adm-dim">
        <Icon size={12} aria-hidden /> {name}
      </span>
    )
  }
  if (actor)
    return (
      <span className="adm-dim" data-ink="accent">
        Співробітник · {actor.name}
      </span>
    )
  return created_at >= OWNER_LABEL_SINCE && <span className="adm-dim">Власник · {userDisplayName(client)}</span>
}

/**
 * Only an operator's own reply without an attachment can be edited, and the button is gone while
 * its form is open. It begins with the kept text if there is one, even an empty one, because ??
 * falls back to the message only on null or undefined.
 */
export function MessageBubble(props: Props) {
  const { message, correction, setCorrection } = props
  const { id, direction, text, attachment, created_at, read_at } = message
  const from = direction !== 'out' ? 'client' : isBotReply(text) ? 'bot' : 'operator'
  const isCorrected = correction?.id === id
  return (
    <div className="adm-said" data-from={from}>
      <Author {...props} />
      {isCorrected ? (
        <CorrectionForm {...props} />
      ) : (
        <div className="adm-bubble">
          {from === 'bot' ? withoutBotMark(text) : text}
          <SupportAttachment msg={message} />
        </div>
      )}
      <span className="adm-row adm-dim">
        {from === 'operator' && !attachment && !isCorrected && (
          <button
            type="button"
            className="adm-bare"
            title="Виправити текст"
            onClick={() => setCorrection({ id, text: readKept<string>(keyOf(id)) ?? text })}
          >
            <Pencil size={11} aria-hidden /> редагувати
          </button>
        )}
        {fmtClock(created_at)}
        {from !== 'client' &&
          (read_at ? (
            <span className="adm-row" data-ink="accent">
              <CheckCheck size={13} aria-hidden /> прочитано
            </span>
          ) : (
            <Check size={13} aria-hidden />
          ))}
      </span>
    </div>
  )
}
