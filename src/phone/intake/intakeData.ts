import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { parseAmount } from '@/core/format'
import type { IntakeLine } from '@/stock/intake'
import type { PurchaseCurrency } from '@/stock/stock'
import '@/stock/stockContract'

import { refreshGoods } from '../screen_kit/workData'

const INCOMING = '/api/incoming'

export const useDeliveries = () => useRead(INCOMING)

/** Ends when the screen shows the change: until then a second press would act on the old state. */
async function changing(write: Promise<unknown>) {
  await write
  await refreshGoods()
}

interface NewDelivery {
  sku: string
  name: string
  qty: number
  unit_cost: number | null
  currency: PurchaseCurrency
  supplier_name: string | null
}
export const addDelivery = (delivery: NewDelivery) => changing(sendJson('POST', INCOMING, delivery))
export const receiveDelivery = (id: number, qty: number) =>
  changing(sendJson('POST', `${INCOMING}/${id}/receive`, { qty }))
export const cancelDelivery = (id: number) => sendJson('DELETE', `${INCOMING}/${id}`).finally(refreshGoods)

export const linkCode = (code: string, sku: string) => sendJson('POST', '/api/scan/link', { code, sku })

export function takeIntoStock(lines: readonly IntakeLine[]) {
  const items = lines
    .filter(({ qty }) => qty > 0)
    .map(({ sku, qty, cost }) => ({ sku, qty, unit_cost: parseAmount(cost) ?? undefined }))
  return changing(sendJson('POST', '/api/scan/intake', { items }))
}
