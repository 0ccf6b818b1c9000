import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { SeenOrder } from '@/orders/seenOrder'
import type { NpCabinetAddress } from '@/waybills/npSender'
import { makeOneWaybill } from '@/waybills/oneWaybill'
import { inQuery, orderAddress, PHONE_ORDERS, sendWaybill } from '../screen_kit/workData'

export const useCabinetAddresses = (senderRef: string | null | undefined, shopId: number) =>
  useRead<{ items?: NpCabinetAddress[] }>(senderRef ? `/api/np/sender/${inQuery(senderRef)}/addresses` : null, {
    shopId,
  }).data?.items

export type ParsedRecipient = Partial<
  Record<
    'name' | 'phone' | 'city_ref' | 'city_name' | 'city_str' | 'warehouse_ref' | 'warehouse_name' | 'warehouse_num',
    string | null
  >
>
export const parseRecipient = (shop_id: number, text: string) =>
  sendJson<ParsedRecipient>('POST', '/api/np/parse-recipient', { shop_id, text })

/** Null: the order has its waybill already, and the user has been told. */
export const issueWaybill = (seen: SeenOrder, body: object) =>
  makeOneWaybill(PHONE_ORDERS, seen, () =>
    sendWaybill<{ ttn: string; warning: string }>(`${orderAddress(seen.id)}/np-ttn`, body),
  )
