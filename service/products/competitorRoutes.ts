/*
 * Exposes competitor tracking for a single card: current offers, price history, a suggested price,
 * rescanning, hidden offers and nightly watching. Handlers find the card through askedCard, except
 * the watch list, which goes over all shown listings. The state lives in the rivalry record of
 * each listing, read with rivalryOf and changed with changeRivalry; offers are not stored there
 * but worked out by offersOf from the base price and the day.
 */
import type { CompetitorHistoryRecord, CompetitorListRecord, WatchListRecord } from '@/products/competitor'
import { isTelegramConnected } from '../automations/alerts'
import { kyivDay, later } from '../core/days'
import { field } from '../core/fields'
import { sumOf } from '../core/money'
import { playedAnswer, playsIn } from '../core/played'
import { refuse, route } from '../core/route'
import { daysOf, lastDays } from '../finance/reportScope'
import { groupBy, percentOf } from '../finance/sums'
import { cardPrice, shopNameOf } from '../stock/cardFacts'
import { changeRivalry, changesOn, lowestPrice, offersOf, rivalryOf, scan, suggestedPrice } from './competitorFacts'
import { askedListing, CARD_RIGHTS, type Call, isMarketCard, shownListings, shownSku, steeringOf } from './listings'
import { offerUrl } from './playedCompetitors'

const query = { marketplace: field.text(40).optional() }
const OF_LISTING = { right: CARD_RIGHTS, query }
/**
 * How long a background scan stays open before its result is due: 4 seconds, or 40 when the card
 * is steered to "slow".
 */
const SCAN_MS = { usual: 4_000, slow: 40_000 }

function askedCard(call: Call & { query: { marketplace?: string } }) {
  const card = askedListing(call, call.query.marketplace)
  // Other marketplaces are refused with 400 here, so the handlers that use this may rely on a card
  // that can have competitors.
  return isMarketCard(card) ? card : refuse(400, 'Конкурентів шукаємо лише на Prom і Розетці')
}

