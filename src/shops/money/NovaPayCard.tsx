import { KeyRound } from 'lucide-react'
import { CABINETS, shownAddress } from '@/core/outside'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Field, TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, DisconnectButton, useCardWrite } from '../cardWrite'
import { connectNovaPay, disconnectNovaPay, useNovaPayStatus } from '../shopsData'

const cabinet = shownAddress(CABINETS.novaPay)

export function NovaPayCard({ shop, onChanged }: ShopCardProps) {
  const { data: status } = useNovaPayStatus(shop.id)
  const isConnected = shop.has_novapay || Boolean(status?.connected)
  const daysLeft = status?.days_left ?? null
  const connected = daysLeft === null ? 'Підключено' : `Підключено · ключ ще ${daysLeft} дн`
  return (
    <ConnectionCard
      brand="novapay"
      accent={[122, 90, 248]}
      title="NovaPay · виписка"
      subtitle="Баланс і оплати рахунку NovaPay Бізнес"
      isConnected={isConnected}
      summary={isConnected ? connected : 'Не налаштовано'}
    >
      <div className="shop-note">
        <b>Де взяти ключі:</b>
        <ol>
          <li>
            Логін/пароль до бізнес-кабінету NovaPay: напиши в підтримку в застосунку NovaPay і попроси логін і пароль
            від бізнес-кабінету — вони одразу пришлють СМС.
          </li>
          <li>
            Зайди на{' '}
            <a href={`${CABINETS.novaPay}/System/Settings#api`} target="_blank" rel="noreferrer">
              {cabinet}
            </a>{' '}
            → Система → Налаштування → вкладка <b>API</b>
          </li>
          <li className="shop-warning">
            <b>Не пропусти!</b> Блок «Активуйте підприємства для доступу через API» — увімкни тумблер біля свого ФОП,
            щоб статус став «Активовано». Без цього ключ не працює, навіть якщо все інше заповнене правильно.
          </li>
          <li>«Генерація Refresh Token» → Згенерувати → скопіюй Refresh Token і Сертифікат</li>
        </ol>
        <p className="shop-hint">
          Ключ діє 30 днів — раз на місяць перегенеруй і онови тут. Логін нижче = той, що прислали в СМС (вхід у{' '}
          {cabinet}
          ).
        </p>
      </div>
      <KeysForm shopId={shop.id} isConnected={isConnected} onChanged={onChanged} />
    </ConnectionCard>
  )
}

interface FormProps {
  shopId: number
  isConnected: boolean
  onChanged: () => void
}
function KeysForm({ shopId, isConnected, onChanged }: FormProps) {
  const { texts, field, markSaved } = useCardTexts({ login: '', refresh_token: '', certificate: '' })
  const write = useCardWrite()

  const connect = () => {
    const keys = {
      login: texts.login.trim(),
      refresh_token: texts.refresh_token.trim(),
      certificate: texts.certificate.trim(),
    }
    if (!keys.login || !keys.refresh_token || !keys.certificate)
      return write.setError('Заповни логін, Refresh Token і сертифікат')
    void write.run('connect', async () => {
      await connectNovaPay(shopId, keys)
      markSaved({ refresh_token: '', certificate: '' })
      onChanged()
    })
  }
  return (
    <>
      <TextField {...field('login')} label={`Логін (${cabinet})`} autoCapitalize="off" placeholder="логін кабінету" />
      <TextField
        {...field('refresh_token')}
        label={
          <>
            <KeyRound size={12} /> Refresh Token
          </>
        }
        isMono
        placeholder="Refresh Token з кабінету"
      />
      <Field label="Сертифікат (RSA public key)">
        {(control) => (
          <textarea
            {...control}
            className="lg-input lg-input--mono shop-certificate"
            autoComplete="off"
            spellCheck={false}
            placeholder="-----BEGIN RSA PUBLIC KEY-----…"
            value={texts.certificate}
            onChange={(event) => field('certificate').onChange(event.target.value)}
          />
        )}
      </Field>
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="connect"
          label={isConnected ? 'Оновити ключі' : 'Підключити'}
          accent="purple"
          onPress={connect}
        />
        {isConnected && (
          <DisconnectButton
            write={write}
            label="Відʼєднати"
            busyLabel="Відʼєдную…"
            question="Відʼєднати NovaPay?"
            disconnect={() => disconnectNovaPay(shopId).then(onChanged)}
          />
        )}
      </div>
      <p className="shop-hint">Виписка/звірка NovaPay — на підключенні (SOAP). Зараз зберігаємо ключі.</p>
      <ErrorNote error={write.error} />
    </>
  )
}
