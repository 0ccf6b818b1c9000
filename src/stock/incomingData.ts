import { at, type BodyFor } from '@/core/api/contract'
import { refreshKeys, rereadKeys } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { askForDates } from './batchData'
import type { IncomingGoodsRecord } from './stock'
import './stockContract'
import { changingStock, INCOMING } from './stockData'

const changing = <T>(write: Promise<T>) => changingStock(write, INCOMING)

export const rereadIncoming = () => rereadKeys(INCOMING, '/api/master-stock')

export const addIncoming = (goods: BodyFor<'POST', typeof INCOMING>) => changing(sendJson('POST', INCOMING, goods))
export async function receiveIncoming({ id, sku }: Pick<IncomingGoodsRecord, 'id' | 'sku'>, qty: number) {
  const result = await changing(sendJson('POST', at('/api/incoming/:id/receive', { id }), { qty }))
  void askForDates([sku])
  return result
}
/** The server takes only a total: it is reckoned from the one that stands there now. */
export async function changeOrderedBy(id: number, pieces: number) {
  const records = await readOnce(INCOMING)
  const record = records.find((one) => one.id === id)
  if (!record) throw new Error('Цього товару вже немає в дорозі')
  await changing(sendJson('PATCH', at('/api/incoming/:id', { id }), { qty_ordered: record.qty_ordered + pieces }))
}
export const dropIncoming = (id: number) =>
  // A refusal is news too: somebody else may have received it.
  sendJson('DELETE', at('/api/incoming/:id', { id })).finally(() => refreshKeys(INCOMING, '/api/master-stock'))
