import { useWrite } from '@/core/api/useWrite'
import { useKept } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import type { TelegramChannelSettings } from '../storefront'
import { BlockForm, SAVED_MS } from './BlockForm'
import { saveTelegramChannel } from './settingsData'

export function ChannelBlock({ settings: { channel, has_bot } }: { settings: TelegramChannelSettings }) {
  const [text, setText, dropText] = useKept('storefront-channel', channel ?? '')
  const { write, isBusy, error, done } = useWrite({ otherwise: 'Помилка', doneMs: SAVED_MS })

  const handleSubmit = () =>
    write(async () => {
      await saveTelegramChannel(text)
      dropText(text)
    })

  return (
    <BlockForm
      title="Telegram-канал для публікації"
      hint={
        has_bot
          ? 'Бот має бути адміном каналу. Вкажи @username або chat_id.'
          : 'Спершу підключи Telegram-бота у налаштуваннях ФОПа.'
      }
      error={error}
      success={done !== null && 'Збережено'}
      onSubmit={handleSubmit}
    >
      <div className="sfs-row">
        <input
          className="kx-input"
          aria-label="Telegram-канал"
          placeholder="@my_shop_channel"
          disabled={!has_bot}
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
        <Button type="submit" isBusy={isBusy} busyLabel="…" disabled={!has_bot}>
          Зберегти
        </Button>
      </div>
    </BlockForm>
  )
}
