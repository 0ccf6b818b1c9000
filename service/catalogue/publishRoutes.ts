import type { CategoryMatchRecord } from '@/catalogue/marketCategories'
import { PUBLISH_SELECTION_LIMIT, type PublishResultRecord } from '@/catalogue/supplierFeed'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import { articleNow, articleReader, cardsOf, isAt } from '../stock/cardFacts'
import { rowSeenAs } from '../stock/cardLinks'
import { rowOf } from '../stock/stockFacts'
import { articleOfOffer, markSynced, type OfferFacts, offerKey, targetPrice } from './feedFacts'
import { askedFeed, needSyncRights } from './feedRoutes'
import { type CategoryMarket, categoryById, marketShop, promGroups, suggestCategory } from './marketCategories'
import { startPublication } from './publications'

declare module '../core/facts' {
  interface Facts {
    /** The seller's last choice for a supplier's category, by "<market> <category>". */
    categoryChoice: { id: string; category: number }
  }
}

const MARKET_NAMES = { prom: 'Prom', rozetka: 'Rozetka' }
const OFFER_IDS = field.list(field.filled(100), PUBLISH_SELECTION_LIMIT)
const TARGET = { offer_ids: OFFER_IDS, shop_id: field.id() }
type Chosen = RouteCall<{ offer_ids: string[] }>
type Targeted = RouteCall<{ offer_ids: string[]; shop_id: number }>

function chosenOffers(call: Chosen): OfferFacts[] {
  const feed = askedFeed(call)
  return [...new Set(call.body.offer_ids)].flatMap((id) => call.store.supplierOffer.get(offerKey(feed.id, id)) ?? [])
}

function categoryMatches(call: Targeted, market: CategoryMarket): { categories: CategoryMatchRecord[] } {
  marketShop(call, market, call.body.shop_id)
  const offers = chosenOffers(call)
  const categories = [...new Set(offers.map(({ category }) => category))].map((category) => {
    const inIt = offers.filter((offer) => offer.category === category)
    const remembered = categoryById(market, call.store.categoryChoice.get(`${market} ${category ?? ''}`)?.category)
    const suggested = category ? suggestCategory(market, `${category} ${inIt[0]?.name}`) : null
    return { category, count: inIt.length, [market]: remembered ?? suggested }
  })
  return { categories }
}

/** The chosen offers that may go, and why the others may not. */
function sortOut(call: Chosen, obstacleOf: (offer: OfferFacts) => string | null) {
  const feed = askedFeed(call)
  const taken: OfferFacts[] = []
  const skipped: PublishResultRecord['skipped'] = []
  for (const offer of chosenOffers(call)) {
    const reason = offer.gone ? 'зник із прайсу' : targetPrice(offer, feed) ? obstacleOf(offer) : 'немає ціни в гривнях'
    if (reason) skipped.push({ reason })
    else taken.push(offer)
  }
  return { feed, taken, skipped }
}

function placeObstacle(
  store: Store,
  offer: OfferFacts,
  place: { marketplace: CategoryMarket; shop_id: number },
  readArticle: (sku: string) => string,
): string | null {
  const jobs = store.publication.where('shop_id', place.shop_id).filter(({ market }) => market === place.marketplace)
  if (jobs.some(({ offers }) => offers.includes(offer.id))) return 'уже публікується'
  // Its card would join the seller's own goods also by an article that only looks like theirs.
  const article = articleNow(store, articleOfOffer(offer))
  const row = rowOf(store, rowSeenAs(store, place, article, readArticle))
  if (!row) return null
  if (cardsOf(store, row.id).some((card) => isAt(card, place))) return 'уже є в цьому магазині'
  // Publishing would hand the seller's own stock over to the supplier unasked.
  return offer.linked_sku ? null : 'такий артикул уже є на Складі — спершу звʼяжіть товар'
}

function publish(call: Targeted, market: CategoryMarket, choices: ReadonlyMap<string, number>): PublishResultRecord {
  const { store, at } = call
  const shop_id = marketShop(call, market, call.body.shop_id).id
  const readArticle = articleReader(store)
  const { feed, taken, skipped } = sortOut(call, (offer) =>
    categoryById(market, choices.get(offer.category ?? ''))
      ? placeObstacle(store, offer, { marketplace: market, shop_id }, readArticle)
      : `без категорії ${MARKET_NAMES[market]}`,
  )
  needSyncRights(call, feed)
  for (const [name, category] of choices) if (name) store.categoryChoice.put({ id: `${market} ${name}`, category })
  if (taken.length === 0) return { count: 0, skipped }
  const job = startPublication(store, { feed: feed.id, market, shop_id, offers: taken.map(({ id }) => id) }, at)
  logAction(store, 'product', `Товари постачальника відправлено на ${MARKET_NAMES[market]}: ${taken.length}`, at)
  return { count: taken.length, queued: !job.isStarted, skipped }
}

export default [
  route('POST /api/suppliers/feeds/:id/prom-categories', { right: 'suppliers', body: TARGET }, (call) =>
    categoryMatches(call, 'prom'),
  ),
  route('POST /api/suppliers/feeds/:id/rozetka-categories', { right: 'suppliers', body: TARGET }, (call) =>
    categoryMatches(call, 'rozetka'),
  ),
  route(
    'POST /api/suppliers/feeds/:id/publish-prom',
    { right: 'suppliers', body: { ...TARGET, group_id: field.id(), category_map: field.record(field.id()) } },
    (call) => {
      const { shop_id, group_id, category_map } = call.body
      if (!promGroups(shop_id).some(({ id }) => id === group_id)) refuse(400, 'Оберіть групу на сайті Prom')
      return publish(call, 'prom', new Map(Object.entries(category_map)))
    },
  ),
  route(
    'POST /api/suppliers/feeds/:id/rozetka',
    { right: 'suppliers', body: { ...TARGET, category_map: field.record(field.object({ id: field.id() })) } },
    (call) =>
      publish(call, 'rozetka', new Map(Object.entries(call.body.category_map).map(([name, { id }]) => [name, id]))),
  ),
  route(
    'POST /api/suppliers/feeds/:id/marketplace',
    { right: 'suppliers', body: { offer_ids: OFFER_IDS, mp: field.oneOf(['epicentr']), on: field.flag() } },
    (call): PublishResultRecord => {
      const { store, body, at } = call
      const { feed, taken, skipped } = sortOut(call, (offer) => (body.on && offer.on_epicentr ? 'уже у прайсі' : null))
      for (const offer of taken) store.supplierOffer.put({ ...offer, on_epicentr: body.on })
      markSynced(store, feed.id, at)
      return { count: taken.length, skipped }
    },
  ),
]
