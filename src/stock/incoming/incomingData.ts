import { rereadKeys } from '@/core/api/reads'
import { sendJson, type WriteMethod } from '@/core/api/requests'
import type { PurchaseCurrency, StockWriteResult } from '../stock'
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
export const changeOrderedQty = (id: number, qty_ordered: number) => send('PATCH', `/${id}`, { qty_ordered })
export const dropIncoming = (id: number) => send('DELETE', `/${id}`)
