import { useWrite } from '@/core/api/useWrite'
import { useKeptChanges } from '@/core/useKeptChanges'
import { Button } from '@/ui_kit/Button'
import { overLatest } from '@/ui_kit/ownChanges'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import type { TelegramChannelSettings } from '../storefront'
import { BlockForm, SAVED_MS } from './BlockForm'
import { readTelegramChannel, saveTelegramChannel } from './settingsData'

const NAMES = { channel: 'Telegram-канал' }
const fieldsOf = ({ channel }: TelegramChannelSettings) => ({ channel: channel ?? '' })

export function ChannelBlock({ settings }: { settings: TelegramChannelSettings }) {
  const { has_bot } = settings
  const { form, opened, change, drop } = useKeptChanges('storefront-channel', fieldsOf(settings))
  const { write, isBusy, error, done } = useWrite({ otherwise: 'Помилка', doneMs: SAVED_MS })

  const handleSubmit = () =>
    write(async () => {
      const read = async () => fieldsOf(await readTelegramChannel())
      const { whole } = await overLatest({ opened, typed: form, read, names: NAMES })
      await saveTelegramChannel(whole.channel)
      drop()
    })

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
      onSubmit={handleSubmit}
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
