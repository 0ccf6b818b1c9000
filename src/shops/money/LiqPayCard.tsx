import { CABINETS, shownAddress } from '@/core/outside'
import type { ShopRecord } from '@/core/shop'
import { TextField } from '@/ui_kit/Field'
import { SegField } from '@/ui_kit/SegField'
import { saveForm } from '@/ui_kit/saveForm'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { SaveRow, useCardWrite } from '../cardWrite'
import { saveLiqPay, shopPart } from '../shopsData'

const PROVIDERS = [
  ['monobank', 'Monobank Acquiring'],
  ['liqpay', 'LiqPay'],
] as const

export function LiqPayCard({ shop, onChanged }: ShopCardProps) {
  const connected = shop.acquire_provider === 'liqpay' ? 'Активний провайдер' : 'Ключі збережені'
  return (
    <ConnectionCard
      brand="liqpay"
      title="Прийом платежів · LiqPay"
      subtitle="Посилання на оплату карткою (ПриватБанк/LiqPay)"
      isConnected={shop.has_liqpay}
      summary={shop.has_liqpay ? connected : 'Не підключено'}
      expandLabel={shop.has_liqpay ? 'Змінити' : 'Підключити'}
    >
      <LiqPayForm shop={shop} onChanged={onChanged} />
    </ConnectionCard>
  )
}

const storedTexts = (shop: ShopRecord) => ({
  publicKey: shop.liqpay_public ?? '',
  privateKey: '',
  /** One that this card does not offer, as a storefront's own, is kept until another is chosen. */
  provider: shop.acquire_provider ?? '',
})
const NAMES = { publicKey: 'Public key', provider: 'Активний провайдер' }

function LiqPayForm({ shop, onChanged }: ShopCardProps) {
  const { texts, saved, field, markSaved } = useCardTexts(storedTexts(shop))
  const write = useCardWrite()
  const provider = texts.provider || (shop.has_acquire ? 'monobank' : 'liqpay')

  const save = () =>
    write.run('save', async () => {
      // With another one at hand, nobody has chosen this: the own shop may take no cards.
      const chosen = texts.provider || (shop.has_acquire ? '' : provider)
      const form = { opened: saved, typed: { ...texts, provider: chosen }, names: NAMES }
      const { whole } = await saveForm(shopPart('liqpay', shop.id, storedTexts), form, (now) =>
        saveLiqPay({
          shop_id: shop.id,
          provider: now.provider,
          liqpay_public_key: now.publicKey.trim() || undefined,
          liqpay_private_key: now.privateKey.trim() || undefined,
        }),
      )
      markSaved({ ...whole, privateKey: '' })
      onChanged()
    })
  const cabinet = shownAddress(CABINETS.liqPay)
  return (
    <>
      <TextField {...field('publicKey')} label="Public key" isMono placeholder={`public_key з ${cabinet} → API`} />
      <TextField
        {...field('privateKey')}
        label="Private key"
        type="password"
        autoComplete="new-password"
        isMono
        placeholder={shop.has_liqpay ? 'вставити новий private key' : 'private_key (секретний)'}
      />
      <SegField
        label="Активний провайдер для оплати карткою"
        options={PROVIDERS}
        {...field('provider')}
        value={provider}
      />
      <p className="shop-hint">
        Ключі: {cabinet} → LiqPay → Налаштування → API. Обраний провайдер визначає, через кого йде кнопка «Картою» в
        замовленні.
      </p>
      <SaveRow write={write} label="Зберегти" onSave={save} />
    </>
  )
}
