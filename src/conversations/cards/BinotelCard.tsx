/*
 * Connects a shop to Binotel with an API key and secret, and once that is done offers the options
 * of the connection and a way to end it. The connected state is read from the shop record and not
 * by a request of its own, so connecting and disconnecting both end with onChanged. ConnectRow
 * gets both pieces of work as functions.
 */
import { BINOTEL_SUPPORT_EMAIL } from '@/core/outside'
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { useCardWrite } from '@/shops/cardWrite'
import { TextField } from '@/ui_kit/Field'
import { BinotelOptions } from './BinotelOptions'
import { ConnectRow, Steps } from './cardParts'
import { connectBinotel, disconnectBinotel } from './connectionsData'

export function BinotelCard({ shop, onChanged }: ShopCardProps) {
  const { texts, field, markSaved } = useCardTexts({ key: '', secret: '' })
  const write = useCardWrite()
  const isConnected = shop.binotel_connected
  // Trimmed once here, so that the button's check and the request see the same values: a secret of
  // two spaces becomes empty and keeps the button disabled.
  const [key, secret] = [texts.key.trim(), texts.secret.trim()]

  async function connect() {
    await connectBinotel(shop.id, key, secret)
    // Reached only once the request has succeeded; a refused pair skips this and onChanged, so the
    // typed keys are not blanked here.
    markSaved({ key: '', secret: '' })
    onChanged()
  }
  return (
    <ConnectionCard
      brand="binotel"
      title="Binotel"
      subtitle="Дзвінки: журнал, запис розмови, хто телефонує"
      isConnected={isConnected}
      summary={isConnected ? 'Підключено' : 'Не налаштовано'}
      expandLabel={isConnected ? 'Змінити' : 'Підключити'}
    >
      {isConnected ? <BinotelOptions shopId={shop.id} /> : <HowTo />}
      <TextField
        {...field('key')}
        label="API Key"
        isMono
        placeholder={isConnected ? 'новий ключ (якщо змінився)' : 'ключ від Binotel'}
      />
      <TextField
        {...field('secret')}
        label="API Secret"
        type="password"
        autoComplete="new-password"
        isMono
        placeholder="секрет від Binotel"
      />
      <ConnectRow
        write={write}
        label={isConnected ? 'Оновити ключі' : 'Підключити'}
        busyLabel="Перевіряю…"
        disabled={!key || !secret}
        connect={connect}
        disconnect={
          isConnected && {
            question: 'Відʼєднати Binotel? Журнал дзвінків перестане оновлюватись.',
            // A failed request skips onChanged and passes its rejection on to the caller.
            work: () => disconnectBinotel(shop.id).then(onChanged),
          }
        }
      />
    </ConnectionCard>
  )
}

const HowTo = () => (
  <Steps>
    <p>
      1. Попросіть у підтримки Binotel ({BINOTEL_SUPPORT_EMAIL}) або вашого менеджера <b>API Key і API Secret</b> для
      CRM.
    </p>
    <p>2. Вставте їх сюди → «Підключити». Kordyx підтягне дзвінки за 30 днів.</p>
    <p>
      3. Скопіюйте адресу, яка зʼявиться, і передайте підтримці Binotel — щоб вхідні дзвінки зʼявлялись у Kordyx одразу.
    </p>
  </Steps>
)
