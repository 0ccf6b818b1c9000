import { decimalComma } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { CARRIERS, carrierOf } from '@/core/vocab/carriers'
import { isSentBack } from '@/core/vocab/delivery'
import { paymentKind, paymentName } from '@/core/vocab/payments'
import { DEDUCTIONS, type DeductionKind } from '@/finance/kpi'
import type { OrderDeduction } from '@/orders/order'
import { prepaidPart } from '@/waybills/cashOnDelivery'
import { rounded } from '../core/money'
import type { OrderFacts } from './orderFacts'
import { cameBy } from './orderMoney'
import { type ParcelFacts, presentOf } from './orderParcels'
import { isFetched } from './orderState'

export type FeeSettings = Pick<ShopRecord, 'cod_novapay_tariff' | 'cod_novapay_bank' | 'prom_payout'>

export interface Deduction extends OrderDeduction {
  kind: DeductionKind
}

const INSTALLMENT_PERCENT = 4.4

/** Where nobody has told what the way there costs. */
const USUAL_WAY = 80
const WAY_BACK: Omit<Deduction, 'amount'> = {
  kind: 'refusal',
  label: 'Зворотна доставка',
  source: 'tariff',
  is_estimate: true,
  note: 'Тариф перевізника',
}

/** What the ways of its parcels have cost, whatever became of their goods; of a sale also that of the one to be sent. */
export function waysOf(order: OrderFacts, isSold = false): Deduction[] {
  const now = presentOf(order)
  return [now, ...order.parcels.filter((one) => one !== now)].flatMap((one) => {
    // What travels in another order's parcel costs no way of its own.
    if (one.parcel_of) return []
    if (isSentBack(one.parcel?.category))
      return [{ ...WAY_BACK, amount: one.delivery_cost || USUAL_WAY }, ...deliveryFee(order, one)]
    const isPaid = one.parcel?.category === 'delivered' || (isSold && one === now)
    return isPaid ? deliveryFee(order, one) : []
  })
}

/** What is kept back from a sale besides the commission, by the tariffs that the seller chose for the ФОП. */
export const deductionsOf = (order: OrderFacts, shop: FeeSettings | undefined): Deduction[] =>
  [paymentFee(order, shop) ?? [], waysOf(order, true)].flat()

function paymentFee(order: OrderFacts, shop: FeeSettings | undefined): Deduction | null {
  const method = paymentKind(order.payment_option_name)
  const taken = cameBy(order, 'carrier')
  // The seller may have the parcel of any order collect its money.
  const isCollected = (method === 'cod' && !isFetched(order)) || taken > 0 || Boolean(order.collected)
  const toCome = order.parcel?.category === 'delivered' ? 0 : (order.collected ?? 0)
  // What a number that was typed in collects is a guess: all that hasn't come in advance.
  const collected =
    order.collected !== undefined ? taken + toCome : Math.max(taken, order.amount_total - prepaidPart(order))
  const sum = isCollected ? collected : order.amount_total
  const share = (kind: DeductionKind, label: string, percent: number, note: string): Deduction => ({
    kind,
    label,
    amount: rounded((sum * percent) / 100),
    source: 'tariff',
    is_estimate: true,
    note,
  })
  const unknown = (kind: DeductionKind, label: string, note = ''): Deduction => ({
    kind,
    label,
    amount: 0,
    source: 'unknown',
    is_estimate: false,
    note,
  })
  const carrier = carrierOf(order)
  if (isCollected && sum <= 0) return null
  if (isCollected && (carrier === 'ukrposhta' || carrier === 'meest'))
    return unknown('cod', 'Накладений платіж', `${CARRIERS[carrier].label} бере свою комісію — її тарифу тут немає`)
  if (isCollected && order.marketplace !== 'rozetka') {
    const isOwnBank = shop?.cod_novapay_bank === 'novapay'
    const percent = (shop?.cod_novapay_tariff === 'standard' ? 1.5 : 1) + (isOwnBank ? 0 : 0.3)
    return share('cod', 'Накладений платіж', percent, `NovaPay, ${decimalComma(percent)}% від суми`)
  }
  if (isCollected || method !== 'online') return null
  if (paymentName(order.payment_option_name) === 'parts') {
    const note = `Комісія банку, ${decimalComma(INSTALLMENT_PERCENT)}% від суми`
    return share('installment', 'Оплата частинами', INSTALLMENT_PERCENT, note)
  }
  const isAccount = shop?.prom_payout === 'account'
  const byTariff = (service: string, percent: number) =>
    share('payment', `Прийом ${service}`, percent, `За тарифом ${service} для виплат, що обрані у ФОПі`)
  if (order.marketplace === 'prom') return byTariff('Пром-оплати', isAccount ? 2.5 : 3.5)
  if (order.marketplace === 'rozetka') return byTariff('RozetkaPay', isAccount ? 1 : 1.5)
  return unknown('payment', 'Прийом оплати')
}

/** The seller pays the way to Rozetka's own shops, and every waybill that names the sender as its payer. */
function deliveryFee(order: OrderFacts, { ttn, delivery_cost, is_delivery_paid_by_seller }: ParcelFacts): Deduction[] {
  const isPaid = ttn && (is_delivery_paid_by_seller ?? carrierOf(order) === 'rozetka_delivery')
  const known = { kind: 'delivery', source: 'carrier', is_estimate: false, note: '' } as const
  return isPaid && delivery_cost ? [{ ...known, label: DEDUCTIONS.delivery, amount: delivery_cost }] : []
}
