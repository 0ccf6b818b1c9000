/*
 * The assistant's input row, which sends a typed question or a file. It keeps no state: the text,
 * the busy flag and both ways of sending come from the shared chat, so the input survives when
 * this row is unmounted.
 */
import { Paperclip, SendHorizontal } from 'lucide-react'
import type { ClipboardEvent, FormEvent } from 'react'
import { FileButton } from '@/ui_kit/FileButton'
import { useAssistant } from '../widget/useAssistant'
import { pastedFile } from './pastedFile'

export function AskBar() {
  const { chat, update } = useAssistant()
  function handleSubmit(event: FormEvent) {
    // Keeps the browser from submitting the form itself, which would reload the page.
    event.preventDefault()
    chat.askAssistant()
  }
  function handlePaste(event: ClipboardEvent) {
    const file = pastedFile(event.clipboardData)
    // Without a file the event goes on untouched, and pasted text lands in the input as usual.
    if (!file) return
    event.preventDefault()
    chat.sendAssistantFile(file)
  }
  // Focusing the input switches to the chat only if there is something in it; otherwise the
  // current view stays.
  return (
    <form className="gb-ask" onSubmit={handleSubmit}>
      <FileButton
        className="gb-icon"
        aria-label="Надіслати файл чи фото"
        title="Фото, PDF, Excel або CSV"
        accept=".jpg,.jpeg,.png,.webp,.gif,.pdf,.xlsx,.csv"
        disabled={chat.isBusy}
        onFile={chat.sendAssistantFile}
      >
        <Paperclip size={16} />
      </FileButton>
      <input
        className="lg-input"
        aria-label="Питання до Блимаша"
        placeholder="Запитати Блимаша…"
        maxLength={800}
        enterKeyHint="send"
        value={chat.input}
        onChange={(event) => chat.setInput(event.target.value)}
        onFocus={() => chat.messages.length > 0 && update({ mode: 'chat' })}
        onPaste={handlePaste}
      />
      <button type="submit" className="kx-send" aria-label="Надіслати" disabled={!chat.input.trim() || chat.isBusy}>
        <SendHorizontal size={16} />
      </button>
    </form>
  )
}
