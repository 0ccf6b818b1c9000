/*
 * Shows the support conversation on a full screen, with a composer and a file button below it. The
 * hook supplies the listed messages and the unlisted ones, which are joined into one list and
 * drawn one by one. Typed text and picked files both leave through handleSend. A message that
 * failed stays in view with a button that hands it back to the hook's retry.
 */
import { Headset, Paperclip, Sparkles } from 'lucide-react'
import { SupportAttachment } from '@/assistant/SupportAttachment'
import {
  isBotReply,
  isLocal,
  type LocalSupportMessage,
  type ShownSupportMessage,
  SUPPORT_FILE_MB,
  withoutBotMark,
} from '@/assistant/supportMessage'
import { useSupportConversation } from '@/assistant/useSupportConversation'
import { useKept } from '@/core/useKept'
import { Bubble, BubbleNote } from '@/ui_kit/Bubble'
import { Composer } from '@/ui_kit/Composer'
import { FileButton } from '@/ui_kit/FileButton'
import { Waiting } from '../controls'
import { formatChatTime } from '../format'
import { haptic } from '../native'
import { BackButton, FullScreen } from '../screen_kit/FullScreen'
import { MessageList } from '../screen_kit/MessageList'
import { Caption, tap } from '../screen_kit/pieces'
import '../screen_kit/conversation.css'

/**
 * In bytes, as File.size is: a limit of 20 would give 20,971,520.
 */
const LARGEST_FILE = SUPPORT_FILE_MB * 1024 * 1024

export function MobileSupportChat({ onClose }: { onClose: () => void }) {
  const { listed, error, retryRead, unlisted, isBusy, send, retry } = useSupportConversation()
  const [text, setText] = useKept('support-message', '')
  // Unlisted messages come last and are shown even before the list has been read, below the
  // waiting note.
  const messages = [...(listed ?? []), ...unlisted]

  // The file button passes a file, the composer none. The composer's onSend wraps the call, so
  // nothing it might pass can be taken for a file.
  function handleSend(file?: File) {
    // Refused before anything is sent or emptied, so the typed text stays. A file of exactly the
    // limit still passes.
    if (file && file.size > LARGEST_FILE) return alert('Файл завеликий (макс 20 МБ)')
    haptic()
    // Text that stands in the field goes along with a picked file. The send is not awaited: the
    // field is emptied at once.
    send(text.trim(), file)
    setText('')
  }

  return (
    <FullScreen label="Підтримка Kordyx" onClose={onClose} closesBySwipe className="pw-conversation">
      <header className="pw-screen-bar">
        <BackButton onClick={onClose} />
        <span className="pw-sender-badge" data-ink="green">
          <Headset size={20} />
        </span>
        <Caption title="Підтримка Kordyx">Зазвичай відповідаємо за кілька хвилин</Caption>
      </header>
      <MessageList count={messages.length}>
        {!listed && (
          <BubbleNote>
            <Waiting error={error} onRetry={retryRead} />
          </BubbleNote>
        )}
        {listed && messages.length === 0 && (
          <BubbleNote>Питання по роботі застосунку? Пиши сюди — відповість команда Kordyx.</BubbleNote>
        )}
        {messages.map((message) => (
          <SupportMessage key={message.id} message={message} onRetry={isBusy ? undefined : retry} />
        ))}
      </MessageList>
      <footer className="pw-screen-foot">
        <Composer
          label="Питання до підтримки"
          placeholder="Питання до підтримки…"
          maxHeight={100}
          value={text}
          isSending={isBusy}
          onChange={setText}
          onSend={() => handleSend()}
        >
          <FileButton
            className="ph-round"
            title="Прикріпити файл"
            aria-label="Прикріпити файл"
            accept="image/*,.pdf,.doc,.docx"
            disabled={isBusy}
            onFile={handleSend}
          >
            <Paperclip size={17} />
          </FileButton>
        </Composer>
      </footer>
    </FullScreen>
  )
}

function SupportMessage({
  message,
  onRetry,
}: {
  message: ShownSupportMessage
  /**
   * Absent while the conversation is busy, which disables the retry button instead of hiding it.
   */
  onRetry?: (message: LocalSupportMessage) => void
}) {
  // The direction is seen from the support's side: what comes in there is what the user wrote
  // here.
  const isOwn = message.direction === 'in'
  // Own messages are ruled out first, so a user's text that happens to carry the bot's mark is
  // neither badged as the bot's nor stripped of it.
  const isBot = !isOwn && isBotReply(message.text)
  // Null for listed messages and for local ones already sent, which then show their time. Of the
  // rest, a failed one offers the retry and any other state reads as being sent.
  const unsent = isLocal(message) && message.state !== 'sent' ? message : null
  return (
    <div className="pw-message" data-own={isOwn || undefined} data-unsent={unsent ? true : undefined}>
      {!isOwn && (
        <small>
          <span className="pw-sender-badge" data-ink={isBot ? 'accent' : 'green'}>
            {isBot ? <Sparkles size={11} /> : <Headset size={11} />}
          </span>
          {isBot ? 'Kordyx AI' : 'Підтримка Kordyx'}
        </small>
      )}
      <Bubble author={isOwn ? 'Ви' : null} isOwn={isOwn} text={isBot ? withoutBotMark(message.text) : message.text}>
        <SupportAttachment msg={message} />
      </Bubble>
      {unsent?.state === 'failed' ? (
        <small data-ink="red">
          Не надіслано ·
          <button type="button" disabled={!onRetry} onClick={tap(() => onRetry?.(unsent))}>
            Повторити
          </button>
        </small>
      ) : (
        <small>{unsent ? 'Надсилається…' : formatChatTime(message.created_at)}</small>
      )}
    </div>
  )
}
