import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { rereadKeys, thenRefreshed, unlessStored } from '@/core/api/freshReads'
import { patchReads, refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendForm, sendJson } from '@/core/api/requests'
import type { SharedRecord } from '@/core/api/sharedRecord'
import { formWith } from '@/core/api/upload'
import { signed } from '@/core/figures'
import { normKey } from '@/core/format'
import { having } from '@/core/merged'
import { canSeeCosts } from '@/core/rights'
import { useDebounced } from '@/core/useDebounced'
import {
  type CardKey,
  type ConflictCard,
  cardKeyOf,
  type MarketplaceCardRecord,
  type MasterStockRecord,
  priceRowKey,
  type StockWriteResult,
  withQty,
} from './stock'
import './stockContract'
import { noteSavedQty } from './rowPlaces'
import { type StockQuery, stockListQuery } from './stockList'

const LIST = '/api/master-stock'
export const INCOMING = '/api/incoming'
/** What shows a quantity. */
const QTY_KEYS = [LIST, '/api/batches']
/** The same, and whatever follows from one. */
const STOCK_KEYS = [
  ...QTY_KEYS,
  '/api/manual/products',
  '/api/sku-links',
  '/api/me/setup-status',
  '/api/products/no-sku',
  '/api/products/expired-discounts',
  '/api/products/decision',
]

export const refreshStock = () => refreshKeys(...STOCK_KEYS)
/** After a lost answer. */
export const rereadStock = () => rereadKeys(...STOCK_KEYS)

/** After a refusal, too: the goods may have been sold meanwhile, and a form that went on by the old quantity could not be mended. */
export const changingStock = <T>(write: Promise<T>, ...alsoChanged: string[]) =>
  thenRefreshed(write, QTY_KEYS, ...STOCK_KEYS, ...alsoChanged)

/** For a row, which shows its change ahead: the news of it wait for no re-read, and that also undoes a refused change. */
async function refreshingAfter(sku: string, write: Promise<StockWriteResult>) {
  try {
    const result = await write
    const { new_qty } = result
    noteSavedQty(sku, new_qty)
    // A press on "−" in another row drops the re-read: until the next one, the old quantity would come back.
    if (new_qty !== undefined) void showQtyAhead(sku, () => new_qty)
    return result
  } finally {
    void refreshStock()
  }
}

const PAUSE_MS = 120
/** A search is asked for when typing pauses: requests for each letter would hold up the last one's. */
export function useStockList(query: StockQuery) {
  const settled = useDebounced(query, PAUSE_MS)
  const isTyping = query.search !== '' && query.search !== settled.search
  const asked = isTyping ? settled : query
  const { data, error, isLoading, mutate } = useRead(at(LIST, stockListQuery(asked)), { keepPreviousData: true })
  return { data, error, isLoading: isLoading || isTyping, mutate }
}

export const useStockSearch = (text: string) =>
  useRead(text ? at(LIST, { search: text, page_size: 8 }) : null, { keepPreviousData: true })

/** Among the rows that an article finds: a short one is a part of many others. */
async function findRow<T>(sku: string, partOf: (row: MasterStockRecord) => T | undefined) {
  const page_size = 100
  for (let page = 1; ; page++) {
    const { items, total } = await readOnce(at(LIST, { search: sku, page, page_size }))
    for (const row of items) {
      const found = partOf(row)
      if (found !== undefined) return found
    }
    if (items.length === 0 || page * page_size >= total) return
  }
}
/** As the server has it now; `undefined` when the row has gone. */
export const readRow = (sku: string) => findRow(sku, (row) => (normKey(row.sku) === normKey(sku) ? row : undefined))
export const readQty = async (sku: string) => (await readRow(sku))?.qty
/** One card of a row as its marketplace has it now; none, when it has left the row. */
export const readCard = (sku: string, card: CardKey) =>
  findRow(sku, ({ variations }) => variations.find((one) => priceRowKey(one) === priceRowKey(card)))
