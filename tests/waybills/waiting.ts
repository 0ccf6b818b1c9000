import type { OrderRecord } from '../../src/orders/order'

/** An order that needs its Nova Poshta waybill, of the ФОП whose sender is set up. */
export const isWaiting = ({ ttn, is_canceled, delivery_provider, shop_id }: OrderRecord) =>
  !ttn && !is_canceled && delivery_provider === 'Нова Пошта' && shop_id === 1
