import type { OrderRecord } from '@/orders/order'
import { makeWaybill } from './oneWaybill'
import { makeNpWaybill } from './waybillData'

/** Nova Poshta's waybill by the defaults of the order's ФОП. Null: the order has one already. */
export const makeQuickWaybill = (order: Pick<OrderRecord, 'id' | 'marketplace'>) =>
  makeWaybill(order.id, () => makeNpWaybill(order, {}))
