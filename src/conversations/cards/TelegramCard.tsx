/*
 * Folds three ways of connecting Telegram into one card: the personal account, the business link
 * and the shop's own bot. It works out the card's summary from the shop record and the personal
 * account's status, and leaves each connection's writes to its own child.
 */
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useTelegramPersonal } from './connectionsData'
import { TelegramBusinessLink } from './TelegramBusinessLink'
import { TelegramOwnBot } from './TelegramOwnBot'
import { TelegramPersonalAccount } from './TelegramPersonalAccount'

export function TelegramCard({ shop, onChanged }: ShopCardProps) {
  const isSignedIn = useTelegramPersonal(shop.id).data?.account?.status === 'active'
  // Either personal route is enough for the summary. A shop with just its own bot counts as
  // connected, yet still reads as having no personal chats.
  const hasOwnChats = isSignedIn || Boolean(shop.telegram_business?.enabled)
  const isConnected = hasOwnChats || shop.has_telegram_bot
  const chats = hasOwnChats ? 'Особисті переписки підключено' : 'Особисті переписки не підключено'
  return (
    <ConnectionCard
      brand="telegram"
      title="Telegram"
      subtitle="Ваші переписки з покупцями — у Чатах"
      isConnected={isConnected}
      summary={shop.has_telegram_bot ? `${chats} · бот @${shop.telegram_bot_username || '…'}` : chats}
      expandLabel={isConnected ? 'Змінити' : 'Підключити'}
    >
      <TelegramPersonalAccount shop={shop} />
      <TelegramBusinessLink shop={shop} />
      <TelegramOwnBot shop={shop} onChanged={onChanged} />
    </ConnectionCard>
  )
}
