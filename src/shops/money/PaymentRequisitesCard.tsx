import { Landmark } from 'lucide-react'
import { useLiveValue } from '@/core/api/useLiveSave'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ToggleSwitch } from '@/ui_kit/ToggleSwitch'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { SaveRow, useCardWrite } from '../cardWrite'
import { ibanProblem, taxNumberProblem } from '../requisites'
import { saveShopFields } from '../shopsData'
import { PermanentPayLink } from './PermanentPayLink'

export function PaymentRequisitesCard({ shop, onChanged }: ShopCardProps) {
  return (
    <ConnectionCard
      icon={Landmark}
      accent={[139, 92, 246]}
      title="Реквізити для оплати"
      subtitle="ФІО · ЄДРПОУ · IBAN — відправляються клієнту в чат"
      isConnected={shop.has_requisites}
      summary={shop.has_requisites ? shop.legal_name : 'Не заповнено'}
      footer={shop.has_requisites && <PermanentPayLink shop={shop} />}
    >
      <Requisites shop={shop} onChanged={onChanged} />
    </ConnectionCard>
  )
}

function Requisites({ shop, onChanged }: ShopCardProps) {
  const { texts, field, markSaved } = useCardTexts({
    legal_name: shop.legal_name ?? '',
    edrpou: shop.edrpou ?? '',
    iban: shop.iban ?? '',
    legal_address: shop.legal_address ?? '',
  })
  const write = useCardWrite()

  const save = () => {
    if (!texts.legal_name.trim()) return write.setError('Вкажи ФІО / назву')
    void write.run('save', async () => {
      await saveShopFields(shop.id, {
        legal_name: texts.legal_name.trim(),
        edrpou: texts.edrpou.trim(),
        iban: texts.iban.trim(),
        legal_address: texts.legal_address.trim(),
      })
      markSaved()
      onChanged()
    })
  }
  return (
    <>
      <TextField {...field('legal_name')} label="ФІО / назва *" placeholder="Шевченко Тарас Григорович" />
      <TextField
        {...field('edrpou')}
        label="ЄДРПОУ / ІПН"
        isMono
        placeholder="1234567890"
        problem={taxNumberProblem(texts.edrpou)}
      />
      <TextField
        {...field('iban')}
        label="IBAN"
        isMono
        placeholder="UA00 0000 0000 0000"
        problem={ibanProblem(texts.iban)}
      />
      <TextField
        {...field('legal_address')}
        label="Адреса (для видаткової накладної)"
        placeholder="м. Київ, вул. Хрещатик, 1"
      />
      <VatRow shop={shop} onChanged={onChanged} />
      <SaveRow write={write} label="Зберегти реквізити" onSave={save} />
    </>
  )
}

/** Saves by itself, whatever stands in the fields. */
function VatRow({ shop, onChanged }: ShopCardProps) {
  const vat = useLiveValue(shop.vat_payer, async (vat_payer: boolean) => {
    await saveShopFields(shop.id, { vat_payer })
    onChanged()
  })
  return (
    <>
      <button
        type="button"
        role="switch"
        aria-checked={vat.value}
        className="shop-vat"
        onClick={() => vat.choose(!vat.value)}
      >
        <span>
          <b>Платник ПДВ</b>
          {vat.value
            ? 'У рахунках юрособам і видаткових — «у т.ч. ПДВ 20%» (ціни вже з ПДВ)'
            : 'У рахунках юрособам і видаткових — «Без ПДВ»'}
        </span>
        <ToggleSwitch on={vat.value} />
      </button>
      <ErrorNote error={vat.error} />
    </>
  )
}
