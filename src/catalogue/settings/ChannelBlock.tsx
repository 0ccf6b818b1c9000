import { Button } from '@/ui_kit/Button'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import type { TelegramChannelSettings } from '../storefront'
import { BlockForm, SAVED_MS } from './BlockForm'
import { saveTelegramChannel, TELEGRAM_CHANNEL } from './settingsData'

const NAMES = { channel: 'Telegram-канал' }

export function ChannelBlock({ settings }: { settings: TelegramChannelSettings }) {
  const { has_bot, channel } = settings
  const { form, change, save, isBusy, error, done } = useRecordForm(
    TELEGRAM_CHANNEL,
    { channel: channel ?? '' },
    { names: NAMES, send: saveTelegramChannel, otherwise: 'Помилка', doneMs: SAVED_MS },
  )

  return (
    <BlockForm
      title="Telegram-канал для публікації"
      hint={
        has_bot ? (
          'Бот має бути адміном каналу. Вкажи @username або chat_id.'
        ) : (
          <>
            Спершу підключи Telegram-бота у <ShopCardLink focus="telegram">налаштуваннях ФОПа</ShopCardLink>.
          </>
        )
      }
      error={error}
      success={done !== null && 'Збережено'}
      onSubmit={() => save()}
    >
      <div className="sfs-row">
        <input
          className="kx-input"
          aria-label={NAMES.channel}
          placeholder="@my_shop_channel"
          disabled={!has_bot}
          value={form.channel}
          onChange={({ target }) => change({ channel: target.value })}
        />
        <Button type="submit" isBusy={isBusy} busyLabel="…" disabled={!has_bot}>
          Зберегти
        </Button>
      </div>
    </BlockForm>
  )
}
