import { decimalComma } from '@/core/format'
import { isOwnSale } from '@/core/vocab/channels'
import { unsoldText } from '@/orders/moneyBack'
import type { OrderDeduction, OrderEconomicsRecord } from '@/orders/order'
import { EstimateTag } from '../controls'
import { formatSignedMoney, mobileFormatMoney } from '../format'
import { currentPermissions } from '../permissions'
import { toneOfSum } from '../screen_kit/orderTexts'
import { Fact } from '../screen_kit/pieces'

const less = (sum: number) => `−${mobileFormatMoney(Math.abs(sum))}`

interface Props {
  econ: OrderEconomicsRecord | null | undefined
  marketplace: string
  /** By its buyer. */
  isReturned?: boolean
}

export function OrderEconomicsBlock({ econ, marketplace, isReturned = false }: Props) {
  const [seesProfit, seesCommission] = [
    !currentPermissions.fin.has('profit'),
    !currentPermissions.fin.has('commission'),
  ]
  if (!econ || (!seesProfit && !seesCommission)) return null
  const { outcome, revenue, cogs } = econ
  const price = revenue != null && mobileFormatMoney(Math.abs(revenue))
  return (
    <section className="ph-stack">
      <h3 className="ph-label">Фінанси замовлення</h3>
      <div className="pw-facts">
        {outcome && <p className="ph-hint">{unsoldText(outcome, isReturned)}</p>}
        <Fact label="Ціна" tone={outcome ? 'muted' : undefined}>
          {outcome ? <s>{price}</s> : price}
        </Fact>
        {!outcome && seesCommission && <Commission econ={econ} marketplace={marketplace} />}
        {seesProfit &&
          seesCommission &&
          // biome-ignore lint/suspicious/noArrayIndexKey: two charges may have the same name
          econ.deductions?.map((one, index) => <Deduction key={index} {...one} />)}
        {!outcome && seesProfit && !currentPermissions.fin.has('cogs') && (
          <Fact label="Собівартість" tone={cogs == null ? 'muted' : undefined}>
            {cogs == null ? 'не вказана' : less(cogs)}
          </Fact>
        )}
        {seesProfit && <Profit {...econ} />}
      </div>
    </section>
  )
}

function Commission({ econ: { commission, commission_source }, marketplace }: Props & { econ: OrderEconomicsRecord }) {
  if (commission == null) return null
  const isNone = commission_source === 'none' && !commission
  const noneText = isOwnSale(marketplace) ? 'немає' : 'невідома'
  return (
    <Fact
      label={<>Комісія майданчика {commission_source === 'estimate' && <EstimateTag />}</>}
      tone={isNone ? 'muted' : undefined}
    >
      {isNone ? noneText : less(commission)}
    </Fact>
  )
}

function Deduction({ label, amount, source, is_estimate }: OrderDeduction) {
  const isUnknown = source === 'unknown'
  const tag = isUnknown ? <EstimateTag text="невідомо" /> : is_estimate && <EstimateTag />
  return (
    <Fact
      label={
        <>
          {label} {tag}
        </>
      }
      tone={isUnknown && !amount ? 'muted' : undefined}
    >
      {isUnknown && !amount ? '—' : less(amount)}
    </Fact>
  )
}

function Profit({ profit, margin_pct }: OrderEconomicsRecord) {
  if (profit == null)
    return (
      <Fact label="Прибуток" tone="muted">
        собівартість не вказана
      </Fact>
    )
  return (
    <Fact label={<b>Прибуток</b>} tone={toneOfSum(profit)}>
      {formatSignedMoney(profit)}
      {margin_pct != null && <span data-ink="muted"> · {decimalComma(margin_pct)}%</span>}
    </Fact>
  )
}
