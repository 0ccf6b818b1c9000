import { later } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { shopUnheardText } from '../shops/cabinets'
import { articleNow } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { rowOf, tellListed } from '../stock/stockFacts'
import { articleOfOffer, type FeedFacts, markSynced, type OfferFacts, targetPrice, targetQty } from './feedFacts'
import type { CategoryMarket } from './marketCategories'

/** Offers on their way to a marketplace; the record goes when they are there. */
interface PublicationFacts {
  id: number
  feed: number
  market: CategoryMarket
  shop_id: number
  offers: string[]
  /** Until then it waits for the shop's earlier import. */
  starts_at: string
  isStarted: boolean
}
declare module '../core/facts' {
  interface Facts {
    publication: PublicationFacts
  }
}

const LASTS_MS = 8_000
const endOf = ({ starts_at }: PublicationFacts) => later(starts_at, LASTS_MS)

const STEPS = {
  prom: {
    waiting: { prom_status: 'queued', prom_error: null },
    started: { prom_status: 'publishing', prom_error: null },
  },
  rozetka: { waiting: { rz_status: 'queued', rz_error: null }, started: { rz_status: 'creating', rz_error: null } },
} as const

function markOffers(store: Store, job: PublicationFacts, at: string) {
  const step = STEPS[job.market][job.isStarted ? 'started' : 'waiting']
  for (const id of job.offers) {
    const offer = store.supplierOffer.get(id)
    if (offer) store.supplierOffer.put({ ...offer, ...step })
  }
  markSynced(store, job.feed, at)
}

/** Prom runs one import of a shop at a time. */
export function startPublication(
  store: Store,
  known: Omit<PublicationFacts, 'id' | 'starts_at' | 'isStarted'>,
  at: string,
) {
  const earlier = store.publication.where('shop_id', known.shop_id).filter(({ market }) => market === 'prom')
  const starts_at = (known.market === 'prom' && earlier.map(endOf).sort().at(-1)) || at
  const job = store.publication.put({ ...known, id: store.publication.nextId(), starts_at, isStarted: starts_at <= at })
  markOffers(store, job, at)
  return job
}

function publishOffer(
  store: Store,
  feed: FeedFacts,
  offer: OfferFacts,
  job: PublicationFacts,
  at: string,
): Partial<OfferFacts> {
  const { market, shop_id } = job
  const { name, pictures, category } = offer
  const price = targetPrice(offer, feed)
  const failure = (text: string): Partial<OfferFacts> =>
    market === 'prom' ? { prom_status: 'failed', prom_error: text } : { rz_status: 'failed', rz_error: text }
  if (!store.shop.get(shop_id)) return failure('Магазин видалено')
  const unheard = shopUnheardText(store, { shop_id, marketplace: market })
  if (unheard) return failure(unheard)
  if (!price) return failure('Немає ціни в гривнях')
  if (market === 'rozetka' && pictures.length === 0) return failure('Rozetka не приймає товари без фото')

  const sku = articleNow(store, articleOfOffer(offer))
  const listed = targetQty(offer, feed)
  // A list that doesn't count them tells only what they begin with.
  const qty = rowOf(store, sku)?.qty ?? (feed.sync_qty ? 0 : listed)
  const card = { shop_id, marketplace: market, sku, name, price, qty, images: pictures, image_url: pictures[0] ?? '' }
  const linked_sku = addCard(store, card, at, { category: category ?? '' }).sku
  const row = store.stock.get(linked_sku)
  if (row && feed.sync_qty) tellListed(store, row, listed, at)
  if (market === 'rozetka') return { linked_sku, rz_status: 'created' }
  if (pictures.length > 0) return { linked_sku, prom_status: 'published' }
  return { linked_sku, prom_status: 'partial', prom_error: 'Створено без фото: у прайсі його немає' }
}

function finish(store: Store, job: PublicationFacts, at: string) {
  const feed = store.supplierFeed.get(job.feed)
  for (const id of job.offers) {
    const offer = store.supplierOffer.get(id)
    if (feed && offer) store.supplierOffer.put({ ...offer, ...publishOffer(store, feed, offer, job, at) })
  }
  store.publication.remove(job.id)
  markSynced(store, job.feed, at)
}

export const advancePublications: Due = ({ store, at }) => {
  for (const job of store.publication.all())
    if (endOf(job) <= at) finish(store, job, at)
    else if (!job.isStarted && job.starts_at <= at)
      markOffers(store, store.publication.put({ ...job, isStarted: true }), at)
}
