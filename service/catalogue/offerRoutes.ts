import { OFFER_FILTERS, type OfferFilter, type OfferList, type SupplierOfferRecord } from '@/catalogue/supplierFeed'
import { normKey } from '@/core/format'
import { matches } from '@/core/search'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { askedPresent } from '../stock/asked'
import { articleNow, articleReader, asSeen, cardsOf } from '../stock/cardFacts'
import { leaveToSupplier } from '../stock/purchases'
import { KIT_QTY_TEXT, visibleRows } from '../stock/stockFacts'
import { piecesToSend } from '../stock/toSend'
import {
  type FeedFacts,
  markSynced,
  type OfferFacts,
  offerKey,
  offersLinkedTo,
  offersOf,
  syncOffer,
  takeOffSale,
  targetPrice,
  targetQty,
} from './feedFacts'
import { askedFeed, needSyncRights } from './feedRoutes'

const FILTERS: Record<OfferFilter, (offer: SupplierOfferRecord) => unknown> = {
  all: () => true,
  available: (offer) => offer.available,
  unlinked: (offer) => !offer.linked_sku && !offer.gone,
  suggested: (offer) => offer.suggest_sku,
  linked: (offer) => offer.linked_sku,
  changed: (offer) => offer.prev_price !== null && offer.prev_price !== offer.price,
  gone: (offer) => offer.gone,
}

/** A row follows one offer at most, and a kit follows its components. */
function obstacleTo(store: Store, sku: string, offer?: OfferFacts): string | null {
  if (store.kit.get(sku)) return `${sku} — ${KIT_QTY_TEXT}`
  const other = offersLinkedTo(store, sku).find(({ id }) => id !== offer?.id)
  return other ? `${sku} уже звʼязано з товаром «${other.name}»` : null
}

/** Finds the seller's free row with an offer's article or barcode, unless another offer has exactly that article. */
function suggester(store: Store, feed: FeedFacts) {
  const readArticle = articleReader(store, asSeen)
  const listed = new Set(offersOf(store, feed).map(({ sku, gone }) => (gone ? '' : normKey(sku))))
  const articles = new Map(visibleRows(store).map(({ id }) => [normKey(id), id]))
  return ({ sku, linked_sku, gone }: OfferFacts) => {
    const article = normKey(readArticle(sku ?? ''))
    const isOthers = article !== normKey(sku) && listed.has(article)
    const found = linked_sku || gone || isOthers ? undefined : articles.get(article)
    return found && !obstacleTo(store, found) ? found : null
  }
}

/** The seller's own pieces: they stay on sale without the price list. */
function ownBeside(store: Store, linked: string | null): number | undefined {
  const row = store.stock.get(articleNow(store, linked ?? ''))
  return row && Math.max(0, row.qty ?? 0)
}

function offerRecords(store: Store, feed: FeedFacts): SupplierOfferRecord[] {
  const suggest = suggester(store, feed)
  return offersOf(store, feed)
    .toSorted((a, b) => Number(a.offer_id) - Number(b.offer_id))
    .map((offer) => {
      const { id: _id, feed: _feed, rrp: _rrp, pictures, ...known } = offer
      const suggest_sku = suggest(offer)
      const suggested = store.stock.get(suggest_sku ?? '')
      return {
        ...known,
        linked_sku: known.linked_sku && articleNow(store, known.linked_sku),
        picture: pictures[0] ?? null,
        photos: pictures.length,
        target_price: targetPrice(offer, feed),
        target_qty: targetQty(offer, feed),
        suggest_sku,
        own_qty: ownBeside(store, known.linked_sku),
        suggest_qty: suggested?.qty ?? null,
        suggest_to_send: suggested && piecesToSend(store, suggested.id),
        suggest_price: Math.max(0, ...cardsOf(store, suggest_sku ?? '').map(({ price }) => price)),
        on_rozetka: false,
      }
    })
}

