import type { ReactNode } from 'react'
import { pickLang } from '@/core/lang'
import type { ShopCardProps } from '@/shops/cards'
import { useCardWrite } from '@/shops/cardWrite'
import { ConnectedBadge } from '@/ui_kit/ConnectedBadge'
import { IntegrationCard } from '@/ui_kit/IntegrationCard'
import { InstagramReconnectBanner, OPENING_INSTAGRAM } from '../InstagramReconnect'
import { ACCESS_LOST } from '../instagram'
import { startInstagramOAuth } from '../instagramData'
import { ConnectRow } from './cardParts'
import { disconnectInstagram, disconnectOlx, startOlxOAuth } from './connectionsData'

interface Props {
  brand: 'olx' | 'instagram'
  title: string
  subtitle: string
  isWorking: boolean
  children: ReactNode
}
/** A connection without a key: the seller allows it on the other party's page. */
const ConsentCard = ({ isWorking, children, ...head }: Props) => (
  <IntegrationCard {...head} collapsed={false} status={isWorking && <ConnectedBadge />}>
    <div className="shop-card-body">{children}</div>
  </IntegrationCard>
)

export function OlxCard({ shop, onChanged }: ShopCardProps) {
  const write = useCardWrite()
  return (
    <ConsentCard brand="olx" title="OLX" subtitle="Ліди та повідомлення з OLX-чатів" isWorking={shop.has_olx}>
      {shop.has_olx ? (
        <p className="shop-note">
          OLX-акаунт підключено. Повідомлення з чатів оголошень підтягуються у вкладку <b>Чати</b> (маркер OLX).
        </p>
      ) : (
        <p className="shop-note">
          Натисни «Підключити OLX» → авторизуйся на OLX → дозволь доступ. Після цього повідомлення покупців з твоїх
          оголошень зʼявляться в інбоксі.
        </p>
      )}
      <ConnectRow
        write={write}
        label={shop.has_olx ? 'Перепідключити' : 'Підключити OLX'}
        busyLabel="Відкриваю OLX…"
        connect={() => startOlxOAuth(shop.id)}
        disconnect={shop.has_olx && { question: 'Відʼєднати OLX?', work: () => disconnectOlx(shop.id).then(onChanged) }}
      />
    </ConsentCard>
  )
}

export function InstagramCard({ shop, onChanged }: ShopCardProps) {
  const write = useCardWrite()
  const isLost = shop.has_ig && shop.ig_status === ACCESS_LOST
  return (
    <ConsentCard
      brand="instagram"
      title="Instagram"
      subtitle={pickLang('Direct у Чатах', 'Direct messages in Chats')}
      isWorking={shop.has_ig && !isLost}
    >
      {isLost && <InstagramReconnectBanner shopId={shop.id} username={shop.ig_username} />}
      {shop.has_ig ? (
        <p className="shop-note">
          {pickLang('Підключено: ', 'Connected: ')}
          <b>@{shop.ig_username || 'instagram'}</b>
          {pickLang('. Директ-повідомлення', '. Direct messages')}
          {shop.ig_comments_ok && pickLang(' й коментарі', ' and comments')}
          {pickLang(' підтягуватимуться в ', ' appear in ')}
          <b>{pickLang('Чати', 'Chats')}</b>
          {pickLang(', відповідати можна звідти.', ', and you reply from there.')}
        </p>
      ) : (
        <p className="shop-note">
          {pickLang('Потрібен Instagram ', 'Requires an Instagram ')}
          <b>{pickLang('Professional/Business', 'Professional (Business or Creator)')}</b>
          {pickLang(
            '. Натисни «Підключити» → авторизуйся в Instagram → дозволь доступ.',
            ' account. Click “Connect Instagram” → log in to Instagram → allow access.',
          )}
        </p>
      )}
      <ConnectRow
        write={write}
        label={
          shop.has_ig ? pickLang('Перепідключити', 'Reconnect') : pickLang('Підключити Instagram', 'Connect Instagram')
        }
        busyLabel={OPENING_INSTAGRAM}
        connect={() => startInstagramOAuth(shop.id)}
        disconnect={
          shop.has_ig && {
            label: pickLang('Відʼєднати', 'Disconnect'),
            // What Instagram has given is deleted with its consent, as the page on data deletion says.
            question: pickLang(
              'Відʼєднати Instagram?\nПереписки Direct і коментарі зникнуть із Чатів назавжди.',
              'Disconnect Instagram?\nIts Direct messages and comments will be gone from Chats for good.',
            ),
            work: () => disconnectInstagram(shop.id).then(onChanged),
          }
        }
      />
    </ConsentCard>
  )
}
