/*
 * Connects a shop to one of two SMS providers, TurboSMS or SMS-fly, and shows the balance that
 * comes back. The selected provider is local state and may differ from the connected one until the
 * form is sent, so labels, steps and heading are worked out from both. Saving goes through
 * saveForm, then marks the texts as saved and calls onChanged. AutoTtnSms is added only while the
 * shop has SMS.
 */
import { useState } from 'react'
import { formatUah } from '@/core/format'
import { SMSFLY_SITE, TURBOSMS_SITE } from '@/core/outside'
import type { ShopRecord } from '@/core/shop'
import { ConnectionCard } from '@/shops/ConnectionCard'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { useCardWrite } from '@/shops/cardWrite'
import { shopPart } from '@/shops/shopsData'
import { TextField } from '@/ui_kit/Field'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Note } from '@/ui_kit/Note'
import { saveForm } from '@/ui_kit/saveForm'
import { COMMON_SMS_SENDER, LONGEST_SMS_SENDER, SMS_PROVIDERS, type SmsProvider, smsProviderOf } from '../connections'
import { AutoTtnSms } from './AutoTtnSms'
import { ConnectRow, Steps } from './cardParts'
import { connectSms, disconnectSms } from './connectionsData'

const { turbosms, smsfly } = SMS_PROVIDERS
const SENDER = 'Підпис (alpha-name)'
/**
 * Serves both as the starting texts of the fields and as the part of the shop record that saveForm
 * works with, so the two keep the same shape. The key is blank in both, as nothing is read from
 * the record for it.
 */
const storedTexts = ({ sms_sender_name }: ShopRecord) => ({ key: '', sender: sms_sender_name ?? '' })
/**
 * The const assertion keeps the values as the literals turbosms and smsfly; widened to string they
 * would no longer fit the provider type that handleProvider takes.
 */
const CHOICES = [
  ['turbosms', turbosms.name],
  ['smsfly', smsfly.name],
] as const
const KEY_FIELDS = {
  turbosms: { label: 'API token', placeholder: `Bearer токен з ${TURBOSMS_SITE}` },
  smsfly: { label: 'API-ключ', placeholder: `ключ з кабінету ${SMSFLY_SITE}` },
}

export function SmsProviderCard({ shop, onChanged }: ShopCardProps) {
  // Null without SMS, even though smsProviderOf gives the selector a provider to start with in
  // that case too.
  const connected = shop.has_sms ? smsProviderOf(shop.sms_provider) : null
  // Only the first value is taken from the shop; a later change of the record does not move the
  // selection.
  const [provider, setProvider] = useState(smsProviderOf(shop.sms_provider))
  const [isOpen, setOpen] = useState(false)
  const [balance, setBalance] = useState<number | null>(null)
  const { texts, saved, field, markSaved } = useCardTexts(storedTexts(shop))
  const write = useCardWrite()
  // Until the card is first opened the heading names the connected provider, or both if there is
  // none. After that it follows the selection: picking smsfly on a shop connected to turbosms
  // changes the heading before anything is saved.
  const named = isOpen ? provider : connected
  const shown = named && SMS_PROVIDERS[named]

  function handleProvider(chosen: SmsProvider) {
    setProvider(chosen)
    // Balance and error belong to the provider that was selected before, so both go. The typed key
    // and sender stay.
    setBalance(null)
    write.setError(null)
  }
  async function connect() {
    const typed = { key: texts.key.trim(), sender: texts.sender.trim() }
    const form = { opened: saved, typed, names: { sender: SENDER } }
    // The request is built from the key and sender that saveForm passes to the callback, not
    // straight from the typed values. The provider is not part of the form and comes from the
    // selection at the time of the press.
    const { whole, answer } = await saveForm(shopPart('sms', shop.id, storedTexts), form, ({ key, sender }) =>
      connectSms(shop.id, { provider, api_token: key, sender_name: sender }),
    )
    // An answer may be missing, and then no balance is shown. A balance of 0 does appear, because
    // the note tests for null.
    setBalance(answer?.balance ?? null)
    // The key is blanked on purpose, so the one just sent is not kept as the field's saved text.
    markSaved({ ...whole, key: '' })
    onChanged()
  }

  return (
    <ConnectionCard
      {...(shown ? { brand: shown.brand } : { brands: [turbosms.brand, smsfly.brand] })}
      title={`SMS · ${shown?.name ?? 'TurboSMS або SMS-fly'}`}
      subtitle="Розсилки та сповіщення клієнтам"
      isConnected={shop.has_sms}
      summary={shop.has_sms ? `Підпис: ${shop.sms_sender_name || COMMON_SMS_SENDER}` : 'Не налаштовано'}
      onExpand={() => setOpen(true)}
    >
      <div className="shop-choice">
        <GlassSeg size="sm" ariaLabel="Провайдер" options={CHOICES} value={provider} onChange={handleProvider} />
      </div>
      {provider === 'smsfly' ? <SmsFlySteps /> : <TurboSmsSteps />}
      <TextField
        {...field('key')}
        label={KEY_FIELDS[provider].label}
        isMono
        placeholder={provider === connected ? 'вставити новий ключ' : KEY_FIELDS[provider].placeholder}
      />
      <TextField {...field('sender')} label={SENDER} maxLength={LONGEST_SMS_SENDER} placeholder={COMMON_SMS_SENDER} />
      {balance !== null && <Note tone="positive">Баланс: {formatUah(balance, { digits: 'exact' })}</Note>}
      <ConnectRow
        write={write}
        label={shop.has_sms ? 'Перепідключити' : 'Підключити'}
        busyLabel="Перевіряю..."
        disabled={!texts.key.trim()}
        connect={connect}
        disconnect={
          shop.has_sms && {
            label: "Від'єднати",
            question: "Від'єднати SMS-провайдера?",
            // Once the refreshed shop has no SMS, AutoTtnSms leaves the card with it.
            work: () => disconnectSms(shop.id).then(onChanged),
          }
        }
      />
      {shop.has_sms && <AutoTtnSms shop={shop} onChanged={onChanged} />}
    </ConnectionCard>
  )
}

const SmsFlySteps = () => (
  <Steps title="Як налаштувати:">
    <p>
      1. <b>{SMSFLY_SITE}</b> → увійдіть у кабінет → меню <b>Налаштування API</b>
    </p>
    <p>
      2. Згенеруйте <b>API-ключ</b> → скопіюйте → вставте нижче
    </p>
    <p>
      <b>Підпис</b> — імʼя відправника, зареєстроване у SMS-fly (для Viber — Viber-відправник з тією ж назвою).
    </p>
  </Steps>
)
const TurboSmsSteps = () => (
  <Steps title="Як налаштувати:">
    <p>
      1. <b>{TURBOSMS_SITE}</b> → ліве меню <b>Шлюз (API)</b>
    </p>
    <p>
      2. У «Способы подключения» постав <b>тільки 1 галочку — HTTP API</b> (решту не чіпай)
    </p>
    <p>
      3. Збережи → скопіюй <b>REST API токен</b> звідти → встав нижче
    </p>
    <p>
      <b>Підпис (alpha-name)</b> — ім'я замість номера в SMS клієнта.
    </p>
    <p>
      4. <b>Отправители → Отправители SMS</b> → «Добавить SMS-отправителя» → зареєструй назву магазину (модерація 10-14
      днів)
    </p>
    <p>Поки реєструється — SMS йдуть із загальним відправником. Залиш поле «Kordyx» або впиши свою назву.</p>
  </Steps>
)
