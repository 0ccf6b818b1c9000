import { parseAmount } from '@/core/format'
import { type OrderDetail, parcelRecipient } from '@/orders/order'
import { newParcel } from '@/orders/owes'
import { dueOf } from '../cashOnDelivery'
import { orderTotal } from '../recipient'
import type { TypedSum } from '../typedSum'
import type { MeestWaybillRequest } from '../waybillsContract'

export interface MeestForm extends TypedSum {
  name: string
  phone: string
  /** In place of the branch that the order came with. */
  branch: { id: string; label: string } | null
  weight: string
  declared: string
  isCollected: boolean
  isPaidByReceiver: boolean
}

/** The branch that the order came with. */
export function ownBranch({ raw }: Pick<OrderDetail, 'raw'>): string {
  const { provider, recipient_warehouse_id, recipient_address } = raw?.delivery_provider_data ?? {}
  return provider === 'meest_express' ? recipient_warehouse_id || recipient_address?.warehouse_id || '' : ''
}

export function startForm(order: OrderDetail): MeestForm {
  const { recipient_first_name, recipient_last_name, client_first_name, client_last_name } = order
  const isNamed = Boolean(recipient_first_name || recipient_last_name)
  const name = isNamed ? [recipient_last_name, recipient_first_name] : [client_last_name, client_first_name]
  const owed = dueOf(order)
  return {
    name: name.filter(Boolean).join(' '),
    phone: parcelRecipient(order).phone ?? '',
    branch: null,
    weight: '1',
    declared: String(orderTotal(order) ?? ''),
    isCollected: newParcel(order).collects > 0,
    collected: owed > 0 ? String(owed) : '',
    isPaidByReceiver: true,
  }
}

export const meestRequest = (order: Pick<OrderDetail, 'id'>, form: MeestForm): MeestWaybillRequest => ({
  order_pk: order.id,
  recipient_name: form.name.trim(),
  recipient_phone: form.phone.trim(),
  branch_id: form.branch?.id ?? null,
  weight: parseAmount(form.weight) || 1,
  declared_price: parseAmount(form.declared),
  cod: form.isCollected,
  cod_amount: form.isCollected ? parseAmount(form.collected) : null,
  receiver_pays: form.isPaidByReceiver,
})
