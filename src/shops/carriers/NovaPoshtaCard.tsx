/*
 * Takes the Nova Poshta API key and leads on to the sender settings. The key is a field of the
 * editor itself, so it can be typed before the shop exists, while the sender entry opens only once
 * a key is stored. Both parts read the shop from the editor context, where it may be null.
 */
import { Check, ChevronRight } from 'lucide-react'
import { shownAddress } from '@/core/outside'
import type { ShopRecord } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import { ConnectionCard } from '../ConnectionCard'
import { useEditor } from '../editor/context'
import { CardSaveButton, KeyField } from '../editor/OwnCard'
import { lacksNpSender } from '../shopsData'

/**
 * The key is checked first: without one, a stored sender is not mentioned.
 */
function summaryOf(shop: ShopRecord | null): string {
  if (!shop?.has_np) return 'Не налаштовано'
  return shop.has_np_sender ? 'API ключ + відправник збережені' : 'API ключ збережено · відправник не задано'
}

export function NovaPoshtaCard() {
  const { shop, onSaved, goOnToSender } = useEditor()
  const hasKey = Boolean(shop?.has_np)
  // Runs after the key is saved. If the shop still lacks a sender, the editor goes on to that
  // step; otherwise, or when there is no shop in the context, it finishes as after any save.
  const goOn = async () => (shop && (await lacksNpSender(shop)) ? goOnToSender() : onSaved())
  return (
    <ConnectionCard
      brand="nova-poshta"
      title="Нова Пошта"
      subtitle="API ключ + відправник для ТТН"
      isConnected={hasKey}
      summary={summaryOf(shop)}
    >
      <KeyField field="np_api_key" label="API key" placeholder={hasKey ? 'вставити новий ключ' : 'вставити ключ'} />
      <div className="shop-actions">
        <CardSaveButton cardKey="np" label="Зберегти ключ" onSaved={goOn} />
      </div>
      <p className="shop-note">
        Де взяти: <b>{shownAddress(CARRIERS.nova_poshta.cabinet)}</b> → ⚙ Налаштування → вкладка <b>Безпека</b> → «Мої
        ключі API». Скопіюй ключ із сервісом <b>«Бізнес-кабінет»</b> (не «Мобільний додаток»), або натисни «Створити
        ключ».
      </p>
      <SenderEntry shop={shop} />
    </ConnectionCard>
  )
}

function SenderEntry({ shop }: { shop: ShopRecord | null }) {
  const { openNpSettings } = useEditor()
  // Two different steps may be due: a stored shop needs its key, a new one has to be saved first.
  if (!shop?.has_np)
    return <p className="shop-note">{shop ? 'Введи API ключ → доступне далі' : 'Збережи ФОП → доступне далі'}</p>
  const isSet = shop.has_np_sender
  return (
    <button type="button" className="shop-entry" onClick={openNpSettings}>
      <span>
        <b>Відправник, місто, відділення</b>
        {isSet
          ? 'Налаштовано — можна виписувати ТТН'
          : 'Натисни → обери відправника, місто й відділення. Без цього ТТН не виписати.'}
      </span>
      <em data-ok={isSet || undefined}>
        {isSet && <Check size={13} strokeWidth={2.6} />}
        {isSet ? 'ОК' : 'Налаштувати'}
      </em>
      <ChevronRight size={16} />
    </button>
  )
}
