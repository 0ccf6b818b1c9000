/*
 * Keeps market analysis runs and carries them through their life. A run is stored as queued, and
 * advanceRuns moves it to running and then hands it to finishRun, which stores either an error or
 * a success with the seller's own goods fixed as they stood. The product list itself is not
 * stored: productsOfRun builds it again from the address, the count and a day, then lays the own
 * goods over it. The store is the shared state, and runRecord turns a stored run into what clients
 * get.
 */
import type { MarketRunRecord } from '@/products/marketRun'
import { kyivDay, later } from '../core/days'
import { type Due, progressOf } from '../core/due'
import type { Store } from '../core/facts'
import { hasWord } from '../core/played'
import { cardPrice, shopNameOf } from '../stock/cardFacts'
import { chance } from './chance'
import { isTracked } from './listings'
import { offerUrl } from './playedCompetitors'
import { type PlayedProduct, playedProducts, sellerId, topicOf } from './playedMarket'

/**
 * Clients know no queued status, so it exists only on the stored side; runRecord strips queued_at
 * and own and reports a queued run as running.
 */
export interface RunFacts extends Omit<MarketRunRecord, 'status'> {
  status: MarketRunRecord['status'] | 'queued'
  queued_at: string
  /** The seller's own goods among the results, as they were then. */
  own: (Pick<
    PlayedProduct,
    'product_id' | 'name' | 'url' | 'image' | 'price' | 'seller_name' | 'seller_id' | 'position'
  > & { shop_id: number })[]
}

declare module '../core/facts' {
  interface Facts {
    marketRun: RunFacts
  }
}

const QUEUE_MS = 2_000
const LISTING_MS = 3_000
const MOST_OWN = 3
const FIRST_OWN_SELLER = 50

/**
 * A queued run has no started_at, so its queueing time stands in. An address with "slow" or
 * "timeout" in it gets 90 seconds instead of 20, so a run bound to fail with the timeout message
 * also takes the long way there.
 */
const progressOfRun = ({ started_at, queued_at, category_url }: RunFacts, now: Date) =>
  progressOf(
    started_at ?? queued_at,
    now,
    hasWord('slow', category_url) || hasWord('timeout', category_url) ? 90_000 : 20_000,
    LISTING_MS,
  )

export function queueRun(store: Store, asked: Pick<RunFacts, 'category_url' | 'products_target' | 'user'>, at: string) {
  return store.marketRun.put({
    ...asked,
    id: store.marketRun.nextId(),
    status: 'queued',
    category_name: topicOf(asked.category_url).name,
    products_scraped: 0,
    queued_at: at,
    started_at: null,
    finished_at: null,
    error: '',
    ai_summary: '',
    own: [],
  })
}

/**
 * The keys are words looked for in the category address, and the first match in this order decides
 * the message.
 */
const FAILURES = {
  refused: 'маркетплейс відхилив запит',
  blocked: 'маркетплейс тимчасово блокує запити',
  timeout: 'маркетплейс не відповів вчасно',
  empty: 'у категорії немає товарів',
}

/**
 * Expects a run that already carries started_at, since it sets just the outcome and the finishing
 * time. A failed run keeps the products_scraped and own it came with.
 */
export function finishRun(store: Store, run: RunFacts, finished_at: string) {
  const error = Object.entries(FAILURES).find(([word]) => hasWord(word, run.category_url))?.[1]
  if (error) return store.marketRun.put({ ...run, status: 'error', error, finished_at })
  const topic = topicOf(run.category_url)
  // Cuts the results into three equal stretches, one for each own product, so that their positions
  // don't meet. For a target of 150 a stretch is 50: the second card (place 1) with a chance of
  // 0.5 lands at 1 + floor(1.5 × 50) = 76. Positions must differ because productsOfRun looks the
  // goods up by them.
  const stretch = Math.floor(run.products_target / MOST_OWN)
  const own = store.listing
    .where('marketplace', topic.market)
    .filter((card) => isTracked(store, card) && topic.covers(card.name))
    .slice(0, MOST_OWN)
    .map((card, place) => ({
      product_id: card.product_id,
      shop_id: card.shop_id,
      name: card.name,
      url: offerUrl(topic.market, card.product_id),
      image: card.image_url,
      price: cardPrice(card, new Date(finished_at)).price,
      seller_id: sellerId(topic, FIRST_OWN_SELLER + (card.shop_id % FIRST_OWN_SELLER)),
      seller_name: shopNameOf(store, card),
      position: 1 + Math.floor((place + chance(card.id, 'position')) * stretch),
    }))
  return store.marketRun.put({ ...run, status: 'success', products_scraped: run.products_target, finished_at, own })
}

/** One run at a time, in the order in which they were asked for. */
export const advanceRuns: Due = ({ store, now, at }) => {
  // Running runs come first, so a queued one can't overtake them. Returning at the first run that
  // isn't due or isn't over is what keeps it to one at a time.
  for (const run of [...store.marketRun.where('status', 'running'), ...store.marketRun.where('status', 'queued')]) {
    const ready = later(run.queued_at, QUEUE_MS)
    // The start is the latest finish of any stored run, but no sooner than two seconds after
    // queueing. It is read anew on each turn because finishRun may just have stored a later
    // finish: if the first run ended at 12:00:22, the next starts then, even when this call comes
    // much later.
    const freeAt = store.marketRun
      .all()
      .reduce((last, { finished_at }) => (finished_at && finished_at > last ? finished_at : last), ready)
    const started_at = run.started_at ?? freeAt
    if (started_at > at) return
    const running = run.status === 'running' ? run : store.marketRun.put({ ...run, status: 'running', started_at })
    const { isOver, ends_at } = progressOfRun(running, now)
    if (!isOver) return
    // Passes the computed end, not the present moment, so late calls still give runs their due
    // times.
    finishRun(store, running, ends_at)
  }
}

/**
 * The count of a running run is worked out from the clock on each reading and is not written back
 * to the store.
 */
export function runRecord(run: RunFacts, now: Date): MarketRunRecord {
  const { own: _own, queued_at: _queued, status, ...known } = run
  if (status === 'queued') return { ...known, status: 'running' }
  return status === 'running'
    ? { ...known, status, products_scraped: progressOfRun(run, now).countOf(run.products_target) }
    : { ...known, status }
}

/** What a finished run has found, or would have found on another day. */
export function productsOfRun(run: RunFacts, day = kyivDay(run.finished_at ?? run.queued_at)): PlayedProduct[] {
  if (run.status !== 'success') return []
  // A market tells who sells, not which of the seller's ФОПи that is.
  const own = new Map(run.own.map(({ shop_id: _shop, ...goods }) => [goods.position, goods]))
  // Own goods replace the product at the same position, field by field; what they don't carry,
  // such as the review counts, stays as played.
  return playedProducts(topicOf(run.category_url), run.products_scraped, day).map((product) => ({
    ...product,
    ...own.get(product.position),
  }))
}
