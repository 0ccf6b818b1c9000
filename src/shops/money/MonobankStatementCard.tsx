import { KeyRound } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { CABINETS, shownAddress } from '@/core/outside'
import { canSeeBank } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, DisconnectButton, useCardWrite } from '../cardWrite'
import { connectMonobank, disconnectMonobank } from '../shopsData'

const incomings = loadable(() => import('../BankIncomingDialog'))

const site = shownAddress(CABINETS.monobankPersonal)
const STEPS = [
  <>
    Зайди на{' '}
    <a href={CABINETS.monobankPersonal} target="_blank" rel="noreferrer">
      {site}
    </a>{' '}
    у браузері
  </>,
  'Натисни «Створити токен» → на екрані зʼявиться QR-код',
  'Відкрий застосунок Monobank → іконка ☰ зверху ліворуч → «Інше» → «Зчитати QR-код» → наведи на QR з екрана',
  'У застосунку обери ФОП-рахунок → підтверди дозвіл',
  <>
    На сайті <code>{site}</code> зʼявиться довгий рядок-токен → скопіюй його і встав у поле нижче
  </>,
]

export function MonobankStatementCard({ shop, onChanged }: ShopCardProps) {
  return (
    <ConnectionCard
      brand="monobank"
      accent={[138, 143, 152]}
      title="Monobank · надходження"
      subtitle="Бачити оплати на рахунок (для IBAN-оплат)"
      isConnected={shop.has_mono}
      summary={shop.has_mono ? 'Рахунок підключено' : 'Не налаштовано'}
    >
      <div className="shop-note">
        <b>Де взяти токен:</b>
        <ol>
          {STEPS.map((step, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the steps never change
            <li key={index}>{step}</li>
          ))}
        </ol>
        <p className="shop-hint">
          Це <b>Personal Token</b> (читання виписки) — НЕ той самий що Acquiring. Гривневий рахунок ФОПа підтягнеться
          автоматично. Mono обмежує: 1 запит виписки на 60 сек.
        </p>
      </div>
      <TokenForm shop={shop} onChanged={onChanged} />
    </ConnectionCard>
  )
}

function TokenForm({ shop, onChanged }: ShopCardProps) {
  const { texts, field, markSaved } = useCardTexts({ token: '' })
  const [isShowingIncomings, setShowingIncomings] = useState(false)
  const write = useCardWrite()

  const connect = () =>
    write.run('connect', async () => {
      await connectMonobank(shop.id, texts.token.trim())
      markSaved({ token: '' })
      onChanged()
    })
  return (
    <>
      <TextField
        {...field('token')}
        label={
          <>
            <KeyRound size={12} /> Персональний токен
          </>
        }
        isMono
        placeholder={shop.has_mono ? 'вставити новий' : `токен з ${site}`}
      />
      <ErrorNote error={write.error} />
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="connect"
          label={shop.has_mono ? 'Перепідключити' : 'Підключити'}
          busyLabel="Перевіряю..."
          disabled={!texts.token.trim()}
          onPress={connect}
        />
        {shop.has_mono && (
          <DisconnectButton
            write={write}
            label="Відʼєднати"
            busyLabel="Відʼєдную…"
            question="Відʼєднати Monobank?"
            disconnect={() => disconnectMonobank(shop.id).then(onChanged)}
          />
        )}
        {shop.has_mono && canSeeBank() && (
          <Button size="lg" kind="ghost" className="shop-action" onClick={() => setShowingIncomings(true)}>
            Переглянути надходження
          </Button>
        )}
      </div>
      {isShowingIncomings && <LazyPart part={incomings} shopId={shop.id} onClose={() => setShowingIncomings(false)} />}
    </>
  )
}
