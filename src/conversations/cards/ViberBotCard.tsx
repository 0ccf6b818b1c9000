/*
 * Shows the connected Viber bot and lets the shop swap its token or disconnect it. The card's
 * summary and name come from the shop prop, while the answer to a reconnect is kept locally and
 * shown as a confirmation. After a successful write onChanged tells the parent.
 */
import { useState } from 'react'
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { useCardWrite } from '@/shops/cardWrite'
import { TextField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import type { ViberBot } from '../connections'
import { ConnectRow } from './cardParts'
import { connectViberBot, disconnectViberBot } from './connectionsData'

/** Only for a shop that has such a bot already. */
export function ViberBotCard({ shop, onChanged }: ShopCardProps) {
  const { texts, field, markSaved } = useCardTexts({ token: '' })
  // Holds the bot from the latest reconnect made here; null until then, which hides the note.
  const [fresh, setFresh] = useState<ViberBot | null>(null)
  const write = useCardWrite()

  async function connect() {
    // Drops the earlier confirmation first. If the new token is refused, the line below throws,
    // and the old success note would otherwise stand beside the error.
    setFresh(null)
    setFresh(await connectViberBot(shop.id, texts.token.trim()))
    // Runs only after a successful connect, so a refused token stays in the field.
    markSaved({ token: '' })
    onChanged()
  }
  return (
    <ConnectionCard
      brand="viber"
      title="Viber-бот"
      subtitle="Інбокс повідомлень від клієнтів"
      isConnected
      summary={`${shop.viber_bot_name || 'Бот'} підключено`}
    >
      <div className="shop-note">
        <p>
          Підключено бот: <b>{shop.viber_bot_name || '—'}</b>
        </p>
        {shop.viber_bot_uri && <code>viber://pa?chatURI={shop.viber_bot_uri}</code>}
      </div>
      {fresh && (
        <Note tone="positive">
          Підключено: <b>{fresh.name}</b>
          {fresh.uri && ` (${fresh.uri})`}
        </Note>
      )}
      <TextField {...field('token')} label="X-Viber-Auth-Token" isMono placeholder="вставити новий токен" />
      <ConnectRow
        write={write}
        label="Перепідключити"
        busyLabel="Підключаю…"
        disabled={!texts.token.trim()}
        connect={connect}
        disconnect={{
          label: "Від'єднати",
          question: "Від'єднати Viber-бота? Нові повідомлення перестануть приходити.",
          // The parent hears of the change only if the disconnect went through.
          work: () => disconnectViberBot(shop.id).then(onChanged),
        }}
      />
    </ConnectionCard>
  )
}
