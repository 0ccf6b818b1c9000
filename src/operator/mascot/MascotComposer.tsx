import type { Dispatch, SetStateAction } from 'react'
import { isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useIsMobile } from '@/core/useIsMobile'
import { Composer } from '@/ui_kit/Composer'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { PillToggles } from '../consoleParts'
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

  async function send() {
    if (await write(() => sayAsMascot(userId, text.trim(), mode)))
      setSaying((now) => (now.text === text ? { ...now, text: '' } : now))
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
      <Composer
        fieldClass="kx-bm-say"
        label="Від імені Блимаша"
        placeholder={isMobile ? 'Від імені Блимаша…' : PLACEHOLDERS[mode]}
        rows={isMobile ? 1 : 2}
        maxHeight={isMobile ? 120 : undefined}
        maxLength={LONGEST_SAYING}
        sendLabel={isMobile ? undefined : 'Надіслати'}
        value={text}
        onChange={handleText}
        isSending={isBusy}
        onSend={send}
      />
      <ErrorNote error={isOffline(failure) ? 'Немає звʼязку' : error} />
    </footer>
  )
}
