import { at } from '@/core/api/contract'
import { markedKey, useRead } from '@/core/api/reads'
import type { OrderRecord } from '@/orders/order'
import '@/orders/ordersContract'

/** Rozetka allows other steps from each status: those from the last one would stand there until the new ones come. */
export function useStatusOptions({ id, marketplace, status }: OrderRecord) {
  const address =
    marketplace === 'rozetka'
      ? markedKey(at('/api/orders/:id/available-statuses', { id }), `from-${status}`)
      : at('/api/orders/statuses', { marketplace })
  return useRead(address, { dedupingInterval: 0 })
}
