import { at, type BodyFor } from '@/core/api/contract'
import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys, setRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { formatRate } from '@/core/format'
import { readBefore } from '@/core/seen'
import { askForDates } from './batchData'
import { type IncomingGoodsRecord, ownQty, type StockWriteResult, stillOnTheWay } from './stock'
import './stockContract'
import { changingStock, INCOMING, readRow } from './stockData'

export const rereadIncoming = () => rereadKeys(INCOMING, '/api/master-stock')

export const refreshIncoming = () => refreshKeys(INCOMING)
const showIncoming = (record: IncomingGoodsRecord) =>
  setRead(INCOMING, (known) => known?.map((one) => (one.id === record.id ? record : one)))

export const addIncoming = (goods: BodyFor<'POST', typeof INCOMING>) =>
  changingStock(sendJson('POST', INCOMING, goods), INCOMING)

/** The list on view shows it too. */
async function incomingNow(id: number) {
  const record = (await readBefore(readOnce(INCOMING))).find((one) => one.id === id)
  if (!record) {
    void refreshIncoming()
    throw new Error('Цього товару вже немає в дорозі')
  }
  void showIncoming(record)
  return record
}

/**
 * What somebody else has received since it was `seen` must not come into stock once more. The list is not read again:
 * without this line the next press would meet goods that have just moved up, and may not have come.
 */
export async function receiveIncoming({ id, sku, ...seen }: IncomingGoodsRecord, qty: number) {
  const now = await incomingNow(id)
  if (now.qty_received !== seen.qty_received)
    throw new Error(`Частину вже оприбутковано: у дорозі лишилось ${stillOnTheWay(now)} шт`)
  const result = await changingStock(sendJson('POST', at('/api/incoming/:id/receive', { id }), { qty }))
  await showIncoming({ ...now, qty_received: now.qty_received + qty })
  void askForDates([sku])
  return result
}

/** The server takes only a total: it is reckoned from the one that stands there now. No line moves for it either. */
export async function changeOrderedBy(id: number, pieces: number) {
  const now = await incomingNow(id)
  const qty_ordered = now.qty_ordered + pieces
  await changingStock(sendJson('PATCH', at('/api/incoming/:id', { id }), { qty_ordered }))
  await showIncoming({ ...now, qty_ordered })
}
/** What of the awaited goods `work` brings into stock, where its answer names only their number. */
export async function watchArrivals<Answer>(awaited: readonly IncomingGoodsRecord[], work: () => Promise<Answer>) {
  const articles = [...new Set(awaited.map(({ sku }) => sku))]
  // Whoever can't be asked now has come to nothing that is known: the work itself is done all the same.
  const countAll = () => Promise.all(articles.map((sku) => readRow(sku).catch(() => undefined)))
  const before = await countAll()
  const answer = await work()
  const after = await countAll()
  const arrived = articles.flatMap((sku, place) => {
    const [had, has] = [before[place], after[place]]
    const qty = had && has ? (ownQty(has) ?? 0) - (ownQty(had) ?? 0) : 0
    return qty > 0 ? [{ sku, qty }] : []
  })
  return { answer, arrived }
}

export function priceText({ unit_cost, currency }: IncomingGoodsRecord): string {
  if (unit_cost === undefined) return '—'
  return unit_cost > 0 ? `${formatRate(unit_cost)} ${currency === 'USD' ? '$' : '₴'}/шт` : 'без ціни'
}

/** So many pieces of this order have come. Gives how many were not on their way. */
async function whileOnTheWay(
  id: number,
  pieces: number,
  work: (record: IncomingGoodsRecord, qty: number) => Promise<unknown>,
) {
  const record = (await readOnce(INCOMING)).find((one) => one.id === id)
  const qty = record ? Math.min(pieces, stillOnTheWay(record)) : 0
  if (record && qty > 0) await work(record, qty)
  return pieces - qty
}
/** They are in stock by another way. */
export const takeOffTheWay = (id: number, pieces: number) =>
  whileOnTheWay(id, pieces, (record, qty) =>
    qty === stillOnTheWay(record) ? dropIncoming(id) : changeOrderedBy(id, -qty),
  )
/** They come into stock for what they were ordered for, also where that is hidden from who takes them in. */
export async function receiveOnTheWay(id: number, pieces: number) {
  let last: StockWriteResult | undefined
  const left = await whileOnTheWay(id, pieces, async (record, qty) => {
    last = await receiveIncoming(record, qty)
  })
  if (left > 0) throw new Error(`${left} шт там уже немає`)
  return last
}
export const dropIncoming = (id: number) => changingStock(sendJson('DELETE', at('/api/incoming/:id', { id })), INCOMING)
