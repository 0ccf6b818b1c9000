import { finishPrice, markedUpPrice, type PricingRules, sellableQty } from '@/catalogue/pricingRules'
import { FORCE_WORDS, type SupplierFeedRecord, type SupplierOfferRecord } from '@/catalogue/supplierFeed'
import { pluralUk } from '@/core/format'
import { tellByDay } from '../automations/dayNews'
import { endOutage, tellSyncError } from '../automations/outages'
import { HOUR, shownDay } from '../core/days'
import { type Due, progressOf } from '../core/due'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { playsIn } from '../core/played'
import {
  allArticlesOf,
  articleNow,
  cardsOf,
  changeCardPrice,
  type ListingFacts,
  pushErrors,
  sellingCard,
} from '../stock/cardFacts'
import { NBU_RATES } from '../stock/rates'
import { tellListed } from '../stock/stockFacts'
import { fetchPriceList, type ListedOffer } from './playedSuppliers'

export interface FeedFacts extends Omit<SupplierFeedRecord, 'running' | 'items' | 'available' | 'linked' | 'gone'> {
  /** The fetch that is under way. */
  fetch: { started_at: string; isForced: boolean } | null
  /** How many fetches have succeeded. */
  round: number
  /** It has another address since its last fetch. */
  is_moved?: boolean
}

type OfferState = Pick<
  SupplierOfferRecord,
  | 'prev_price'
  | 'own_price'
  | 'gone'
  | 'linked_sku'
  | 'sync_note'
  | 'prom_status'
  | 'prom_error'
  | 'rz_status'
  | 'rz_error'
  | 'on_epicentr'
>
export interface OfferFacts extends ListedOffer, OfferState {
  /** "<feed>:<offer>". */
  id: string
  feed: number
}

declare module '../core/facts' {
  interface Facts {
    supplierFeed: FeedFacts
    supplierOffer: OfferFacts
    /** What has left its list while it stood in the seller's file for Epicentr, by its number there. */
    formerOffer: Pick<OfferFacts, 'name' | 'category' | 'pictures'> & { id: string; article: string; price: number }
  }
}

const FETCH_MS = 3_000
const SLOW_FETCH_MS = 40_000
/** A list that has lost more than this share of its offers is more likely broken than sold out. */
const MOST_LOST = 0.5

const UNTOUCHED: OfferState = {
  prev_price: null,
  own_price: null,
  gone: false,
  linked_sku: null,
  sync_note: null,
  prom_status: null,
  prom_error: null,
  rz_status: null,
  rz_error: null,
  on_epicentr: false,
}

export const offerKey = (feed: number, offerId: string | number) => `${feed}:${offerId}`
export const offersOf = (store: Store, { id }: FeedFacts) => store.supplierOffer.where('feed', id)

const RATES: Readonly<Record<string, number>> = NBU_RATES
export const hasRate = (currency: string) => currency in RATES
/** Null for a currency without a rate. */
export function inHryvnias(price: number | null, currency: string): number | null {
  const rate = RATES[currency]
  return rate && price !== null ? rounded(price * rate) : null
}

export function targetPrice(offer: OfferFacts, rules: PricingRules): number | null {
  if (offer.own_price !== null) return offer.own_price
  const rate = RATES[offer.currency]
  const base = rules.price_mode === 'rrp' ? offer.rrp : offer.price
  if (!rate || base === null) return null
  return rounded((rules.price_mode === 'rrp' ? finishPrice : markedUpPrice)(base * rate, rules))
}
export const targetQty = (offer: OfferFacts, rules: PricingRules) => (offer.gone ? 0 : sellableQty(offer, rules))

/** What an offer is called; its card counts under the row that this means. */
export const articleOfOffer = (offer: OfferFacts) => offer.linked_sku ?? offer.sku ?? `P${offer.feed}-${offer.offer_id}`
export const numberInFile = ({ feed, offer_id }: OfferFacts) => `${feed}-${offer_id}`
/** Without a last word on them, Epicentr would go on selling the pieces that it has heard of. */
export function keepInFile(store: Store, feed: FeedFacts, offer: OfferFacts) {
  const { name, category, pictures, on_epicentr } = offer
  const price = targetPrice(offer, feed)
  const goods = { id: numberInFile(offer), article: articleOfOffer(offer), name, category, pictures }
  if (on_epicentr && price) store.formerOffer.put({ ...goods, price })
}

