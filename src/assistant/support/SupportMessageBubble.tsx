/*
 * Shows one message of the support chat, whether the server lists it or it is still local. Its
 * direction decides the side and the author's name, and its state decides the footer: a time, a
 * note that it is being sent, or an error with a button that hands the message to `onRetry`.
 */
import { Headset, Sparkles } from 'lucide-react'
import { formatMessageTime } from '@/core/time'
import { Bubble } from '@/ui_kit/Bubble'
import { SupportAttachment } from '../SupportAttachment'
import {
  isBotReply,
  isLocal,
  type LocalSupportMessage,
  type ShownSupportMessage,
  withoutBotMark,
} from '../supportMessage'

interface Props {
  message: ShownSupportMessage
  isBusy: boolean
  onRetry: (message: LocalSupportMessage) => void
}

export function SupportMessageBubble({ message, isBusy, onRetry }: Props) {
  // Directions are named from support's side, so the client's own messages are 'in'.
  const isOwn = message.direction !== 'out'
  // Asked only of support's messages: a client who begins a text with 🤖 keeps the sign and isn't
  // shown as the AI.
  const isBot = !isOwn && isBotReply(message.text)
  // A record from the server has no state and counts as 'sent', so its time is shown.
  const state = isLocal(message) ? message.state : 'sent'
  return (
    <div className="support-message" data-own={isOwn || undefined} data-state={state}>
      {!isOwn && (
        <header>
          <i data-bot={isBot || undefined}>{isBot ? <Sparkles size={10} /> : <Headset size={10} />}</i>
          {isBot ? 'Kordyx AI' : 'Підтримка Kordyx'}
        </header>
      )}
      <Bubble author={isOwn ? 'Ви' : null} isOwn={isOwn} text={isBot ? withoutBotMark(message.text) : message.text}>
        <SupportAttachment msg={message} />
      </Bubble>
      <footer>
        {state === 'sent' && formatMessageTime(message.created_at)}
        {state === 'sending' && 'Надсилається…'}
        {isLocal(message) && state === 'failed' && (
          <>
            <span role="alert">Не надіслано</span>
            <button type="button" disabled={isBusy} onClick={() => onRetry(message)}>
              Повторити
            </button>
          </>
        )}
      </footer>
    </div>
  )
}
