import { LoaderCircle, Send } from 'lucide-react'
import type { Dispatch, KeyboardEvent, SetStateAction } from 'react'
import { isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useIsMobile } from '@/core/useIsMobile'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Button, PillToggles } from '../consoleParts'
import { LONGEST_SAYING } from '../mascotRecords'
import { sayAsMascot } from './mascotData'

export interface Saying {
  text: string
  mode: 'bubble' | 'chat'
}
interface Props {
  userId: number
  saying: Saying
  setSaying: Dispatch<SetStateAction<Saying>>
  onTyping: () => void
}

const PLACEHOLDERS = {
  bubble: 'Повідомлення спливе над Блимашем…',
  chat: 'Зʼявиться в чаті Блимаша, коли клієнт його відкриє…',
}

export function MascotComposer({ userId, saying: { text, mode }, setSaying, onTyping }: Props) {
  const isMobile = useIsMobile()
  const { write, isBusy, error, failure } = useWrite({ otherwise: 'Не вдалося надіслати' })
  const canSend = !isBusy && text.trim() !== ''

  async function send() {
    if (canSend && (await write(() => sayAsMascot(userId, text.trim(), mode))))
      setSaying((now) => (now.text === text ? { ...now, text: '' } : now))
  }
  function handleKey(event: KeyboardEvent) {
    if (event.key === 'Enter' && (event.ctrlKey || event.metaKey)) send()
  }
  function handleText(typed: string) {
    onTyping()
    setSaying({ text: typed, mode })
  }

  return (
    <footer>
      <div className="adm-row">
        {!isMobile && <span className="adm-dim">Від імені Блимаша:</span>}
        <PillToggles<Saying['mode']>
          options={[
            ['bubble', isMobile ? 'Спливаюче' : 'Спливаюче біля Блимаша'],
            ['chat', 'У чаті Блимаша'],
          ]}
          value={mode}
          onChange={(chosen) => setSaying({ text, mode: chosen })}
        />
      </div>
      <div className="adm-row">
        <textarea
          className="lg-input adm-in kx-bm-say"
          rows={isMobile ? 1 : 2}
          maxLength={LONGEST_SAYING}
          aria-label="Від імені Блимаша"
          placeholder={isMobile ? 'Від імені Блимаша…' : PLACEHOLDERS[mode]}
          value={text}
          onKeyDown={handleKey}
          onChange={({ target }) => handleText(target.value)}
        />
        {isMobile ? (
          <button
            type="button"
            className={`kx-send ${isBusy ? 'busy' : ''}`}
            aria-label="Надіслати"
            disabled={!canSend}
            onClick={send}
          >
            {isBusy ? <LoaderCircle size={16} aria-hidden /> : <Send size={16} aria-hidden />}
          </button>
        ) : (
          <Button className="primary" disabled={!canSend} onClick={send}>
            {isBusy ? '…' : 'Надіслати'}
          </Button>
        )}
      </div>
      <ErrorNote error={isOffline(failure) ? 'Немає звʼязку' : error} />
    </footer>
  )
}
