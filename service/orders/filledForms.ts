import type { PersonName } from '@/core/personName'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { Store } from '../core/facts'
import { refuse } from '../core/refusal'
import { correctedBuyer } from '../crm/buyerNames'
import { editOrder, type OrderFacts } from './orderFacts'

declare module '../core/facts' {
  interface Facts {
    /** A buyer's form that has become an order: sent again, it makes no second one until that is cancelled. */
    landingForm: { id: string; order_id: number; goods?: string }
  }
}

interface Filled {
  id: string
  /** What was chosen in it. */
  goods: string
  buyer: PersonName & { phone: string }
  delivery_address: string
}

/** The order that a form has become, when its answer got lost. The buyer may have corrected himself before he sent it again. */
export function orderOfForm(store: Store, { id, goods, buyer, delivery_address }: Filled, at: string) {
  const known = store.landingForm.get(id)
  const order = store.order.get(known?.order_id ?? -1)
  if (!order || isCanceledStatus(order.status)) return undefined
  if (known?.goods !== undefined && known.goods !== goods)
    refuse(
      409,
      `Замовлення №${order.order_id} вже прийнято, але з іншим товаром чи розміром. Скажіть про зміну, коли вам зателефонують.`,
    )
  if (order.ttn) return order
  const { first_name: client_first_name, last_name: client_last_name, phone } = buyer
  const customer_id = correctedBuyer(store, order, { ...buyer, email: order.email }, at)
  return editOrder(store, order, { delivery_address, client_first_name, client_last_name, phone, customer_id }, at)
}

export const noteForm = (store: Store, { id, goods }: Pick<Filled, 'id' | 'goods'>, { id: order_id }: OrderFacts) =>
  store.landingForm.put({ id, order_id, goods })
