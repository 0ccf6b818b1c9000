import { KeyRound, Lock } from 'lucide-react'
import { useState } from 'react'
import { CABINETS, shownAddress } from '@/core/outside'
import type { ShopRecord } from '@/core/shop'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField, TextField } from '@/ui_kit/Field'
import { saveForm } from '@/ui_kit/saveForm'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, DisconnectButton, useCardWrite } from '../cardWrite'
import { connectCheckbox, connectVchasno, disconnectRegister, shopPart } from '../shopsData'
import { PromPayReceiptsChoice } from './PromPayReceiptsChoice'

const PROVIDERS = { vchasno: 'Вчасно.Каса', checkbox: 'Checkbox' }
type Provider = keyof typeof PROVIDERS
const BRANDS = { vchasno: ['vchasno-kasa'], checkbox: ['checkbox'] }

const TAX_GROUPS = [
  ['2', '2 — Без ПДВ (ЄП 2/3 групи)'],
  ['1', '1 — ПДВ 20%'],
  ['4', '4 — ПДВ 7%'],
  ['5', '5 — ПДВ 0%'],
  ['7', "7 — Не є об'єктом ПДВ"],
  ['3', '3 — ПДВ 20% + акциз 5%'],
  ['9', '9 — ПДВ 14%'],
] as const

function summaryOf(shop: ShopRecord): string {
  if (!shop.has_fiscal) return 'Не налаштовано'
  const name = shop.fiscal_provider ? PROVIDERS[shop.fiscal_provider] : ''
  const byProm = shop.has_prom && shop.prom_pay_receipt_by_prom ? ' · чеки за Пром-оплату пробиває Prom' : ''
  return `${name} підключено${byProm}`
}

export function FiscalReceiptsCard({ shop, onChanged }: ShopCardProps) {
  // Both logos until a service is chosen, be it by connecting it or by opening the card.
  const [provider, setProvider] = useState<Provider | null>(shop.fiscal_provider)
  return (
    <ConnectionCard
      brands={provider ? BRANDS[provider] : ['checkbox', 'vchasno-kasa']}
      title="Фіскальні чеки (ПРРО)"
      subtitle="Checkbox або Вчасно.Каса"
      isConnected={shop.has_fiscal}
      summary={summaryOf(shop)}
      onExpand={() => setProvider((chosen) => chosen ?? 'vchasno')}
    >
      <RegisterForm shop={shop} provider={provider ?? 'vchasno'} onProvider={setProvider} onChanged={onChanged} />
    </ConnectionCard>
  )
}

const NO_KEYS = { token: '', license_key: '', pin_code: '' }
const storedTexts = ({ vchasno_taxgrp }: ShopRecord) => ({ ...NO_KEYS, taxgrp: vchasno_taxgrp || '2' })
const WORDS = {
  names: { taxgrp: 'Податкова група' },
  textOf: (_: string, value: unknown) => TAX_GROUPS.find(([key]) => key === value)?.[1],
}

interface FormProps extends ShopCardProps {
  provider: Provider
  onProvider: (provider: Provider) => void
}
function RegisterForm({ shop, provider, onProvider, onChanged }: FormProps) {
  const { texts, saved, field, markSaved } = useCardTexts(storedTexts(shop))
  const write = useCardWrite()

  const connect = () => {
    const isVchasno = provider === 'vchasno'
    const token = texts.token.trim()
    const [license_key, pin_code] = [texts.license_key.trim(), texts.pin_code.trim()]
    if (isVchasno && !token) return write.setError('Вкажи токен каси')
    if (!isVchasno && !(license_key && pin_code)) return write.setError('Вкажи License Key і PIN касира')
    void write.run('connect', async () => {
      const form = { opened: saved, typed: texts, ...WORDS }
      const { whole } = await saveForm(shopPart('register', shop.id, storedTexts), form, ({ taxgrp }) =>
        isVchasno ? connectVchasno(shop.id, { token, taxgrp }) : connectCheckbox(shop.id, { license_key, pin_code }),
      )
      markSaved({ ...whole, ...NO_KEYS })
      onChanged()
    })
  }
  return (
    <>
      <fieldset className="shop-providers" aria-label="Служба чеків">
        {(Object.entries(PROVIDERS) as [Provider, string][]).map(([key, name]) => (
          <button
            key={key}
            type="button"
            aria-pressed={key === provider}
            onClick={() => {
              onProvider(key)
              write.setError(null)
            }}
          >
            {name}
          </button>
        ))}
      </fieldset>
      {provider === 'vchasno' ? (
        <>
          <div className="shop-note">
            <b>Як налаштувати Вчасно.Каса:</b>
            <ol>
              <li>
                {shownAddress(CABINETS.vchasnoKasa)} → ліве меню <b>«Торгові точки та каси»</b>
              </li>
              <li>
                Обери касу → <b>Дії з касою</b> → <b>Налаштування</b>
              </li>
              <li>
                Знайди розділ <b>«Токен»</b> → <b>«Згенерувати»</b> → скопіюй
              </li>
            </ol>
            <p className="shop-hint">Фіскальний номер каси визначимо автоматично з токена.</p>
          </div>
          <TextField
            {...field('token')}
            label={
              <>
                <KeyRound size={12} /> Токен каси
              </>
            }
            isMono
            placeholder={shop.has_vchasno ? 'вставити новий токен' : 'токен з кабінету Вчасно'}
          />
          {shop.vchasno_rro_fn && (
            <p className="shop-hint">
              Каса: <code>{shop.vchasno_rro_fn}</code>
            </p>
          )}
          <SelectField {...field('taxgrp')} label={WORDS.names.taxgrp} options={TAX_GROUPS} />
          <p className="shop-hint">Має збігатися з податковим режимом у твоєму ФОПі (інакше ризик штрафу від ДПС).</p>
        </>
      ) : (
        <>
          <div className="shop-note">
            <b>Як налаштувати Checkbox:</b>
            <p>
              <b>License Key:</b> {shownAddress(CABINETS.checkbox)} → <b>Каси</b> → каса → ⋮ → Налаштування → внизу
              «Ключ ліцензії»
            </p>
            <p>
              <b>PIN касира:</b> розділ <b>Касири</b> → обери касира → Пін-код
            </p>
          </div>
          <TextField
            {...field('license_key')}
            label={
              <>
                <KeyRound size={12} /> License Key каси
              </>
            }
            isMono
            placeholder={shop.has_checkbox ? 'вставити новий' : 'License Key з кабінету'}
          />
          <TextField
            {...field('pin_code')}
            label={
              <>
                <Lock size={12} /> PIN касира
              </>
            }
            isMono
            placeholder="1234"
          />
        </>
      )}
      {shop.has_prom && <PromPayReceiptsChoice shop={shop} onChanged={onChanged} />}
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="connect"
          label={shop.has_fiscal ? 'Перепідключити' : 'Підключити'}
          busyLabel="Перевіряю..."
          accent="green"
          onPress={connect}
        />
        {shop.has_fiscal && (
          <DisconnectButton
            write={write}
            label="Від'єднати"
            busyLabel="Від'єдную…"
            question="Від'єднати фіскальну касу? Доки не підключите іншу, чеки не видаватимуться."
            disconnect={() => disconnectRegister(shop.id).then(onChanged)}
          />
        )}
      </div>
      <ErrorNote error={write.error} />
    </>
  )
}
