import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { LabelGroup } from '@/orders/labelGroups'
import type { CancelReason, OrderList, OrderRecord, StatusChange, StatusOption } from '@/orders/order'
import type { PickLinkRecord, PickListRecord } from '@/orders/pickList'
import { apiGetBlob } from '../api'
import type { OrderRef } from '../format'
import { refreshOrders } from '../orders_tab/ordersData'
import { inQuery, orderAddress } from '../screen_kit/workData'

export function useStatusOptions({ id, marketplace }: OrderRecord) {
  const address =
    marketplace === 'rozetka'
      ? `${orderAddress(id)}/available-statuses`
      : `/api/orders/statuses?marketplace=${inQuery(marketplace)}`
  return useRead<{ statuses?: StatusOption[]; error?: string }>(address, { dedupingInterval: 0 })
}
export const useCancelReasons = (isWanted: boolean) =>
  useRead<{ reasons?: CancelReason[] }>(isWanted ? '/api/orders/cancellation_reasons?marketplace=prom' : null)

export interface StatusAnswer {
  status?: string | number
}
export async function saveStatus(id: number, change: StatusChange) {
  const answer = await sendJson<StatusAnswer>('PATCH', `${orderAddress(id)}/status`, change)
  void refreshOrders()
  return answer
}

const MOST_IN_A_RUN = 200
/** How many receipts a run over this list would ask for. */
export function useRunSize(listUrl: string, shopId: number | undefined): number {
  const { data } = useRead<OrderList>(listUrl.replace(/page_size=\d+/, 'page_size=1'), { shopId, dedupingInterval: 0 })
  return Math.min(data?.total ?? 0, MOST_IN_A_RUN)
}

export const makePickList = (orders: readonly OrderRef[]) =>
  sendJson<PickListRecord>('POST', '/api/orders/pick-list', { orders })
export const makePickLink = (orders: readonly OrderRef[]) =>
  sendJson<PickLinkRecord>('POST', '/api/pick-links', { orders })
export const postRevocation = (linkId: number) => sendJson('POST', `/api/pick-links/${linkId}/revoke`)

export function readLabels(group: LabelGroup): Promise<Blob> {
  if (group.print === 'np') return apiGetBlob(`/api/np/print-pdf?ttns=${group.ttns.map(inQuery).join(',')}`)
  if (group.print === 'up') return apiGetBlob(`/api/ukrposhta/ttn/${inQuery(group.uuid)}/label`)
  const init = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(group.ttns) }
  return apiGetBlob(`/api/rz-delivery/labels/batch?shop_id=${group.shopId}`, init)
}
