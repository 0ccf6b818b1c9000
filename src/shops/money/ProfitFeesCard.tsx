import { Percent } from 'lucide-react'
import type { ReactNode } from 'react'
import { byStatus } from '@/core/api/failures'
import { useChoice } from '@/core/api/useChoices'
import { useRecordChoice } from '@/core/api/useRecordChoice'
import type { ShopRecord } from '@/core/shop'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg, type SegOption } from '@/ui_kit/GlassSeg'
import { ConnectionCard } from '../ConnectionCard'
import type { FeeSettings } from '../shopsContract'
import { saveFeeSettings, saveProfitMode, shopPart, useProfitMode } from '../shopsData'
import { feeSummary, USUAL_FEES, withFee } from './fees'

const feesOf = ({ cod_novapay_tariff, cod_novapay_bank, prom_payout }: FeeSettings): FeeSettings => ({
  cod_novapay_tariff,
  cod_novapay_bank,
  prom_payout,
})

/** Saved at once, each with the whole of the moment's settings; the editor stays open. */
export function ProfitFeesCard({ shop }: { shop: ShopRecord }) {
  const { data: mode } = useProfitMode()
  const modeSave = useChoice('profit-mode', mode?.simple ?? false, saveProfitMode, { otherwise: byStatus })
  const isSimple = modeSave.value
  const fees = useRecordChoice(
    shopPart('fees', shop.id, feesOf),
    feesOf(shop),
    (settings) => saveFeeSettings(shop.id, settings),
    { otherwise: byStatus },
  )
  const fee = (field: keyof FeeSettings) => ({
    value: fees.value[field] ?? USUAL_FEES[field],
    onChange: (value: string) => fees.choose(withFee(fees.value, field, value)),
  })
  return (
    <ConnectionCard
      icon={Percent}
      accent={[34, 197, 94]}
      title="Тарифи для прибутку"
      subtitle="Накладений платіж NovaPay і виплати майданчиків — щоб прибуток рахувався точно"
      isConnected={false}
      summary={feeSummary(fees.value, isSimple)}
      expandLabel="Змінити"
    >
      <Choice
        title="Як рахувати прибуток"
        note="Для всіх ФОПів і майданчиків акаунта"
        options={MODES}
        value={mode && (isSimple ? 'simple' : 'full')}
        onChange={(value) => modeSave.choose(value === 'simple')}
      />
      {isSimple ? (
        <p className="shop-hint">
          Комісії майданчиків, прийом оплати, накладений платіж і доставку ми не віднімаємо. Вносьте їх самі в «Фінанси»
          → «Додати витрату» — тоді на Огляді буде «Чистий прибуток».
        </p>
      ) : (
        <>
          <Choice
            {...fee('cod_novapay_tariff')}
            title="Тариф NovaPay за накладений платіж"
            note="Не вказано — рахуємо «Універсальний», виплата в інший банк (1,3%). Для всіх замовлень, крім замовлень Розетки"
            options={TARIFFS}
          >
            <GlassSeg
              {...fee('cod_novapay_bank')}
              size="sm"
              ariaLabel="Куди NovaPay виплачує накладений платіж"
              options={BANKS}
            />
          </Choice>
          <Choice
            {...fee('prom_payout')}
            title="Куди виплачують Пром-оплату і RozetkaPay"
            note="Не вказано — рахуємо «на картку»: Пром-оплата 3,5%, RozetkaPay 1,5%"
            options={PAYOUTS}
          />
          <p className="shop-hint">Інший тариф змінить і прибуток минулих місяців.</p>
        </>
      )}
      <p className="shop-hint">
        {fees.isSaving || modeSave.isSaving
          ? 'Зберігаю…'
          : 'Зберігається одразу. Ставки — з офіційних довідок Prom, Розетки й NovaPay станом на листопад 2026.'}
      </p>
      <ErrorNote error={fees.error ?? modeSave.error} />
    </ConnectionCard>
  )
}

type Options = readonly SegOption<string>[]
const MODES: Options = [
  ['full', 'З комісіями й утриманнями'],
  ['simple', 'Ціна − собівартість'],
]
const TARIFFS: Options = [
  ['universal', 'Універсальний'],
  ['standard', 'Стандартний'],
]
const BANKS: Options = [
  ['novapay', 'Рахунок NovaPay'],
  ['other', 'Інший банк'],
]
const PAYOUTS: Options = [
  ['card', 'На картку / інший банк'],
  ['account', 'Рахунок RozetkaPay'],
]

interface ChoiceProps {
  title: string
  note: string
  options: Options
  /** Absent until it is known. */
  value: string | undefined
  onChange: (value: string) => void
  children?: ReactNode
}
function Choice({ title, note, options, value, onChange, children }: ChoiceProps) {
  return (
    <div className="shop-choice">
      <b>{title}</b>
      <p className="shop-hint">{note}</p>
      <GlassSeg size="sm" ariaLabel={title} options={options} value={value} onChange={onChange} />
      {children}
    </div>
  )
}
