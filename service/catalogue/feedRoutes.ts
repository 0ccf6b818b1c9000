import { DEFAULT_PRICING_RULES as USUAL } from '@/catalogue/pricingRules'
import type { FeedPreviewRecord, SupplierFeedRecord } from '@/catalogue/supplierFeed'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { MOST_PIECES } from '../stock/asked'
import { addFeed, type FeedFacts, hasRate, keepInFile, offersOf, suppliedGoods, takeOffSale } from './feedFacts'
import { fetchPriceList, isWebAddress, type ListedOffer, type PriceList } from './playedSuppliers'

const SAMPLE_SIZE = 20
const PIECES = field.whole(0, MOST_PIECES).nullable()
const FEED = {
  url: field.filled(2_000, 'Вставте посилання на прайс'),
  name: field.text().default(''),
  price_mode: field.oneOf(['markup', 'rrp']).default(USUAL.price_mode),
  markup_pct: field.number(-99, 10_000).nullable().default(USUAL.markup_pct),
  markup_fixed: field.number(-1_000_000, 1_000_000).nullable().default(USUAL.markup_fixed),
  round_to: field.oneOf(['none', '1', '10', '9']).default(USUAL.round_to),
  min_price: field.amount().nullable().default(null),
  available_qty: PIECES.default(USUAL.available_qty),
  qty_reserve: PIECES.default(USUAL.qty_reserve),
  sync_qty: field.flag().default(true),
  sync_price: field.flag().default(true),
}
const FEED_CHANGE = field
  .object({
    url: FEED.url,
    name: FEED.name.unwrap(),
    enabled: field.flag(),
    price_mode: FEED.price_mode.unwrap(),
    markup_pct: FEED.markup_pct.unwrap(),
    markup_fixed: FEED.markup_fixed.unwrap(),
    round_to: FEED.round_to.unwrap(),
    min_price: FEED.min_price.unwrap(),
    available_qty: PIECES,
    qty_reserve: PIECES,
    sync_qty: field.flag(),
    sync_price: field.flag(),
  })
  .partial()

export const askedFeed = ({ store, params }: RouteCall) =>
  store.supplierFeed.get(Number(params.id)) ?? refuse(404, 'Прайс не знайдено')

export function askedPriceList(address: string, round: number): PriceList {
  const list = fetchPriceList(address, round)
  return 'error' in list ? refuse(400, list.error) : list
}

function checkAddress(store: Store, url: string, ownId?: number) {
  if (!isWebAddress(url)) refuse(400, 'Посилання має починатися з https://')
  if (store.supplierFeed.where('url', url).some(({ id }) => id !== ownId)) refuse(409, 'Цей прайс уже додано')
}

function feedRecord(store: Store, feed: FeedFacts): SupplierFeedRecord {
  const { fetch, round: _round, is_moved: _isMoved, ...known } = feed
  const offers = offersOf(store, feed)
  const listed = offers.filter(({ gone }) => !gone)
  return {
    ...known,
    running: fetch !== null || store.publication.where('feed', feed.id).length > 0,
    items: listed.length,
    available: listed.filter(({ available }) => available).length,
    linked: offers.filter(({ linked_sku }) => linked_sku).length,
    gone: offers.length - listed.length,
    keeps_own_qty: true,
  }
}

function previewOf({ columns, offers }: PriceList): FeedPreviewRecord {
  const having = (has: (offer: ListedOffer) => unknown) => offers.filter(has).length
  return {
    summary: {
      count: offers.length,
      with_price: having(({ price }) => price),
      with_qty: having(({ qty }) => qty !== null),
      available: having(({ available }) => available),
      with_photos: having(({ pictures }) => pictures.length),
      with_sku: having(({ sku }) => sku),
    },
    columns,
    currencies: [...new Set(offers.map(({ currency }) => currency))].filter((code) => !hasRate(code)),
    truncated: false,
    sample: offers.slice(0, SAMPLE_SIZE),
  }
}

export default [
  route('GET /api/suppliers/feeds', { right: 'suppliers' }, ({ store }) => ({
    feeds: store.supplierFeed
      .all()
      .toSorted((a, b) => a.id - b.id)
      .map((feed) => feedRecord(store, feed)),
  })),
  route('POST /api/suppliers/preview', { right: 'suppliers', body: { url: FEED.url } }, ({ body: { url } }) =>
    playedAnswer(previewOf(askedPriceList(url, 0)), url),
  ),
  route('POST /api/suppliers/feeds', { right: 'suppliers', body: FEED }, ({ store, body, at }) => {
    checkAddress(store, body.url)
    const { id, name } = addFeed(store, body, at)
    logAction(store, 'product', `Додано прайс постачальника «${name}»`, at)
    return { id }
  }),
  route('PATCH /api/suppliers/feeds/:id', { right: 'suppliers', body: FEED_CHANGE }, (call) => {
    const feed = askedFeed(call)
    const changed = { ...feed, ...call.body }
    if (changed.url !== feed.url) changed.is_moved = true
    checkAddress(call.store, changed.url, feed.id)
    // The rules decide the stock and the prices of everything that is linked.
    if (offersOf(call.store, feed).some(({ linked_sku }) => linked_sku)) needSyncRights(call, changed)
    call.store.supplierFeed.put({ ...changed, name: changed.name || new URL(changed.url).hostname })
  }),
  route(
    'POST /api/suppliers/feeds/:id/refresh',
    { right: 'suppliers', query: { force: field.flag().default(false) } },
    (call) => {
      const feed = askedFeed(call)
      if (!feed.fetch)
        call.store.supplierFeed.put({ ...feed, fetch: { started_at: call.at, isForced: call.query.force } })
    },
  ),
  route(
    'DELETE /api/suppliers/feeds/:id',
    { right: 'suppliers', query: { zero_stock: field.flag().default(false) } },
    (call) => {
      const { store, query, at } = call
      const feed = askedFeed(call)
      if (query.zero_stock) call.need('stock_edit')
      const goods = suppliedGoods(store, feed)
      for (const offer of offersOf(store, feed)) {
        keepInFile(store, feed, offer)
        store.supplierOffer.remove(offer.id)
      }
      for (const { id } of store.publication.where('feed', feed.id)) store.publication.remove(id)
      store.supplierFeed.remove(feed.id)
      if (query.zero_stock) takeOffSale(store, goods, at)
      logAction(store, 'product', `Видалено прайс постачальника «${feed.name}»`, at)
    },
  ),
]

export function needSyncRights({ need }: RouteCall, { sync_qty, sync_price }: FeedFacts) {
  if (sync_qty) need('stock_edit')
  if (sync_price) need('prices')
}
