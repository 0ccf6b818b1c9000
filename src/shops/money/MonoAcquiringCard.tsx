import { Check } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { CABINETS, shownAddress } from '@/core/outside'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { ActionButton, useCardWrite } from '../cardWrite'
import { useDraftText, useShopDraft } from '../editor/draft'
import type { MerchantRecord } from '../shopsContract'
import { verifyMonoAcquiring } from '../shopsData'

const business = shownAddress(CABINETS.monobankBusiness)

export function MonoAcquiringCard({ shop }: ShopCardProps) {
  return (
    <ConnectionCard
      brand="monobank"
      title="Прийом платежів · Monobank Acquiring"
      subtitle="Виставлення рахунків клієнтам зі сторінкою оплати"
      isConnected={shop.has_mono_acquire}
      summary={shop.has_mono_acquire ? 'Acquiring токен збережено' : 'Не налаштовано'}
    >
      <div className="shop-note">
        <p>Чим відрізняється від «Monobank · надходження» вище:</p>
        <p>
          • <b>Надходження</b> — читає що прийшло на рахунок (виписка)
        </p>
        <p>
          • <b>Acquiring</b> (ця картка) — створює рахунки клієнтам зі сторінкою оплати{' '}
          {shownAddress(CABINETS.monobankPay)}
        </p>
        <p>Два РІЗНІ токени з ДВОХ різних кабінетів Monobank. Один не замінює інший.</p>
      </div>
      <TokenCheck shopId={shop.id} hasToken={shop.has_mono_acquire} />
      <div className="shop-hint">
        <b>Звідки взяти токен:</b>
        <p>Продакшн (реальні гроші): {business} → Еквайринг → API → згенерувати X-Token</p>
        <p>
          Тестовий (для перевірки): {shownAddress(CABINETS.monobankPersonal)} → особистий кабінет розробника → тестовий
          мерчант
        </p>
      </div>
    </ConnectionCard>
  )
}

function TokenCheck({ shopId, hasToken }: { shopId: number; hasToken: boolean }) {
  const draft = useShopDraft()
  const [token, setToken] = useDraftText('mono_acquire_token')
  const [merchant, setMerchant] = useState<MerchantRecord | null>(null)
  const write = useCardWrite()

  const verify = () => {
    setMerchant(null)
    if (!token.trim() && !hasToken) return write.setError('Вставте токен')
    void write.run(
      'verify',
      async () => {
        const fields = draft.fields('mono_acquire')
        const answer = await verifyMonoAcquiring(shopId, fields.mono_acquire_token)
        setMerchant(answer)
        if (answer.saved) draft.clearSaved('mono_acquire', fields)
      },
      byStatus,
    )
  }
  const isTest = merchant?.merchant_name?.toLowerCase().includes('test')
  return (
    <>
      <TextField
        label="Acquiring X-Token"
        isMono
        placeholder={hasToken ? 'вставити новий токен' : `токен з ${business} → Еквайринг`}
        value={token}
        onChange={(text) => {
          setToken(text)
          setMerchant(null)
          write.setError(null)
        }}
      />
      <ErrorNote error={write.error} />
      {merchant && (
        <output className="shop-good">
          <Check size={14} strokeWidth={2.4} />
          {merchant.merchant_name || 'Токен дійсний'}
          {merchant.edrpou && ` · ЄДРПОУ ${merchant.edrpou}`} · {merchant.saved ? 'збережено ✓' : 'перевірено ✓'}
        </output>
      )}
      {isTest && (
        <div className="shop-warning">
          <b>Це тестовий токен (Test Caption)</b>
          <p>
            Рахунки створюються, сторінка оплати працює, але реальні гроші НЕ підуть. Щоб приймати справжні платежі —
            отримай продакшн-токен у <b>{business} → Еквайринг → API</b>. Для цього у Monobank має бути активований
            Інтернет-еквайринг (заявка з кабінету ФОП, активація 1-2 дні).
          </p>
        </div>
      )}
      <div className="shop-actions">
        <ActionButton write={write} action="verify" label="Перевірити і зберегти" busyLabel="…" onPress={verify} />
      </div>
    </>
  )
}