/** Returns what went wrong. */
function pushPrice(store: Store, sku: string, price: number | null): string[] {
  if (!price) return ['Ціну не оновлено — задайте свою ціну в гривнях']
  const row = store.stock.get(sku)
  if (row && row.price !== price) store.stock.put({ ...row, price })
  return cardsOf(store, sku).flatMap((card) =>
    card.price === price ? [] : (changeCardPrice(store, card, { price }) ?? []),
  )
}

/** Also those that were linked to an earlier article of these goods. */
export const offersLinkedTo = (store: Store, sku: string): OfferFacts[] =>
  allArticlesOf(store, sku).flatMap((article) => store.supplierOffer.where('linked_sku', article))

function pushOffer(store: Store, feed: FeedFacts, offer: OfferFacts, linked: string, at: string): string[] {
  const sku = articleNow(store, linked)
  const row = store.stock.get(sku)
  if (!row) return [`Артикулу ${sku} вже немає на Складі`]
  // Several may lead to the same goods by now: none of them speaks for these until the seller has chosen one.
  const other = sku === linked ? undefined : offersLinkedTo(store, sku).find(({ id }) => id !== offer.id)
  if (other) return [`${linked} тепер рахується як ${sku}, а його звʼязано з товаром «${other.name}»`]
  if (row.is_hidden) return ['Товар приховано — Kordyx його не оновлює']
  const told = feed.sync_qty ? tellListed(store, row, targetQty(offer, feed), at) : undefined
  return [
    ...(told ? pushErrors(store, told) : []),
    ...(feed.sync_price && !offer.gone ? pushPrice(store, sku, targetPrice(offer, feed)) : []),
  ]
}

/** The offer that these goods are linked to, whether or not its price list is read by itself. */
function offerBehind(store: Store, sku: string) {
  const offers = offersLinkedTo(store, sku)
  const offer = offers.length > 1 ? offers.find(({ linked_sku }) => linked_sku === sku) : offers[0]
  const feed = offer && store.supplierFeed.get(offer.feed)
  return offer && feed ? { feed, offer } : undefined
}
/** The price list that keeps these goods in step. */
export function listBehind(store: Store, sku: string) {
  const behind = offerBehind(store, sku)
  return behind?.feed.enabled ? behind : undefined
}
/** Whoever changes the price of a price list's goods means it: the list's next one must not take its place. */
export function keepOwnPrice(store: Store, card: Pick<ListingFacts, 'sku' | 'price'>, price: number) {
  if (price === card.price) return
  const { feed, offer } = offerBehind(store, card.sku) ?? {}
  if (feed?.sync_price && offer) store.supplierOffer.put({ ...offer, own_price: price })
}

/** Before an own product is made: its price is meant as well, where these goods have cost another one so far. */
export function keepFirstPrice(store: Store, sku: string, price: number) {
  const before = sellingCard(store, sku)?.price ?? store.stock.get(sku)?.price
  if (price > 0 && before !== undefined) keepOwnPrice(store, { sku, price: before }, price)
}

/** Keeps the offer; its linked row and that row's cards take its quantity and price. */
export function syncOffer(store: Store, feed: FeedFacts, offer: OfferFacts, at: string) {
  const problems = offer.linked_sku ? pushOffer(store, feed, offer, offer.linked_sku, at) : []
  store.supplierOffer.put({ ...offer, sync_note: problems.join('; ') || null })
}

/** The articles that a price list's offers are linked to, as they count today. */
export const suppliedGoods = (store: Store, feed: FeedFacts): ReadonlySet<string> =>
  new Set(offersOf(store, feed).flatMap(({ linked_sku }) => (linked_sku ? articleNow(store, linked_sku) : [])))

/** The supplier's pieces of goods that his price list no longer keeps; those of another one stay on sale. */
export function takeOffSale(store: Store, goods: Iterable<string>, at: string) {
  const feeds = store.supplierFeed.all().filter(({ enabled, sync_qty }) => enabled && sync_qty)
  const supplied = new Set(feeds.flatMap((feed) => [...suppliedGoods(store, feed)]))
  for (const linked of goods) {
    const row = store.stock.get(articleNow(store, linked))
    if (row && !supplied.has(row.id)) tellListed(store, row, 0, at)
  }
}

/** An open list of offers is read again only when this time has moved. */
export function markSynced(store: Store, feedId: number, at: string) {
  const feed = store.supplierFeed.get(feedId)
  if (feed) store.supplierFeed.put({ ...feed, last_synced_at: at })
}

