import { at } from '@/core/api/contract'
import { markedKey, useRead } from '@/core/api/reads'
import type { OrderRecord } from '@/orders/order'
import type { OrdersAddress } from '@/orders/ordersContract'
import '@/orders/ordersContract'
import { MOST_IN_A_RUN } from '@/payments/receiptRun'

/** Rozetka allows other steps from each status: those from the last one would stand there until the new ones come. */
export function useStatusOptions({ id, marketplace, status }: OrderRecord) {
  const address =
    marketplace === 'rozetka'
      ? markedKey(at('/api/orders/:id/available-statuses', { id }), `from-${status}`)
      : at('/api/orders/statuses', { marketplace })
  return useRead(address, { dedupingInterval: 0 })
}

/** How many receipts a run over this list would ask for. */
export function useRunSize(listUrl: OrdersAddress, shopId: number | undefined): number {
  const { data } = useRead(listUrl.replace(/page_size=\d+/, 'page_size=1') as OrdersAddress, {
    shopId,
    dedupingInterval: 0,
  })
  return Math.min(data?.total ?? 0, MOST_IN_A_RUN)
}
