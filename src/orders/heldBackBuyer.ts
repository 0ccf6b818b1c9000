import { orderPhase } from '@/core/vocab/orderPhases'
import type { OrderRecord } from './order'

/** Why an order has no buyer yet: the seller would look for him elsewhere. */
export const heldBackText = (order: Pick<OrderRecord, 'marketplace' | 'status' | 'phone'>): string | null =>
  order.marketplace === 'epicentr' && orderPhase(order) === 'new' && !order.phone
    ? 'Епіцентр покаже покупця й адресу, щойно ви підтвердите замовлення.'
    : null