const outageOf = ({ id }: FeedFacts) => `feed ${id}`
/** The goods go on being sold by the list's last numbers. */
function tellStale(store: Store, feed: FeedFacts, reason: string, at: string) {
  const goods = feed.sync_qty || feed.sync_price ? suppliedGoods(store, feed).size : 0
  if (goods === 0) return
  const since = feed.last_synced_at ? ` з ${shownDay(feed.last_synced_at)}` : ''
  const sold = `${goods} ${pluralUk(goods, 'ваш товар продається', 'ваші товари продаються', 'ваших товарів продаються')} за старими даними`
  const text = `Прайс «${feed.name || feed.url}» не оновлюється${since}: ${sold}. ${reason}`
  tellSyncError(store, outageOf(feed), { rights: ['stock'], text }, at)
}

function tellUntied(store: Store, feed: FeedFacts, count: number, at: string) {
  const goods = pluralUk(count, 'ваш товар', 'ваші товари', 'ваших товарів')
  const text = `Прайс «${feed.name}» за новою адресою має під тими самими номерами інше, тож ${count} ${goods} відʼєднано від нього. Звʼяжіть їх знову в «Постачальниках».`
  tellByDay(store, 'by_hand', { rights: ['suppliers'], text }, at)
}

/** A fetch that fails changes no offer, stock or price. */
export function fetchFeed(store: Store, feed: FeedFacts, isForced: boolean, at: string): FeedFacts {
  const ended = { ...feed, fetch: null, last_fetched_at: at }
  function fail(last_error: string) {
    tellStale(store, feed, last_error, at)
    return store.supplierFeed.put({ ...ended, status: 'error', last_error })
  }
  const list = fetchPriceList(feed.url, feed.round)
  if ('error' in list) return fail(list.error)
  const before = offersOf(store, feed).filter(({ gone }) => !gone)
  if (!isForced && list.offers.length < before.length * MOST_LOST)
    return fail(
      `У прайсі лишилось товарів: ${list.offers.length} із ${before.length} — схоже на збій у постачальника, тож залишки й ціни не змінено. Якщо так і має бути, оновіть ${FORCE_WORDS}.`,
    )

  const listed = new Set(list.offers.map(({ offer_id }) => offer_id))
  for (const offer of before)
    if (!listed.has(offer.offer_id)) syncOffer(store, feed, { ...offer, gone: true, available: false }, at)
  let untied = 0
  for (const fresh of list.offers) {
    const id = offerKey(feed.id, fresh.offer_id)
    const before = store.supplierOffer.get(id)
    // Another supplier's site, or a new one, has other goods under the same number.
    const isOther =
      feed.is_moved && before && before.name !== fresh.name && (before.sku !== fresh.sku || fresh.sku === null)
    if (isOther) {
      if (before.linked_sku) untied++
      syncOffer(store, feed, { ...before, gone: true }, at)
      keepInFile(store, feed, before)
    }
    const known = isOther ? undefined : before
    const prev_price = known && known.price !== fresh.price ? known.price : (known?.prev_price ?? null)
    // A price of the seller's own may differ from place to place, and a list has no news of it.
    const hasNews = (known?.own_price ?? null) === null
    syncOffer(
      store,
      hasNews ? feed : { ...feed, sync_price: false },
      { ...UNTOUCHED, ...known, ...fresh, id, feed: feed.id, prev_price, gone: false },
      at,
    )
  }
  if (untied > 0) tellUntied(store, feed, untied, at)
  endOutage(store, outageOf(feed))
  return store.supplierFeed.put({
    ...ended,
    is_moved: undefined,
    status: 'ok',
    last_error: null,
    last_synced_at: at,
    round: feed.round + 1,
  })
}

export function addFeed(store: Store, known: PricingRules & Pick<FeedFacts, 'name' | 'url'>, at: string): FeedFacts {
  return store.supplierFeed.put({
    ...known,
    id: store.supplierFeed.nextId(),
    name: known.name || new URL(known.url).hostname,
    enabled: true,
    status: 'new',
    last_error: null,
    last_fetched_at: null,
    last_synced_at: null,
    fetch: { started_at: at, isForced: false },
    round: 0,
  })
}

/** A fetch that was asked for ends; a feed that nobody asked about is fetched every hour. */
export const fetchDueFeeds: Due = ({ store, now, at }) => {
  for (const feed of store.supplierFeed.all()) {
    const lastsMs = playsIn('slow', feed.url) ? SLOW_FETCH_MS : FETCH_MS
    const isDue = feed.fetch
      ? progressOf(feed.fetch.started_at, now, lastsMs).isOver
      : feed.enabled && progressOf(feed.last_fetched_at ?? at, now, HOUR).isOver
    if (isDue) fetchFeed(store, feed, feed.fetch?.isForced ?? false, at)
  }
}
