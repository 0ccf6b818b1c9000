/*
 * Sends words to one account in the mascot's name, either as a pop-up bubble or as a message in
 * the mascot's chat. The draft and the mode are held by the parent, which hears edits through
 * `onText` and `onMode`. A send goes through the guarded write, and `onSaid` tells the parent once
 * the request has succeeded.
 */
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { useIsMobile } from '@/core/useIsMobile'
import { Composer } from '@/ui_kit/Composer'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { PillToggles } from '../consoleParts'
import { LONGEST_SAYING } from '../mascotRecords'
import { rereadTalks, sayAsMascot } from './mascotData'

export type SayingMode = 'bubble' | 'chat'
interface Props {
  userId: number
  text: string
  mode: SayingMode
  onText: (text: string) => void
  onMode: (mode: SayingMode) => void
  /** Hears what was sent, trimmed: more may be typed by then. */
  onSaid: (text: string) => void
}

const PLACEHOLDERS = {
  bubble: 'Повідомлення спливе над Блимашем…',
  chat: 'Зʼявиться в чаті Блимаша, коли клієнт його відкриє…',
}

/** The text waits for its writer: whoever leaves while it is sent, and comes back, would send it twice. */
const guard = writeGuard()

export function MascotComposer({ userId, text, mode, onText, onMode, onSaid }: Props) {
  const isMobile = useIsMobile()
  const { write, isBusy, error } = useWrite({ guard, otherwise: 'Не вдалося надіслати', reread: rereadTalks })

  async function send() {
    const say = async () => {
      // Trimmed once, so that the request and `onSaid` carry the same string: `'  hi '` is sent
      // and reported as `'hi'`.
      const sent = text.trim()
      // If this rejects, `onSaid` isn't reached, so the parent doesn't take failed words for sent
      // ones.
      await sayAsMascot(userId, sent, mode)
      onSaid(sent)
    }
    // The key is the account alone, so a bubble and a chat message to the same account share it.
    await write(say, { key: userId })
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
      <ErrorNote error={error} />
    </footer>
  )
}
