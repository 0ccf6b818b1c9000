import type { KeyboardEvent } from 'react'
import { pickLang } from '@/core/lang'
import { focusAtEnd } from '@/core/selectAtOnce'
import { useKept } from '@/core/useKept'
import { isSendKey } from '@/ui_kit/Composer'
import { IG_DIRECT_MAX_BYTES, utf8ByteLength } from '../instagram'
import { IgActionButton } from './IgActionButton'

const TEXTS = {
  direct: {
    placeholder: pickLang('Повідомлення в Direct автору коментаря', 'Direct message to the comment author'),
    send: pickLang('Надіслати в Direct', 'Send to Direct'),
  },
  public: {
    placeholder: pickLang('Публічна відповідь під дописом', 'Public reply under the post'),
    send: pickLang('Відповісти', 'Reply'),
  },
}

interface Props {
  commentId: number | string
  mode: keyof typeof TEXTS
  busy: boolean
  onSend: (text: string) => void
  onCancel: () => void
}
export function IgCommentReplyBox({ commentId, mode, busy, onSend, onCancel }: Props) {
  const [typed, setTyped] = useKept(`comment-reply:${commentId}:${mode}`, '')
  const text = typed.trim()
  const bytes = utf8ByteLength(text)
  const isTooLong = mode === 'direct' && bytes > IG_DIRECT_MAX_BYTES
  const canSend = text !== '' && !isTooLong && !busy

  function handleKey(event: KeyboardEvent) {
    if (!isSendKey(event)) return
    event.preventDefault()
    if (canSend) onSend(text)
  }
  return (
    <div className="ig-reply-box" data-too-long={isTooLong || undefined}>
      {mode === 'direct' && (
        <small>
          {pickLang(
            'Instagram дозволяє лише одне повідомлення в Direct на коментар і лише протягом 7 днів. Далі писати можна, коли клієнт відповість.',
            'Instagram allows only one Direct message per comment, within 7 days. After that you can write once the customer replies.',
          )}
        </small>
      )}
      <textarea
        ref={focusAtEnd}
        className="lg-input kx-chat-reply"
        rows={2}
        aria-label={TEXTS[mode].placeholder}
        aria-invalid={isTooLong}
        placeholder={TEXTS[mode].placeholder}
        value={typed}
        readOnly={busy}
        onChange={({ target }) => setTyped(target.value)}
        onKeyDown={handleKey}
      />
      <div className="ig-comment-actions">
        {mode === 'direct' && (
          <output>
            {bytes}/{IG_DIRECT_MAX_BYTES} {pickLang('байт', 'bytes')}
          </output>
        )}
        <IgActionButton disabled={busy} onClick={onCancel}>
          {pickLang('Скасувати', 'Cancel')}
        </IgActionButton>
        <IgActionButton solid disabled={!canSend} onClick={() => onSend(text)}>
          {busy ? pickLang('Надсилаю…', 'Sending…') : TEXTS[mode].send}
        </IgActionButton>
      </div>
    </div>
  )
}
