import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import type { OrderRecord } from '@/orders/order'
import type { OrdersAddress } from '@/orders/ordersContract'
import '@/orders/ordersContract'
import { MOST_IN_A_RUN } from '@/payments/receiptRun'

export function useStatusOptions({ id, marketplace }: OrderRecord) {
  const address =
    marketplace === 'rozetka'
      ? at('/api/orders/:id/available-statuses', { id })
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
