import { Check, Send, Smartphone } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { pluralForm } from '@/core/format'
import { NOTIFY_BOT_USERNAME } from '@/core/outside'
import { APP_STORE_PAGE } from '@/core/ownPages'
import { canDo } from '@/core/rights'
import { safeAppHref } from '@/core/safeLink'
import { storedUser } from '@/core/session'
import { useBriefState } from '@/core/useBriefState'
import { useIsMobile } from '@/core/useIsMobile'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { CopyField } from '@/ui_kit/CopyField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { useQrPicture } from '@/ui_kit/QrCode'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { AlertChats } from './notify/AlertChats'
import { disconnectChats, useTelegramLink, useTelegramStatus } from './notifyData'
import { ItemIconBox } from './parts/pieces'

const LONGEST_WAIT_MS = 180_000

function telegramLine(chats: number, isJustJoined: boolean, isWaiting: boolean) {
  if (chats > 0 && isJustJoined) return 'Готово — бот уже надіслав підтвердження.'
  if (chats > 0) return `Нові замовлення, повідомлення покупців і підсумок дня приходять від @${NOTIFY_BOT_USERNAME}.`
  if (!canDo('settings')) return 'Підключити може власник акаунта або той, кому відкрито налаштування.'
  return isWaiting
    ? 'Чекаю, поки ви натиснете «Старт» у боті…'
    : 'Натисніть кнопку — відкриється наш бот, там «Старт». Більше нічого вводити не треба.'
}

interface Props {
  mobile?: boolean
}
/** It comes after the switches below it, which are not to move away under the pointer. */
export const NotificationChannels = (props: Props) => (
  // In the narrow dialog the same texts take more lines.
  <ReservedPlace name={props.mobile === undefined ? 'alert_channels:dialog' : 'alert_channels'}>
    <Channels {...props} />
  </ReservedPlace>
)

function Channels({ mobile }: Props) {
  const isWindowNarrow = useIsMobile()
  // How many chats there were when a link was opened.
  const [waitingFrom, setWaitingFrom] = useBriefState<number | null>(null, LONGEST_WAIT_MS)
  const [isJustJoined, setJustJoined] = useState(false)
  const [isAdding, setAdding] = useState(false)
  const { data: status, error: readError, mutate } = useTelegramStatus(waitingFrom !== null)
  const link = useTelegramLink(status !== undefined)
  const { write, isBusy, error } = useWrite()
  const { chats = 0, push_devices = 0 } = status ?? {}

  if (waitingFrom !== null && chats > waitingFrom) {
    setWaitingFrom(null)
    setJustJoined(true)
    setAdding(false)
  }

  if (!status)
    return (
      readError && (
        <ReadProblem tone="negative" onRetry={mutate}>
          Не вдалося дізнатися, куди приходять сповіщення.
        </ReadProblem>
      )
    )

  const botLink = (address: string, label: string, kind?: 'primary') => (
    <ButtonLink
      kind={kind}
      href={safeAppHref(address)}
      target="_blank"
      rel="noopener noreferrer"
      onClick={() => setWaitingFrom(chats)}
    >
      {label}
    </ButtonLink>
  )
  async function disconnect() {
    if (await write(disconnectChats)) setJustJoined(false)
  }
  const qr = link && !(mobile ?? isWindowNarrow) && <BotQr url={link.url} />
  const count = chats > 1 ? ` · ${chats} ${pluralForm(chats, 'чат', 'чати', 'чатів')}` : ''
  return (
    <div className="auto-box auto-channels">
      <h3 className="auto-caption">Куди приходять сповіщення</h3>
      <Channel
        icon={Send}
        isOn={chats > 0}
        title={chats > 0 ? `Telegram підключено${count}` : 'Telegram'}
        line={telegramLine(chats, isJustJoined, waitingFrom !== null)}
      >
        {link && chats === 0 && botLink(link.url, 'Підключити Telegram', 'primary')}
        {link && chats > 0 && (
          <Button aria-expanded={isAdding} onClick={() => setAdding(!isAdding)}>
            Додати ще чат
          </Button>
        )}
      </Channel>
      {chats > 0 && canDo('settings') && <AlertChats status={status} />}
      {chats === 0 && qr}
      {link && chats > 0 && isAdding && (
        <div className="auto-stack">
          <p className="kx-hint">
            Щоб сповіщення отримував і менеджер — надішліть йому це посилання (діє добу). Він натисне «Старт» — і все.
          </p>
          <p className="kx-hint">
            {storedUser()?.is_sub
              ? 'Туди приходитиме те, що видно вам.'
              : 'Туди приходитиме все, і прибуток теж. Щоб менеджер отримував лише те, що йому видно, укажіть потім, що це його чат.'}
          </p>
          <CopyField value={link.url} copyLabel="Копіювати" copiedLabel="Скопійовано" copiedMs={1800} />
          <div className="auto-line">
            {botLink(link.url, 'Ще один мій Telegram')}
            {botLink(link.group_url, 'У робочу групу')}
            <Button kind="ghost" disabled={isBusy} onClick={disconnect}>
              Відключити всі
            </Button>
          </div>
          <ErrorNote error={error} />
          {qr}
        </div>
      )}
      {push_devices > 0 ? (
        <Channel
          icon={Smartphone}
          isOn
          title="Пуші на телефон увімкнено"
          line="Застосунок Kordyx на телефоні — сповіщення приходять навіть із закритим застосунком."
        />
      ) : (
        <Channel
          icon={Smartphone}
          isOn={false}
          title="Пуші на телефон"
          line="Встановіть застосунок Kordyx на iPhone і увійдіть — пуші увімкнуться самі."
        >
          <ButtonLink href={APP_STORE_PAGE} target="_blank" rel="noopener noreferrer">
            App Store
          </ButtonLink>
        </Channel>
      )}
      {chats + push_devices === 0 && (
        <Note tone="warning">
          Зараз сповіщення нікуди не надходять — підключіть Telegram або застосунок, інакше увімкнені перемикачі нічого
          не надішлють.
        </Note>
      )}
    </div>
  )
}

interface ChannelProps {
  icon: typeof Send
  isOn: boolean
  title: string
  line: string
  children?: ReactNode
}
const Channel = ({ icon, isOn, title, line, children }: ChannelProps) => (
  <div className="auto-head auto-channel">
    <ItemIconBox icon={isOn ? Check : icon} isOn={isOn} />
    <div>
      <b>{title}</b>
      <p className="kx-hint">{line}</p>
    </div>
    {children}
  </div>
)

function BotQr({ url }: { url: string }) {
  const picture = useQrPicture(url, 220)
  if (!picture) return null
  return (
    <div className="auto-head auto-qr">
      <img src={picture} width={96} height={96} alt="QR-код для підключення Telegram" />
      <p className="kx-hint">Telegram на телефоні? Наведіть камеру — відкриється бот, натисніть «Старт».</p>
    </div>
  )
}
