import { isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useIsMobile } from '@/core/useIsMobile'
import { Composer } from '@/ui_kit/Composer'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { PillToggles } from '../consoleParts'
import { LONGEST_SAYING } from '../mascotRecords'
import { sayAsMascot } from './mascotData'

export type SayingMode = 'bubble' | 'chat'
interface Props {
  userId: number
  text: string
  mode: SayingMode
  onText: (text: string) => void
  onMode: (mode: SayingMode) => void
  /** Hears what was sent: more may be typed by then. */
  onSaid: (text: string) => void
}

const PLACEHOLDERS = {
  bubble: 'Повідомлення спливе над Блимашем…',
  chat: 'Зʼявиться в чаті Блимаша, коли клієнт його відкриє…',
}

export function MascotComposer({ userId, text, mode, onText, onMode, onSaid }: Props) {
  const isMobile = useIsMobile()
  const { write, isBusy, error, failure } = useWrite({ otherwise: 'Не вдалося надіслати' })

  async function send() {
    await write(async () => {
      await sayAsMascot(userId, text.trim(), mode)
      onSaid(text)
    })
  }

  return (
    <footer>
      <div className="adm-row">
        {!isMobile && <span className="adm-dim">Від імені Блимаша:</span>}
        <PillToggles<SayingMode>
          options={[
            ['bubble', isMobile ? 'Спливаюче' : 'Спливаюче біля Блимаша'],
            ['chat', 'У чаті Блимаша'],
          ]}
          value={mode}
          onChange={onMode}
        />
      </div>
      <Composer
        fieldClass="kx-bm-say"
        label="Від імені Блимаша"
        placeholder={isMobile ? 'Від імені Блимаша…' : PLACEHOLDERS[mode]}
        rows={isMobile ? 1 : 2}
        maxHeight={isMobile ? 120 : undefined}
        maxLength={LONGEST_SAYING}
        sendLabel={isMobile ? undefined : 'Надіслати'}
        value={text}
        onChange={onText}
        isSending={isBusy}
        onSend={send}
      />
      <ErrorNote error={isOffline(failure) ? 'Немає звʼязку' : error} />
    </footer>
  )
}
