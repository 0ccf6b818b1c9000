import { Landmark } from 'lucide-react'
import { useState } from 'react'
import { ToggleSwitch } from '@/ui_kit/ToggleSwitch'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { ActionButton, CardError, useCardWrite, useLiveValue } from '../cardWrite'
import { useUnsavedText } from '../editor/draft'
import { TextField } from '../fields'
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
  const [name, setName] = useState(shop.legal_name ?? '')
  const [taxNumber, setTaxNumber] = useState(shop.edrpou ?? '')
  const [iban, setIban] = useState(shop.iban ?? '')
  const [address, setAddress] = useState(shop.legal_address ?? '')
  const write = useCardWrite()
  const text = [name, taxNumber, iban, address].join('\n')
  const markSaved = useUnsavedText(text)

  const save = () => {
    if (!name.trim()) return write.setError('Вкажи ФІО / назву')
    void write.run('save', async () => {
      await saveShopFields(shop.id, {
        legal_name: name.trim(),
        edrpou: taxNumber.trim(),
        iban: iban.trim(),
        legal_address: address.trim(),
      })
      markSaved(text)
      onChanged()
    })
  }
  return (
    <>
      <TextField label="ФІО / назва *" placeholder="Шевченко Тарас Григорович" value={name} onChange={setName} />
      <TextField
        label="ЄДРПОУ / ІПН"
        isMono
        placeholder="1234567890"
        problem={taxNumberProblem(taxNumber)}
        value={taxNumber}
        onChange={setTaxNumber}
      />
      <TextField
        label="IBAN"
        isMono
        placeholder="UA00 0000 0000 0000"
        problem={ibanProblem(iban)}
        value={iban}
        onChange={setIban}
      />
      <TextField
        label="Адреса (для видаткової накладної)"
        placeholder="м. Київ, вул. Хрещатик, 1"
        value={address}
        onChange={setAddress}
      />
      <VatRow shop={shop} onChanged={onChanged} />
      <CardError text={write.error} />
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="save"
          label="Зберегти реквізити"
          busyLabel="Зберігаю..."
          doneLabel="Збережено ✓"
          onPress={save}
        />
      </div>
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
      <CardError text={vat.error} />
    </>
  )
}