export default [
  route(
    'GET /api/products/:id/competitors',
    { right: CARD_RIGHTS, query: { ...query, limit: field.whole(1, 100).default(20) } },
    (call): CompetitorListRecord => {
      const { store, now } = call
      const card = askedCard(call)
      const { marketplace, name } = card
      const { scraped_at, last_scan, base_price } = rivalryOf(store, card)
      // The limit applies before the statistics, so the count, the lowest, the average and the
      // highest price describe only the offers returned.
      const offers = offersOf(store, card).slice(0, call.query.limit)
      const prices = offers.map(({ price }) => price)
      const own_price = cardPrice(card, now).price
      // The own card is placed after the last offer returned: after position 20 it gets 21, and
      // with no offers it gets 1. It does not enter the statistics.
      const own = {
        position: (offers.at(-1)?.position ?? 0) + 1,
        seller: shopNameOf(store, card),
        name,
        price: own_price,
        url: offerUrl(marketplace, card.product_id),
        is_self: true,
        velocity_30d_est: 0,
        reviews_30d: 0,
      }
      // With no prices Math.min gives Infinity and the average NaN, so these are sent only when
      // there is at least one offer.
      const stats = {
        competitors_count: prices.length,
        min_price: Math.min(...prices),
        avg_price: Math.round(sumOf(prices, (price) => price) / prices.length),
        max_price: Math.max(...prices),
      }
      // The base price is null before the first successful scan and after one that found nothing.
      // The list is then empty, without even the own card, whereas hiding every offer still leaves
      // the own card in it.
      return {
        competitors: base_price === null ? [] : [...offers, own],
        stats: prices.length > 0 ? stats : undefined,
        own_price,
        scraped_at: scraped_at ?? undefined,
        scrape_status: last_scan ? { ...last_scan, marketplace } : undefined,
      }
    },
  ),
  route(
    'GET /api/products/:id/competitors-history',
    { right: CARD_RIGHTS, query: { ...query, days: field.whole(1, 365).default(30) } },
    (call): CompetitorHistoryRecord => {
      const card = askedCard(call)
      // History ends on the day of the last answered scan, since later days have not been seen
      // yet. A card never scanned falls back to today, but offersOf finds nothing for it and the
      // series stay empty.
      const scanned = kyivDay(rivalryOf(call.store, card).scraped_at ?? call.now)
      const days = daysOf(lastDays(call.query.days, call.now)).filter((day) => day <= scanned)
      const seen = days.flatMap((day) => offersOf(call.store, card, day))
      // A seller has points only for the days it was present, and gaps are not marked. The change
      // compares the last point with the first: from 200 to 180 it is -20 against 200.
      return {
        series: [...groupBy(seen, ({ seller }) => seller)].map(([seller, offers]) => ({
          seller,
          points: offers.map(({ price }) => ({ price })),
          delta_pct: percentOf((offers.at(-1)?.price ?? 0) - offers[0].price, offers[0].price) ?? 0,
        })),
      }
    },
  ),
  route('GET /api/products/:id/suggested-price', OF_LISTING, (call) => suggestedPrice(call, askedCard(call))),

  /** Rozetka is read within the request. Prom answers later, and after "timeout" never. */
  route('POST /api/competitors/refresh-product/:id', OF_LISTING, (call) => {
    const { store, now, at } = call
    const card = askedCard(call)
    const words = steeringOf(store, card)
    if (card.marketplace === 'rozetka') return playedAnswer({ ok: scan(store, card, at) }, words)
    const lasts = playsIn('slow', words) ? SCAN_MS.slow : SCAN_MS.usual
    // A scan already under way keeps its end time, so asking again does not put it off. The scan
    // itself is done by checkCompetitors once that time has come.
    if (!playsIn('timeout', words) && !rivalryOf(store, card).scan_ends_at)
      changeRivalry(store, card, { scan_ends_at: later(now, lasts) })
    return { ok: true, background: true }
  }),

  route('GET /api/products/:id/competitor-exclusions', OF_LISTING, (call) => ({
    items: rivalryOf(call.store, askedCard(call)).hidden,
  })),
  route(
    'POST /api/products/:id/competitor-exclusions',
    { ...OF_LISTING, body: { competitor_url: field.filled(2_000) } },
    (call) => {
      const card = askedCard(call)
      const key = call.body.competitor_url
      const { hidden } = rivalryOf(call.store, card)
      // Must come before the search below: an offer already hidden is missing from offersOf, so
      // hiding it twice would end in a 404.
      if (hidden.some((one) => one.key === key)) return
      const { seller, name, price } =
        offersOf(call.store, card).find(({ url }) => url === key) ??
        refuse(404, 'Цієї пропозиції вже немає серед конкурентів')
      // Seller, name and price are copied as they are now, because the hidden list is shown
      // without looking the offer up again.
      changeRivalry(call.store, card, { hidden: [...hidden, { key, seller, name, price }] })
    },
  ),
  route(
    'DELETE /api/products/:id/competitor-exclusions',
    { right: CARD_RIGHTS, query: { ...query, key: field.filled(2_000) } },
    (call) => {
      const card = askedCard(call)
      const hidden = rivalryOf(call.store, card).hidden.filter(({ key }) => key !== call.query.key)
      changeRivalry(call.store, card, { hidden })
    },
  ),

  route('GET /api/competitors/watch/:id', OF_LISTING, (call) => ({
    watched: rivalryOf(call.store, askedCard(call)).watched_since !== null,
  })),
  route('PUT /api/competitors/watch/:id', { ...OF_LISTING, body: { on: field.flag() } }, (call) => {
    const card = askedCard(call)
    // Switching on a card that is already watched keeps its first date; switching off clears it,
    // so the next start counts from then.
    const since = rivalryOf(call.store, card).watched_since ?? call.at
    changeRivalry(call.store, card, { watched_since: call.body.on ? since : null })
    return { watched: call.body.on }
  }),
  route('GET /api/competitors/watch-list', { right: 'products' }, (call): WatchListRecord => {
    const { store, now } = call
    const items = shownListings(call).flatMap((card) => {
      const { watched_since, nightly_at, scraped_at } = rivalryOf(store, card)
      if (!watched_since) return []
      const offers = offersOf(store, card)
      // The day watching began is left out, and so are days after the last nightly check. Watched
      // since Monday and last checked on Thursday, a card counts Tuesday, Wednesday and Thursday.
      // Before the first nightly check no day counts.
      const nights = daysOf(lastDays(7, now)).filter(
        (day) => nightly_at && day > kyivDay(watched_since) && day <= kyivDay(nightly_at),
      )
      return {
        product_id: card.product_id,
        marketplace: card.marketplace,
        name: card.name,
        sku: shownSku(card.sku),
        image: card.image_url,
        checked_at: scraped_at,
        price: cardPrice(card, now).price,
        competitors: offers.length,
        min_price: lowestPrice(offers),
        events_7d: nights.flatMap((day) => changesOn(store, card, day)).length,
      }
    })
    return { items, telegram_connected: isTelegramConnected(call.store) }
  }),
]
