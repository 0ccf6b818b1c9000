/*
 * Turns a supplier's price file into listing drafts, one card every two seconds. The routes
 * preview the file, try one row as a test draft, or start a batch whose goods are stored apart
 * under the same id. advanceBatches then works through the running batches by the clock; done +
 * failed is its place in the list, so the stored goods must keep their order. Articles that have a
 * card or wait in a batch are handed to the file reader each time.
 */
import type { ListingBatchRecord } from '@/ai_cards/priceBatch'
import { normKey } from '@/core/format'
import { askAi, tryAi } from '../core/ai'
import { later } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { type Asked, refuse, route } from '../core/route'
import { readTable } from '../core/tables'
import { addDraft, draftRecord, putDraft, refuseDemo } from './draftFacts'
import { writeListing } from './playedWriter'
import { PRICING, type PricedItem, readPriceFile } from './priceFile'

declare module '../core/facts' {
  interface Facts {
    listingBatch: ListingBatchRecord & { next_at: string }
    /** Apart from their batch, which is written anew with every card; gone when it ends. */
    listingBatchItems: { id: number; items: PricedItem[] }
  }
}

const CARD_MS = 2_000
const NOTHING_NEW = 'У файлі немає товарів, які ще не мають картки'
const right = 'listing'
const prepare = ({ upload }: Asked) => readTable(upload.needFile())

/** The articles that have a card, or will have one soon: the supplier's next list names them again. */
function cardedArticles(store: Store, isTried: boolean): ReadonlySet<string> {
  // While a file is being tried, test drafts do not count as cards, so the tried goods stay in the
  // list and row numbers do not shift.
  const drafts = store.listingDraft.all().filter(({ isTest }) => !(isTried && isTest))
  const coming = store.listingBatchItems.all().flatMap(({ items }) => items)
  // An empty article is dropped, so goods without one are not taken for each other.
  return new Set([...drafts, ...coming].flatMap(({ sku }) => normKey(sku) || []))
}
const requestOf = ({ name, description }: PricedItem) => ({
  feature: 'listing_batch',
  prompt: `${name}\n${description}`,
})

function cardOf(item: PricedItem) {
  const { title_variants: titles, description, specs, keywords } = writeListing({ ...item, title: item.name })
  const offer = { photos: item.pictures, price: item.sale_price, sku: item.sku, quantity: item.qty ?? 1 }
  return { title: titles[0] ?? item.name, titles, description, characteristics: specs, keywords, ...offer }
}

export const advanceBatches: Due = ({ store, at }) => {
  for (const batch of store.listingBatch.where('status', 'running')) {
    if (batch.next_at > at) continue
    let { done, failed, next_at } = batch
    for (const item of store.listingBatchItems.get(batch.id)?.items.slice(done + failed) ?? []) {
      // Catches up on the time since the last run. With next_at at 12:00:02 and the clock at
      // 12:00:07 it makes the cards due at :02, :04 and :06, then stops at :08.
      if (next_at > at) break
      const card = tryAi(store, requestOf(item), next_at, () => cardOf(item))
      if (card) {
        addDraft(store, card, next_at)
        done++
      } else failed++
      // A failed card uses up its two seconds as well, and it counts towards the total, so a batch
      // with failures still ends.
      next_at = later(next_at, CARD_MS)
    }
    const isOver = done + failed >= batch.total
    store.listingBatch.put({ ...batch, done, failed, next_at, status: isOver ? 'done' : 'running' })
    if (isOver) store.listingBatchItems.remove(batch.id)
  }
}

function steer(store: Store, id: number, status: ListingBatchRecord['status'], at: string) {
  const batch = store.listingBatch.get(id) ?? refuse(404, 'Пачку не знайдено')
  if (batch.status !== 'running' && batch.status !== 'paused') refuse(409, 'Пачку вже завершено')
  if (status === 'canceled') store.listingBatchItems.remove(id)
  // The clock starts anew, so a resumed batch does not catch up on its pause: ten minutes would
  // otherwise mean 300 cards at once.
  return { batch: store.listingBatch.put({ ...batch, status, next_at: later(at, CARD_MS) }) }
}

const CONTROLS = [
  ['pause', 'paused'],
  ['resume', 'running'],
  ['cancel', 'canceled'],
] as const

export default [
  route('GET /api/listing/batch', { right }, ({ store }) => ({
    items: [...store.listingBatch.all()].sort((one, other) => other.id - one.id),
  })),
  route(
    'POST /api/listing/batch/preview',
    { right, body: PRICING, prepare },
    ({ store, prepared, body }) => readPriceFile(prepared, body, cardedArticles(store, true)).preview,
  ),
  route(
    'POST /api/listing/batch/test',
    { right, body: { ...PRICING, row: field.id().default(0) }, prepare },
    (call) => {
      refuseDemo(call)
      const { store, body, at } = call
      const { items } = readPriceFile(call.prepared, body, cardedArticles(store, true))
      const item = items[body.row] ?? refuse(400, NOTHING_NEW)
      const card = askAi(store, requestOf(item), at, () => cardOf(item))
      return { draft: draftRecord(store, addDraft(store, { ...card, isTest: true }, at), at) }
    },
  ),
  route(
    'POST /api/listing/batch',
    { right, body: { ...PRICING, skip_first: field.flag().default(false) }, prepare },
    (call) => {
      refuseDemo(call)
      const { store, body, at } = call
      const found = readPriceFile(call.prepared, body, cardedArticles(store, body.skip_first)).items
      // With skip_first, test drafts were not counted as cards above, so the first goods are still
      // in the list and are cut off here.
      const items = found.slice(body.skip_first ? 1 : 0)
      if (items.length === 0) refuse(400, NOTHING_NEW)
      // From here on the tried drafts are ordinary ones, and their articles count as carded in
      // previews too. This comes after the check for an empty list, so a refused start leaves them
      // as they were.
      for (const draft of store.listingDraft.all()) if (draft.isTest) putDraft(store, { ...draft, isTest: false })
      const id = store.listingBatch.nextId()
      store.listingBatchItems.put({ id, items })
      const filename = call.upload.needFile().name.slice(0, 200)
      const counts = { total: items.length, done: 0, failed: 0 }
      return {
        batch: store.listingBatch.put({
          id,
          filename,
          status: 'running',
          ...counts,
          created_at: at,
          next_at: later(at, CARD_MS),
        }),
      }
    },
  ),
  ...CONTROLS.map(([control, status]) =>
    route(`POST /api/listing/batch/:id/${control}`, { right }, ({ store, params, at }) =>
      steer(store, Number(params.id), status, at),
    ),
  ),
]
