/*
 * Connects a Viber number, WhatsApp or TikTok through E-chat with one shared card. The three
 * exported cards differ only in the channel they pass, which picks the texts, the account to read
 * and the name of its identifier. The account that useEchatAccount returns decides whether the
 * card counts as connected, so the wrappers need only the shop id and leave onChanged aside. What
 * is typed is combined with that account before it is sent.
 */
import { byStatus } from '@/core/api/failures'
import { formatUtcDateTime } from '@/core/time'
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { useCardWrite } from '@/shops/cardWrite'
import { CopyField } from '@/ui_kit/CopyField'
import { TextField } from '@/ui_kit/Field'
import { Loaded } from '@/ui_kit/Loaded'
import type { EchatChannel } from '../connections'
import {
  COPIED_MS,
  ConnectedState,
  ConnectRow,
  EchatBadge,
  EchatBanner,
  EchatSignUp,
  Steps,
  summaryOf,
} from './cardParts'
import { connectEchatChannel, disconnectEchatChannel, useEchatAccount } from './connectionsData'
import { ECHAT_TEXTS } from './echatTexts'

export const ViberNumberCard = ({ shop }: ShopCardProps) => <EchatChannelCard channel="viber-number" shopId={shop.id} />
export const WhatsAppCard = ({ shop }: ShopCardProps) => <EchatChannelCard channel="whatsapp-number" shopId={shop.id} />
export const TikTokCard = ({ shop }: ShopCardProps) => <EchatChannelCard channel="tiktok" shopId={shop.id} />

function EchatChannelCard({ channel, shopId }: { channel: EchatChannel; shopId: number }) {
  const words = ECHAT_TEXTS[channel]
  const read = useEchatAccount(channel, shopId)
  const { texts, field, markSaved } = useCardTexts({ key: '', id: '' })
  const write = useCardWrite()

  const account = read.data?.account
  // An account may exist without being active; it then counts as not connected, though its stored
  // id and error are still used below.
  const isConnected = account?.status === 'active'
  const isTikTok = channel === 'tiktok'
  // The same property name reads the stored identifier and labels it in the request, so both sides
  // must change together.
  const idName = isTikTok ? 'tiktok_user_id' : 'number'
  const storedId = account?.[idName] ?? ''
  // An empty id field stands for the stored id, so reconnecting needs no retyping. The key has no
  // such fallback: it stays empty here and becomes null in connect.
  const [key, id] = [texts.key.trim(), texts.id.trim() || storedId]
  // The plus sign is for display only and is not part of the id that is sent. Without an account
  // this would be a bare "+", so both uses check isConnected first.
  const who = `Підключено · ${isTikTok ? (account?.username ? `@${account.username}` : 'акаунт') : `+${storedId}`}`
  // An active Viber number hides its account error; the other two channels show theirs even while
  // connected, and an inactive account shows it on every channel.
  const problem = !(isConnected && channel === 'viber-number') && account?.error

  async function connect() {
    // An active connection lets the button be pressed with no key typed. The request then carries
    // null, which matches the field's promise that an empty key changes nothing.
    await connectEchatChannel(channel, shopId, { api_key: key || null, [idName]: id })
    markSaved({ key: '' })
  }
  async function disconnect() {
    const { warning } = await disconnectEchatChannel(channel, shopId)
    // A warning comes with an answered request, so throwing undoes nothing; it only lets the text
    // travel the same way as a failure.
    if (warning) throw new Error(warning)
  }

  return (
    <ConnectionCard
      brands={[words.brand, 'echat']}
      title={words.title}
      subtitle={words.subtitle}
      isConnected={isConnected}
      summary={summaryOf(read, isConnected && who, account?.last_event_at)}
      expandLabel={isConnected ? 'Змінити' : 'Підключити'}
      footer={<EchatBadge />}
      foldNote={words.note}
    >
      <EchatBanner>{words.banner}</EchatBanner>
      <Steps>
        <EchatSignUp url={read.data?.signup_url}>{words.price}</EchatSignUp>
        {words.steps.map((step) => (
          <p key={step}>{step}</p>
        ))}
      </Steps>
      <Loaded read={read}>
        {() =>
          isConnected && (
            <ConnectedState title={who}>
              {account.last_event_at
                ? `Остання подія від E-chat: ${formatUtcDateTime(account.last_event_at)}`
                : words.noEvents}
              {account.webhook_url && (
                <CopyField
                  label="Адреса для подій (вставте в кабінеті E-chat):"
                  value={account.webhook_url}
                  copiedMs={COPIED_MS}
                />
              )}
            </ConnectedState>
          )
        }
      </Loaded>
      {problem && <p className="shop-warning">{problem}</p>}
      <TextField
        {...field('key')}
        label={words.keyLabel}
        type="password"
        autoComplete="new-password"
        isMono
        placeholder={isConnected ? 'залиште порожнім, щоб не змінювати' : 'з кабінету E-chat'}
      />
      <TextField
        {...field('id')}
        label={words.idLabel}
        isMono={isTikTok}
        inputMode={isTikTok ? undefined : 'tel'}
        placeholder={storedId || (isTikTok ? 'з кабінету E-chat, на кшталт 7291840056…' : '380XXXXXXXXX')}
      />
      <ConnectRow
        write={write}
        otherwise={byStatus}
        label={isConnected ? 'Перепідключити' : 'Підключити'}
        busyLabel="Підключаю…"
        disabled={!isConnected && !(key && id)}
        connect={connect}
        disconnect={isConnected && { question: words.question, work: disconnect }}
      />
    </ConnectionCard>
  )
}