/** The part of a card that a form has. Forms that call its fields differently have a `name` each. */
export const cardIn = <T extends object>(
  sku: string,
  card: CardKey,
  name: string,
  partOf: (card: MarketplaceCardRecord) => T,
): SharedRecord<T> => ({
  key: `${name}:${priceRowKey(card)}`,
  async read() {
    const now = await readCard(sku, card)
    return now && partOf(now)
  },
  refresh: () => refreshKeys(...STOCK_KEYS, '/api/products', '/api/competitors/watch-list'),
})
/** The own products that count in this row, under whichever article the catalogue has them. */
export const readOwnCards = async (sku: string) =>
  (await findRow(sku, (row) => (row.sku === sku ? row.variations : undefined)))?.filter(
    ({ marketplace }) => marketplace === 'manual',
  ) ?? []

/** Whoever may not see costs gets none to any screen, whatever the server tells. */
export const withoutHiddenCosts = <Row extends { unit_cost?: unknown }, Read extends { data: Row[] | undefined }>(
  read: Read,
): Read => (canSeeCosts() ? read : { ...read, data: read.data?.map((row) => ({ ...row, unit_cost: undefined })) })

export const useIncoming = () => withoutHiddenCosts(useRead(INCOMING))

/** Hryvnias per dollar, once that is known. */
export const useDollarRate = () => useRead('/api/nbu-rate', { revalidateOnFocus: false }).data?.rate || undefined

/** Shows a quantity before the server has answered; the next read settles it. */
export const showQtyAhead = (sku: string, change: (qty: number) => number) =>
  patchReads(LIST, (list) => ({
    ...list,
    items: list.items.map((row) => (row.sku === sku ? withQty(row, change(row.qty ?? 0)) : row)),
  }))

export const sendStockQty = (sku: string, qty: number, force?: true) =>
  refreshingAfter(sku, sendJson('POST', '/api/master-stock/set', { sku, qty, force }))

/** The cards that made the server refuse a new quantity by holding different ones. */
export function differingCards(problem: unknown): ConflictCard[] | null {
  if (!isRefusal(problem) || problem.status !== 409) return null
  const detail = (problem.body as { detail?: { code?: string; cards?: ConflictCard[] } } | undefined)?.detail
  return detail?.code === 'cards_differ' ? (detail.cards ?? []) : null
}

export function sendStockDelta(sku: string, delta: number) {
  const body = { sku, delta, source: 'manual_topup', note: `${signed(delta)} коригування` }
  return refreshingAfter(sku, sendJson('POST', '/api/master-stock/delta', body))
}

export function sendStockCost(sku: string, cost_price: number | null) {
  const body = { sku, cost_price, sync_to_product_costs: true }
  return changingStock(sendJson('POST', '/api/master-stock/cost', body))
}

const unlessInRow = (row: Partial<MasterStockRecord> & { sku: string }) =>
  unlessStored(at(LIST, { search: row.sku, page_size: 100 }), ({ items }) => items.some(having(row)))
export const saveStockCost = (sku: string, cost_price: number | null) =>
  sendStockCost(sku, cost_price).catch(unlessInRow({ sku, cost_price }))
export const saveOnOrder = (sku: string, on_order: boolean) =>
  thenRefreshed(
    sendJson('POST', '/api/products/on-order', { sku, on: on_order }).catch(unlessInRow({ sku, on_order })),
    `${LIST}?`,
    '/api/products/decision',
  )

export const setPriceOfCards = (sku: string, price: number, cards: CardKey[]) =>
  changingStock(sendJson('POST', '/api/stock/price-all', { sku, price, cards: cards.map(cardKeyOf) }))

export const pullCardsIntoStock = () => changingStock(sendJson('POST', '/api/master-stock/migrate-initial'))

export const sendCostsFile = (file: File) => changingStock(sendForm('/api/master-stock/costs-file', formWith(file)))
