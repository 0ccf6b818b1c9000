/*
 * Connects a shop to E-chat's Viber telephony and lets the current user choose the SIP extension
 * that one-click calls ring first. The telephony status is read for the shop and decides between
 * the setup steps and Line, which holds everything that needs a live connection. Line in turn
 * reads the extensions and saves a choice as soon as it is made. The softphone switch sits there
 * too, and asks for the extension list again after each switch.
 */
import { byStatus } from '@/core/api/failures'
import { useChoice } from '@/core/api/useChoices'
import { formatUtcDateTime } from '@/core/time'
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { useCardWrite } from '@/shops/cardWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField, TextField } from '@/ui_kit/Field'
import { Loaded } from '@/ui_kit/Loaded'
import type { EchatTelephonyStatus } from '../connections'
import {
  ConnectedState,
  ConnectRow,
  EchatBadge,
  EchatBanner,
  EchatSignUp,
  numberOptions,
  Steps,
  summaryOf,
} from './cardParts'
import {
  chooseEchatExtension,
  connectEchatTelephony,
  disconnectEchatTelephony,
  useEchatExtensions,
  useEchatTelephony,
} from './connectionsData'
import { SoftphoneToggle } from './SoftphoneToggle'

export function EchatVoipCard({ shop }: ShopCardProps) {
  const read = useEchatTelephony(shop.id)
  const { texts, field, markSaved } = useCardTexts({ key: '', number: '' })
  const write = useCardWrite()
  const status = read.data
  // Until the status has been read it is undefined and counts as not connected, so the fields and
  // the button start out worded for a first connection.
  const isConnected = Boolean(status?.connected)
  // The operators are || and not ??, because an untouched field is an empty string and must fall
  // through to the stored number. The key has no stored counterpart here, so reconnecting can
  // reuse the number but needs the key typed again.
  const [key, number] = [texts.key.trim(), texts.number.trim() || status?.number || '']

  return (
    <ConnectionCard
      brands={['viber', 'echat']}
      title="Viber-телефонія · E-chat"
      subtitle="Вхідні й вихідні дзвінки з номера Viber: вікно дзвінка з карткою покупця, журнал із записами, «Передзвонити» на пропущені"
      isConnected={isConnected}
      summary={summaryOf(read, isConnected && `Підключено · +${status?.number}`, status?.last_event_at)}
      expandLabel={isConnected ? 'Змінити' : 'Підключити'}
      footer={<EchatBadge />}
      foldNote="Записи розмов E-chat зберігає 30 днів. Пароль SIP-трубки Kordyx не зберігає."
    >
      <EchatBanner>
        Працює на Viber-телефонії E-chat: покупець бачить ваш номер із логотипом і назвою у Viber, а не невідомі цифри.
      </EchatBanner>
      <Loaded read={read}>
        {(known) => (known.connected ? <Line shopId={shop.id} status={known} /> : <HowTo url={known.signup_url} />)}
      </Loaded>
      <TextField
        {...field('key')}
        label="API KEY номера"
        type="password"
        autoComplete="new-password"
        isMono
        placeholder={
          isConnected ? 'новий ключ — лише якщо змінився' : 'з кабінету E-chat → Телефонія → Підключені номери'
        }
      />
      <TextField
        {...field('number')}
        label="Номер Viber-телефонії"
        inputMode="tel"
        placeholder={status?.number || '380XXXXXXXXX'}
      />
      <ConnectRow
        write={write}
        otherwise={byStatus}
        label={isConnected ? 'Перепідключити' : 'Підключити'}
        busyLabel="Підключаю…"
        disabled={!key || !number}
        connect={() => connectEchatTelephony(shop.id, key, number).then(() => markSaved({ key: '' }))}
        disconnect={
          isConnected && {
            question: 'Відʼєднати Viber-телефонію? Нові дзвінки перестануть зʼявлятися в Kordyx, журнал лишиться.',
            // Only the shop id is needed; onChanged is not called, since this card takes its state
            // from the telephony status and not from the shop record.
            work: () => disconnectEchatTelephony(shop.id),
          }
        }
      />
    </ConnectionCard>
  )
}

/**
 * Drawn only for a connected status. Being a component of its own keeps its hooks out of the
 * unconnected card, so the extension list is not read before there is a line to have extensions.
 */
function Line({ shopId, status }: { shopId: number; status: EchatTelephonyStatus }) {
  // mutate is handed to the softphone switch: switching it on may create an extension in E-chat,
  // which a list read earlier would lack.
  const { data: list, error, mutate } = useEchatExtensions(shopId)
  // The value comes from the extension list first, then from the status, then is empty. With 101
  // in the status the field shows 101 while the list is loading, and moves to 102 if the list
  // brings that. Choosing the empty option saves null, and the shop id in the key keeps the
  // choices of two shops apart.
  const own = useChoice(
    `echat-extension:${shopId}`,
    list?.my_ext ?? status.my_ext ?? '',
    (extension) => chooseEchatExtension(shopId, extension || null),
    { otherwise: byStatus },
  )
  // Pairs of value and label: extension 101 named "Office" reads "Office · 101", and one without a
  // name shows just its number. While the list is loading this is empty, which is why
  // numberOptions is also given the current value.
  const listed = (list?.items ?? []).map(
    ({ extension, name }) => [extension, name ? `${name} · ${extension}` : extension] as const,
  )
  return (
    <>
      <ConnectedState title={`Підключено · +${status.number}`}>
        {status.last_event_at
          ? `Остання подія від E-chat: ${formatUtcDateTime(status.last_event_at)}`
          : 'Дзвінків ще не було — подзвоніть на номер Viber з іншого телефону, дзвінок зʼявиться в «Дзвінках».'}
      </ConnectedState>
      {status.last_error && <p className="shop-warning">{status.last_error}</p>}
      <SoftphoneToggle onSwitched={() => void mutate()} />
      <SelectField
        label="Моя SIP-трубка для «дзвінка в один клік»"
        savesAtOnce
        hint="Натискаєте «Подзвонити» біля телефону покупця — E-chat спершу дзвонить на цю трубку (Zoiper має бути відкритий), після відповіді — покупцю. Трубки створюються в кабінеті E-chat: окрема на кожного менеджера чи пристрій."
        options={numberOptions('— не обрано —', listed, own.value)}
        value={own.value}
        onChange={own.choose}
      />
      <ErrorNote error={own.error} />
      <ErrorNote error={!list && error} isStill />
    </>
  )
}

/**
 * The written steps begin at 2 because the sign-up line takes the first place. The link may be
 * missing from the status, hence the optional url.
 */
const HowTo = ({ url }: { url?: string }) => (
  <Steps>
    <EchatSignUp url={url}>
      {' '}
      за цим посиланням (оплата телефонії — напряму E-chat; зараз бета, безкоштовно).
    </EchatSignUp>
    <p>2. У кабінеті E-chat: «Телефонія» → «Підключити номер Viber-телефонії» → відскануйте QR у Viber на телефоні.</p>
    <p>
      3. Встановіть Zoiper на компʼютер чи телефон і введіть дані SIP-трубки з кабінету E-chat — через неї ви приймаєте
      й робите дзвінки.
    </p>
    <p>
      4. Скопіюйте API KEY номера («Підключені номери») і вставте нижче разом з номером. Події дзвінків Kordyx налаштує
      в E-chat сам.
    </p>
  </Steps>
)
