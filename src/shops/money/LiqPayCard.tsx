import { CABINETS, shownAddress } from '@/core/outside'
import type { ShopRecord } from '@/core/shop'
import { TextField } from '@/ui_kit/Field'
import { overLatest } from '@/ui_kit/ownChanges'
import { SegField } from '@/ui_kit/SegField'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { SaveRow, useCardWrite } from '../cardWrite'
import { readShop, saveLiqPay } from '../shopsData'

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

/** One that this card does not offer, as a storefront's own, is kept until another is chosen. */
const storedProvider = ({ acquire_provider, has_acquire }: ShopRecord): string =>
  acquire_provider || (has_acquire ? 'monobank' : 'liqpay')
const storedTexts = (shop: ShopRecord) => ({
  publicKey: shop.liqpay_public ?? '',
  privateKey: '',
  provider: storedProvider(shop),
})

function LiqPayForm({ shop, onChanged }: ShopCardProps) {
  const { texts, saved, field, markSaved } = useCardTexts(storedTexts(shop))
  const write = useCardWrite()

  const save = () =>
    write.run('save', async () => {
      const { whole } = await overLatest({
        opened: saved,
        typed: texts,
        read: () => readShop(shop.id, storedTexts),
        names: { publicKey: 'Public key', provider: 'Активний провайдер' },
      })
      const [publicKey, privateKey] = [whole.publicKey.trim(), whole.privateKey.trim()]
      await saveLiqPay({
        shop_id: shop.id,
        provider: whole.provider,
        ...(publicKey && { liqpay_public_key: publicKey }),
        ...(privateKey && { liqpay_private_key: privateKey }),
      })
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
      <SegField label="Активний провайдер для оплати карткою" options={PROVIDERS} {...field('provider')} />
      <p className="shop-hint">
        Ключі: {cabinet} → LiqPay → Налаштування → API. Обраний провайдер визначає, через кого йде кнопка «Картою» в
        замовленні.
      </p>
      <SaveRow write={write} label="Зберегти" onSave={save} />
    </>
  )
}
