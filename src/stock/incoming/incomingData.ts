import { rereadKeys } from '@/core/api/reads'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import type { IncomingGoodsRecord, PurchaseCurrency, StockWriteResult } from '../stock'
import { changingStock, INCOMING } from '../stockData'

const send = <T>(method: WriteMethod, path: string, body?: object) =>
  changingStock(sendJson<T>(method, INCOMING + path, body), INCOMING)

export const rereadIncoming = () => rereadKeys(INCOMING, '/api/master-stock')

interface NewIncoming {
  sku: string
  name?: string
  qty: number
  unit_cost: number
  currency: PurchaseCurrency
  supplier_name?: string
}
export const addIncoming = (goods: NewIncoming) => send('POST', '', goods)
export const receiveIncoming = (id: number, qty: number) => send<StockWriteResult>('POST', `/${id}/receive`, { qty })
/** The server takes only a total: it is reckoned from the one that stands there now. */
export async function changeOrderedBy(id: number, pieces: number) {
  const records = await readOnce<IncomingGoodsRecord[]>(INCOMING)
  const record = records.find((one) => one.id === id)
  if (!record) throw new Error('Цього товару вже немає в дорозі')
  await send('PATCH', `/${id}`, { qty_ordered: record.qty_ordered + pieces })
}
export const dropIncoming = (id: number) => send('DELETE', `/${id}`)
