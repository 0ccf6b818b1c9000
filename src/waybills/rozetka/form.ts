import { decimalComma, parseAmount } from '@/core/format'
import { paymentKind } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { newParcel } from '@/orders/owes'
import type { RozetkaCarrier } from '../carrierParts'
import { isPaidInFull, owedOnDelivery } from '../cashOnDelivery'
import { orderTotal } from '../recipient'
import type { TypedSum } from '../typedSum'
import type { OrderParcelRecord, RzdSender, RzdSettings, RzdWaybillRequest } from '../waybillsContract'

type RozetkaOrder = Pick<
  OrderDetail,
  | 'id'
  | 'amount_total'
  | 'payment_option_name'
  | 'payment_status'
  | 'prepaid'
  | 'paid_to_carrier'
  | 'fiscal_prepay'
  | 'raw'
>

/** The number that Rozetka's own record of the order has, before the order itself does. */
export function knownNumber({ raw }: Pick<RozetkaOrder, 'raw'>): string {
  const invoice = raw?.invoices?.find(({ delivery_type }) => delivery_type === 'rozetka_delivery')
  return raw?.rz_delivery_state?.ttn || invoice?.number || ''
}

function isPaidAtStart(order: RozetkaOrder): boolean {
  const isOwed = ['cod', 'invoice'].includes(paymentKind(order.payment_option_name)) || newParcel(order).isAhead
  return isPaidInFull(order) || !isOwed
}
const insuredSum = (order: RozetkaOrder) => Math.round(orderTotal(order) ?? 0)

/** What stands in the form. A field that is `null` has not been touched and follows from the goods or the ФОП. */
export interface RzdForm extends TypedSum {
  weight: string | null
  length: string | null
  width: string | null
  height: string | null
  isPaid: boolean
  isInsured: boolean | null
  declared: string
}
export function startForm(order: RozetkaOrder): RzdForm {
  const isPaid = isPaidAtStart(order)
  return {
    weight: null,
    length: null,
    width: null,
    height: null,
    isPaid,
    isInsured: null,
    declared: String(insuredSum(order)),
    collected: isPaid ? '0' : String(owedOnDelivery({ ...order, amount_total: orderTotal(order) })),
  }
}

export const MEASURES = ['weight', 'length', 'width', 'height'] as const
type Measures = Record<(typeof MEASURES)[number], string>
const PLAIN: Measures = { weight: '1', length: '20', width: '15', height: '10' }
/** What the untouched measures show. */
export const usualMeasures = (parcel: OrderParcelRecord['parcel'] | undefined): Measures =>
  parcel ? (Object.fromEntries(MEASURES.map((name) => [name, decimalComma(parcel[name])])) as Measures) : PLAIN

/** One without a town is none: Rozetka would not know where to fetch the parcel. */
export function senderOf(settings: RzdSettings | undefined): RzdSender | undefined {
  const sender = settings?.content?.sender ?? settings?.sender
  return sender?.city ? sender : undefined
}

interface FilledForm {
  form: RzdForm
  order: RozetkaOrder
  sender: RzdSender
  measures: Measures
  isInsured: boolean
  carrier: RozetkaCarrier
}
export function rzdRequest({ form, order, sender, measures, isInsured, carrier }: FilledForm): RzdWaybillRequest {
  const [weight = null, length = null, width = null, height = null] = MEASURES.map((name) =>
    parseAmount(form[name] ?? measures[name]),
  )
  return {
    order_pk: order.id,
    weight,
    length,
    width,
    height,
    sender,
    places: 1,
    has_paid: form.isPaid,
    cost: form.isPaid ? 0 : parseAmount(form.collected),
    carrier,
    payer: 'sender',
    ...(isInsured
      ? { is_insurance_enabled: true, declared_insurance_cost: parseAmount(form.declared) || insuredSum(order) }
      : {}),
  }
}