const OFFER_ID = field.filled(100)
const askedOffer = (call: RouteCall<{ offer_id: string }>) =>
  call.store.supplierOffer.get(offerKey(askedFeed(call).id, call.body.offer_id)) ??
  refuse(404, 'Товару вже немає в прайсі')

const LIST = {
  q: field.cut(200),
  filter: field.oneOf(OFFER_FILTERS.map(([key]) => key)).default('all'),
  page: field.whole(1, 100_000).default(1),
  per_page: field.whole(1, 200).default(50),
}
/** `owns_none`: the pieces that the stock tells of have been the supplier's. */
const TIE = { owns_none: field.flag().default(false) }
const LINK = { ...TIE, offer_id: OFFER_ID, sku: field.text().default(''), zero_stock: field.flag().default(false) }

/** Else what his marketplaces were told of so far would be sold beside what the supplier has, and be the same pieces. */
function beginList(store: Store, feed: FeedFacts, sku: string, ownsNone: boolean, at: string) {
  const row = store.stock.get(sku)
  if (row && feed.sync_qty && !row.is_hidden && (ownsNone || row.qty === null)) leaveToSupplier(store, row, at)
}

export default [
  route('GET /api/suppliers/feeds/:id/items', { right: 'suppliers', query: LIST }, (call): OfferList => {
    const { q, filter, page, per_page } = call.query
    const all = offerRecords(call.store, askedFeed(call))
    const found = all.filter((offer) => FILTERS[filter](offer) && matches(q, offer.name, offer.sku, offer.linked_sku))
    return {
      items: found.slice((page - 1) * per_page, page * per_page),
      total: found.length,
      suggested: all.filter(FILTERS.suggested).length,
    }
  }),
  route('POST /api/suppliers/feeds/:id/link', { right: 'suppliers', body: LINK }, (call) => {
    const { store, body, at } = call
    const [feed, offer] = [askedFeed(call), askedOffer(call)]
    const linked_sku = body.sku ? askedPresent(store, body.sku).id : null
    if (linked_sku) {
      needSyncRights(call, feed)
      const obstacle = obstacleTo(store, linked_sku, offer)
      if (obstacle) refuse(409, obstacle)
    }
    // Its own price was that of the goods which it leaves.
    const isLeaving = offer.linked_sku !== null && articleNow(store, offer.linked_sku) !== linked_sku
    if (!linked_sku && body.zero_stock) call.need('stock_edit')
    if (linked_sku) beginList(store, feed, linked_sku, body.owns_none, at)
    syncOffer(store, feed, { ...offer, linked_sku, ...(isLeaving && { own_price: null }) }, at)
    if (isLeaving && offer.linked_sku && (linked_sku || body.zero_stock)) takeOffSale(store, [offer.linked_sku], at)
    markSynced(store, feed.id, at)
  }),
  route('POST /api/suppliers/feeds/:id/link-suggested', { right: 'suppliers', body: TIE }, (call) => {
    const { store, body, at } = call
    const feed = askedFeed(call)
    needSyncRights(call, feed)
    const suggest = suggester(store, feed)
    let linked = 0
    for (const offer of offersOf(store, feed)) {
      const linked_sku = suggest(offer)
      if (!linked_sku) continue
      beginList(store, feed, linked_sku, body.owns_none, at)
      syncOffer(store, feed, { ...offer, linked_sku }, at)
      linked += 1
    }
    markSynced(store, feed.id, at)
    return { linked }
  }),
  route(
    'POST /api/suppliers/feeds/:id/own-price',
    { right: 'suppliers', body: { offer_id: OFFER_ID, own_price: field.amount().nullable() } },
    (call) => {
      call.need('prices')
      const { own_price } = call.body
      if (own_price === 0) refuse(400, 'Ціна має бути більшою за 0')
      // A new price is no news of the quantity: what was sold since the last fetch stays sold.
      syncOffer(call.store, { ...askedFeed(call), sync_qty: false }, { ...askedOffer(call), own_price }, call.at)
    },
  ),
]
