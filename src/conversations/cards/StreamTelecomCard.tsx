/*
 * Connects a shop to Stream Telecom and keeps the user's own internal line, from which one-click
 * calls start. The status read for the shop decides between the setup steps and Line, which shows
 * the last event, the last error and the address for events. The connection and the own line are
 * two separate forms with separate saves, though one write object serves both. The texts of both
 * live in the card itself, and Line only receives the ready field and button as children.
 */
import type { ReactNode } from 'react'
import { byStatus } from '@/core/api/failures'
import { STREAM_SUPPORT_EMAIL } from '@/core/outside'
import { formatUtcDateTime } from '@/core/time'
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { ActionButton, pressMainButton, useCardWrite } from '@/shops/cardWrite'
import { CopyField } from '@/ui_kit/CopyField'
import { TextField } from '@/ui_kit/Field'
import { Loaded } from '@/ui_kit/Loaded'
import type { StreamTelecomStatus } from '../connections'
import { COPIED_MS, ConnectedState, ConnectRow, Steps, summaryOf } from './cardParts'
import { connectStreamTelecom, disconnectStreamTelecom, saveStreamLine, useStreamTelecom } from './connectionsData'

/**
 * The company number is optional when connecting, so a connected account may have none to show.
 */
const stateOf = ({ number }: StreamTelecomStatus) => (number ? `Підключено · +${number}` : 'Підключено')
/**
 * An address given by the status wins; the built-in one is used only when the status has null or
 * nothing there.
 */
const supportOf = ({ support_email }: StreamTelecomStatus) => support_email ?? STREAM_SUPPORT_EMAIL

export function StreamTelecomCard({ shop }: ShopCardProps) {
  const read = useStreamTelecom(shop.id)
  // The stored number is not filled in but only shown as a placeholder, and a successful save
  // marks both fields as empty again. Whatever stands here is therefore meant as a change.
  const { texts, field, markSaved } = useCardTexts({ key: '', number: '' })
  // Shared by the line's button and the connect row; the action name "line" tells the button's run
  // apart from the others.
  const write = useCardWrite()
  const status = read.data
  // False while the status is still loading, so a key is required until the connection is known.
  const isConnected = Boolean(status?.connected)
  // Blank fields are sent as null. When connected, a number alone is enough: an empty key with a
  // typed number sends null and that number. Before the first connection the same input leaves the
  // button disabled, because a key is needed then.
  const [key, number] = [texts.key.trim() || null, texts.number.trim() || null]
  // Kept here, since folding the card takes its body away.
  const own = useCardTexts({ line: status?.my_ext ?? '' })
  // An emptied line is saved as null, which makes clearing the field a valid change. A failed
  // request skips markSaved, so the text still counts as unsaved and the button can be pressed
  // again.
  const saveLine = () => saveStreamLine(shop.id, own.texts.line.trim() || null).then(() => own.markSaved())

  return (
    <ConnectionCard
      brand="streamtele"
      title="Stream Telecom"
      subtitle="Вхідні й вихідні дзвінки віртуальної АТС Stream: вікно дзвінка з карткою покупця, журнал із записами, «Передзвонити» на пропущені"
      isConnected={isConnected}
      summary={summaryOf(read, status?.connected ? stateOf(status) : false, status?.last_event_at)}
      expandLabel={isConnected ? 'Змінити' : 'Підключити'}
      foldNote="Оплата телефонії — напряму Stream Telecom. Ключ Kordyx зберігає зашифрованим і нікому не показує."
    >
      <Loaded read={read}>
        {(known) =>
          known.connected ? (
            <Line status={known}>
              <TextField
                {...own.field('line')}
                label="Моя внутрішня лінія для «дзвінка в один клік»"
                inputMode="numeric"
                placeholder="наприклад 80044XXXXXX"
                data-replaced
              />
              <ActionButton
                write={write}
                action="line"
                label="Зберегти"
                disabled={!own.isUnsaved}
                onPress={() => write.run('line', saveLine, byStatus)}
              />
            </Line>
          ) : (
            <HowTo support={supportOf(known)} />
          )
        }
      </Loaded>
      <TextField
        {...field('key')}
        label="API-ключ Stream Telecom"
        type="password"
        autoComplete="new-password"
        isMono
        placeholder={isConnected ? 'новий ключ — лише якщо змінився' : 'з кабінету Stream Telecom'}
      />
      <TextField
        {...field('number')}
        label="Номер компанії (необовʼязково)"
        inputMode="tel"
        placeholder={status?.number || '380XXXXXXXXX'}
      />
      <ConnectRow
        write={write}
        otherwise={byStatus}
        label={isConnected ? 'Зберегти' : 'Підключити'}
        busyLabel="Зберігаю…"
        disabled={!key && !(isConnected && number)}
        connect={() => connectStreamTelecom(shop.id, key, number).then(() => markSaved({ key: '', number: '' }))}
        disconnect={
          isConnected && {
            question: 'Відʼєднати Stream Telecom? Нові дзвінки перестануть зʼявлятися в Kordyx, журнал лишиться.',
            // As with connecting, onChanged is not involved: what this card shows comes from the
            // Stream status and not from the shop record.
            work: () => disconnectStreamTelecom(shop.id),
          }
        }
      />
    </ConnectionCard>
  )
}

/** `children`: the field of the own line, and what saves it. */
function Line({ status, children }: { status: StreamTelecomStatus; children: ReactNode }) {
  // Without any event yet, the text asks the user to send the address below to support and make a
  // test call. The error and the address are each drawn only when the status has them,
  // independently of each other. The wrapper around the children must hold both the field and its
  // button, since it handles the keys pressed inside it.
  return (
    <>
      <ConnectedState title={stateOf(status)}>
        {status.last_event_at
          ? `Остання подія від Stream: ${formatUtcDateTime(status.last_event_at)}`
          : `Подій ще не було — надішліть адресу нижче на ${supportOf(status)} і подзвоніть на номер компанії з іншого телефону.`}
      </ConnectedState>
      {status.last_error && <p className="shop-warning">{status.last_error}</p>}
      {status.webhook_url && (
        <CopyField
          label="Адреса для подій (надішліть підтримці Stream)"
          value={status.webhook_url}
          copiedMs={COPIED_MS}
        />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears what bubbles up from the field */}
      <div className="shop-key" data-fields onKeyDown={pressMainButton}>
        {children}
      </div>
      <p className="shop-hint">
        Натискаєте «Подзвонити» біля телефону покупця — Stream спершу дзвонить на вашу лінію (софтфон чи IP-телефон),
        після відповіді — покупцю. Лінію видно в кабінеті Stream; у кожного менеджера своя.
      </p>
    </>
  )
}

/**
 * The caller resolves the support address with supportOf, so this step and the hint in Line name
 * the same one.
 */
const HowTo = ({ support }: { support: string }) => (
  <Steps>
    <p>1. У кабінеті Stream Telecom створіть API-ключ і скопіюйте його.</p>
    <p>2. Вставте ключ нижче (номер компанії — за бажанням) і натисніть «Підключити».</p>
    <p>
      3. Скопіюйте адресу для подій, що зʼявиться тут, і надішліть її на {support} з проханням увімкнути інтеграцію
      (події дзвінків і «липкість») на цю адресу.
    </p>
    <p>4. Вкажіть свою внутрішню лінію — з неї працює кнопка «Подзвонити».</p>
  </Steps>
)
