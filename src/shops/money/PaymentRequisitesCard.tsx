import { Landmark } from 'lucide-react'
import { useChoice } from '@/core/api/useChoices'
import { askFirst } from '@/core/askFirst'
import { plainIban } from '@/core/taxCodes'
import { tellOfFormerAccount } from '@/dropship/formerPayee'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { TextField } from '@/ui_kit/Field'
import { saveForm } from '@/ui_kit/saveForm'
import { ToggleSwitch } from '@/ui_kit/ToggleSwitch'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { SaveRow, useCardWrite } from '../cardWrite'
import { ibanProblem, taxNumberProblem } from '../requisites'
import { saveShopFields, saveVatPayer, shopPart, useOrderCount } from '../shopsData'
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

const NAMES = { legal_name: 'ФІО / назва', edrpou: 'ЄДРПОУ / ІПН', iban: 'IBAN', legal_address: 'Адреса' }
type RequisiteName = keyof typeof NAMES
const requisitesOf = (shop: Partial<Record<RequisiteName, string | null>>) => {
  const text = (name: RequisiteName) => (shop[name] ?? '').trim()
  return {
    legal_name: text('legal_name'),
    // Two shops with one number are one taxpayer, however it is typed.
    edrpou: text('edrpou').replace(/\s/g, ''),
    iban: plainIban(text('iban')),
    legal_address: text('legal_address'),
  }
}

const NO_IBAN = 'Без IBAN покупцям нікуди переказати гроші'

const OTHER_FOP = {
  title: 'Це інший ФОП? Торішні продажі й ліміт цього року теж стануть його',
  text: 'Уже видані чеки, оплачені рахунки й накладні відправлених замовлень лишаться за попереднім. Каса, перевізники й виписка банку теж лишаться його: підключіть ключі нового. Щоб і дохід рахувався окремо, додайте нового ФОПа поруч.',
  verb: 'Зберегти інший код',
}

function Requisites({ shop, onChanged }: ShopCardProps) {
  const { texts, saved, field, markSaved } = useCardTexts(requisitesOf(shop))
  const write = useCardWrite()

  const [code, known] = [requisitesOf(texts).edrpou, requisitesOf(saved).edrpou]
  const isOther = Boolean(code && known && code !== known)
  const sold = useOrderCount(isOther ? shop.id : null)

  const save = async () => {
    if (!texts.legal_name.trim()) return write.setError('Вкажи ФІО / назву')
    if (isOther && sold !== 0 && !(await askFirst(OTHER_FOP))) return
    void write.run('save', async () => {
      const form = { opened: requisitesOf(saved), typed: requisitesOf(texts), names: NAMES }
      const record = shopPart('requisites', shop.id, requisitesOf)
      const { whole } = await saveForm(record, form, (requisites) => saveShopFields(shop.id, requisites))
      markSaved(whole)
      onChanged()
      const former = form.opened.iban
      if (former && former !== whole.iban) void tellOfFormerAccount(former)
    })
  }
  return (
    // An Enter after the name would save that alone, and close the editor as if all were done.
    // biome-ignore lint/a11y/noStaticElementInteractions: its fields hear the keys
    <div className="shop-fields" onKeyDown={enterGoesOn}>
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
        problem={ibanProblem(texts.iban) ?? (code && !texts.iban.trim() ? NO_IBAN : null)}
      />
      <TextField
        {...field('legal_address')}
        label="Адреса (для видаткової накладної)"
        placeholder="м. Київ, вул. Хрещатик, 1"
      />
      <VatRow shop={shop} onChanged={onChanged} />
      <SaveRow write={write} label="Зберегти реквізити" onSave={save} />
    </div>
  )
}

/** Saves by itself, whatever stands in the fields. */
function VatRow({ shop, onChanged }: ShopCardProps) {
  const vat = useChoice(`vat:${shop.id}`, shop.vat_payer, (isPayer) => saveVatPayer(shop.id, isPayer))
  return (
    <>
      <button
        type="button"
        role="switch"
        aria-checked={vat.value}
        className="shop-vat"
        onClick={async () => (await vat.choose(!vat.value)) && onChanged()}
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
