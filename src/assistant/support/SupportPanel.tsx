/*
 * Shows the support chat as a dialog, with the messages, a composer that also takes files, and a
 * way to order a call. The draft and the outgoing messages belong to the caller and come in as
 * props, so closing the panel doesn't discard them here. What is written goes through handleSend
 * to `outgoing.send`, and comes back in `outgoing.unlisted` to be drawn below the server's list.
 */
import { LifeBuoy, Paperclip, Phone, X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { sendEvent } from '@/core/events'
import { focusAtEnd } from '@/core/selectAtOnce'
import { NO_AUTO_KEYBOARD, useIsMobile } from '@/core/useIsMobile'
import { BubbleList } from '@/ui_kit/Bubble'
import { Composer } from '@/ui_kit/Composer'
import { FileButton } from '@/ui_kit/FileButton'
import { addLayer, holdBodyClass } from '@/ui_kit/layers'
import { ScribbleTitle } from '@/ui_kit/ScribbleTitle'
import { useModalHistory } from '@/ui_kit/useModalHistory'
import { SUPPORT_FILE_MB, SUPPORT_FILE_TYPES, type SupportMessageRecord } from '../supportMessage'
import { SupportMessageBubble } from './SupportMessageBubble'
import type { useOutgoing } from './useOutgoing'

interface Props {
  listed: readonly SupportMessageRecord[]
  /**
   * The result of a useOutgoing call made by the owner. Calling the hook here instead would tie it
   * to the panel's life.
   */
  outgoing: ReturnType<typeof useOutgoing>
  text: string
  onText: (text: string) => void
  onClose: () => void
}

export function SupportPanel({ listed, outgoing, text, onText, onClose }: Props) {
  const panel = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLTextAreaElement>(null)
  // The layer below is added once, on mount, and would keep the first onClose for good. Through
  // this ref, set on each render, it calls the current one.
  const close = useRef(onClose)
  close.current = onClose
  useModalHistory(useIsMobile(), onClose)
  // The arrow returns what holdBodyClass gives, and React runs that as the cleanup on unmount.
  // Braces without a `return` would lose it; the effect below returns its layer's cleanup
  // likewise.
  useEffect(() => holdBodyClass('kx-support-open'), [])
  useEffect(() => {
    if (!panel.current) return
    if (!NO_AUTO_KEYBOARD) focusAtEnd(field.current)
    return addLayer({ element: panel.current, onClose: () => close.current(), isPopover: false, holdsFocus: false })
  }, [])

  // Serves both the composer, which gives no file, and the file button, which does. A file takes
  // the draft along as its text, which may be empty.
  function handleSend(file?: File) {
    // The limit is 20 × 1024 × 1024 = 20,971,520 bytes, and a file of exactly that size passes. A
    // larger one stops here with the draft still in place. The alert has its own 20 written in, to
    // be changed together with SUPPORT_FILE_MB.
    if (file && file.size > SUPPORT_FILE_MB * 1024 * 1024) return alert('Файл завеликий (макс 20 МБ)')
    outgoing.send(text.trim(), file)
    // Cleared without waiting for delivery: the local message holds the text, and a retry takes it
    // from there.
    onText('')
  }
  function handleCallback() {
    onClose()
    sendEvent('open-settings', { section: 'callback' })
  }

  // Local messages come last whatever their time, so a failed one stays below newer ones from the
  // server. Their keys can't clash, as local ids start with 'tmp' and the server's are numbers.
  const messages = [...listed, ...outgoing.unlisted]
  const hasMessages = messages.length > 0
  return (
    <div ref={panel} className="support-panel" role="dialog" aria-label="Підтримка" data-support-panel="1">
      <header>
        <LifeBuoy size={17} aria-hidden />
        <h2>Підтримка</h2>
        <button type="button" className="lg-close" aria-label="Закрити" onClick={onClose}>
          <X size={15} />
        </button>
      </header>
      <ScribbleTitle
        title="Чекаємо ваші ідеї"
        subtitle="питання чи ідея — відповімо тут"
        height={hasMessages ? 78 : 104}
        fontSize={hasMessages ? 17 : 20}
      />
      {hasMessages && (
        <BubbleList label="Листування з підтримкою">
          {messages.map((message) => (
            <SupportMessageBubble
              key={message.id}
              message={message}
              isBusy={outgoing.isBusy}
              onRetry={outgoing.retry}
            />
          ))}
        </BubbleList>
      )}
      <Composer
        label="Повідомлення"
        placeholder="Повідомлення…"
        sendTitle="Надіслати (Enter)"
        sendsOnEnter
        maxHeight={110}
        fieldRef={field}
        value={text}
        onChange={onText}
        isSending={outgoing.isBusy}
        onSend={() => handleSend()}
      >
        <FileButton
          className="kx-icon-btn"
          title="Прикріпити фото або документ"
          aria-label="Прикріпити фото або документ"
          accept={SUPPORT_FILE_TYPES}
          disabled={outgoing.isBusy}
          onFile={handleSend}
        >
          <Paperclip size={16} />
        </FileButton>
      </Composer>
      <button type="button" className="support-callback" onClick={handleCallback}>
        <Phone size={12} aria-hidden /> Зручніше голосом? Замовити дзвінок
      </button>
    </div>
  )
}
