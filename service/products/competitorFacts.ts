import type { CompetitorExclusionRecord, ScanStatusRecord, SuggestedPriceRecord } from '@/products/competitor'
import { addDays, kyivDay, kyivHour } from '../core/days'
import type { Due } from '../core/due'
import type { Store } from '../core/facts'
import { rounded, shownSum } from '../core/money'
import { hasWord } from '../core/played'
import { cardPrice, type ListingFacts } from '../stock/cardFacts'
import { type Call, commissionPct, maySeeMargins, steeringOf } from './listings'
import { type Offer, playedOffers } from './playedCompetitors'

/** What is known of one listing's competitors. */
interface RivalryFacts {
  /** The listing's. */
  id: string
  /** The listing's price at its first scan: competitors don't follow a new one. */
  base_price: number | null
  scraped_at: string | null
  last_scan: Omit<ScanStatusRecord, 'marketplace'> | null
  /** Of the scan that Prom is busy with. */
  scan_ends_at: string | null
  /** The key of an offer is its address. */
  hidden: CompetitorExclusionRecord[]
  watched_since: string | null
  nightly_at: string | null
}

declare module '../core/facts' {
  interface Facts {
    rivalry: RivalryFacts
  }
}

const UNKNOWN = {
  base_price: null,
  scraped_at: null,
  last_scan: null,
  scan_ends_at: null,
  watched_since: null,
  nightly_at: null,
}
export const rivalryOf = (store: Store, { id }: ListingFacts): RivalryFacts =>
  store.rivalry.get(id) ?? { id, ...UNKNOWN, hidden: [] }
export const changeRivalry = (store: Store, card: ListingFacts, change: Partial<RivalryFacts>) =>
  store.rivalry.put({ ...rivalryOf(store, card), ...change })

/** Others' offers on a day, without the hidden ones; by default as the last scan has found them. */
export function offersOf(store: Store, card: ListingFacts, day?: string): Offer[] {
  const { base_price, scraped_at, hidden } = rivalryOf(store, card)
  if (base_price === null || !scraped_at) return []
  return playedOffers(card, base_price, day ?? kyivDay(scraped_at)).filter(
    ({ url }) => !hidden.some(({ key }) => key === url),
  )
}
export const lowestPrice = (offers: readonly Offer[]) =>
  offers.length > 0 ? Math.min(...offers.map(({ price }) => price)) : null

/** True when the marketplace has answered. */
export function scan(store: Store, card: ListingFacts, at: string): boolean {
  const words = steeringOf(store, card)
  const failure = hasWord('blocked', words) ? 'blocked' : hasWord('refused', words) ? 'error' : null
  if (failure) {
    changeRivalry(store, card, { scan_ends_at: null, last_scan: { status: failure, checked_at: at } })
    return false
  }
  const isEmpty = hasWord('empty', words)
  changeRivalry(store, card, {
    base_price: isEmpty ? null : (rivalryOf(store, card).base_price ?? cardPrice(card, new Date(at)).price),
    scraped_at: at,
    scan_ends_at: null,
    last_scan: { status: isEmpty ? 'zero' : 'ok', checked_at: at },
  })
  return true
}

/** What has changed in the night before that day. */
export function changesOn(store: Store, card: ListingFacts, day: string): string[] {
  const [before, after] = [offersOf(store, card, addDays(day, -1)), offersOf(store, card, day)]
  const gone = before.filter(({ url }) => !after.some((offer) => offer.url === url))
  const moved = after.flatMap(({ url, seller, price }) => {
    const old = before.find((offer) => offer.url === url)?.price
    if (old === undefined) return `${seller}: новий продавець, ${shownSum(price)}`
    return old === price
      ? []
      : `${seller}: ціну ${price < old ? 'знижено' : 'піднято'} з ${shownSum(old)} до ${shownSum(price)}`
  })
  return [...moved, ...gone.map(({ seller }) => `${seller}: товар закінчився`)]
}

const NIGHTLY_HOUR = 4

export const checkCompetitors: Due = ({ store, now, at }) => {
  const open = store.rivalry.all().filter(({ scan_ends_at, watched_since }) => scan_ends_at || watched_since)
  if (open.length === 0) return
  const tonight = kyivHour(kyivDay(now), NIGHTLY_HOUR)
  const night = tonight <= at ? tonight : kyivHour(addDays(kyivDay(now), -1), NIGHTLY_HOUR)
  for (const { id, scan_ends_at, watched_since, nightly_at, last_scan } of open) {
    const card = store.listing.get(id)
    if (!card) continue
    if (watched_since && watched_since < night && (nightly_at ?? '') < night) {
      if ((last_scan?.checked_at ?? '') <= night) scan(store, card, night)
      changeRivalry(store, card, { nightly_at: night, scan_ends_at })
    }
    if (scan_ends_at && scan_ends_at <= at) scan(store, card, scan_ends_at)
  }
}

/** What the check of that morning's night has found for each watched product, a sentence for each change. */
export const nightNews = (store: Store, at: string) =>
  store.rivalry.all().flatMap(({ id, watched_since, nightly_at, scraped_at }) => {
    const card = store.listing.get(id)
    // Where the marketplace has not answered, there is nothing new to tell.
    if (
      !card ||
      !watched_since ||
      !nightly_at ||
      kyivDay(nightly_at) !== kyivDay(at) ||
      (scraped_at ?? '') < nightly_at
    )
      return []
    const changes = changesOn(store, card, kyivDay(at))
    return changes.length > 0 ? [{ card, changes }] : []
  })

const UNDERCUT_PCT = 1
const MARGIN_FLOOR_PCT = 10
const tenths = (value: number) => Math.round(value * 10) / 10
/** In whole hryvnias, but where one of them is more than a per cent. */
const advised = (price: number, toWhole: (price: number) => number) => (price < 100 ? rounded(price) : toWhole(price))

/**
 * Just under the cheapest competitor, as long as that leaves the least margin after the commission. Who may not see costs
 * gets no advice where it would be that floor, since it tells them.
 */
export function suggestedPrice(call: Call, card: ListingFacts): SuggestedPriceRecord {
  const current = cardPrice(card, call.now).price
  const min_competitor = lowestPrice(offersOf(call.store, card))
  const cost = call.store.stock.get(card.sku)?.cost_price ?? 0
  const kept = 1 - (commissionPct(call.store, card) ?? 0) / 100
  const floor = advised(cost / (kept - MARGIN_FLOOR_PCT / 100), Math.ceil)
  const undercut = min_competitor && advised(min_competitor * (1 - UNDERCUT_PCT / 100), Math.floor)
  const isOpen = maySeeMargins(call)
  const suggested = undercut && undercut < floor ? (isOpen ? floor : null) : undercut
  return {
    suggested,
    current,
    delta_vs_current_pct: suggested && current ? tenths((suggested / current - 1) * 100) : 0,
    min_competitor,
    undercut_pct: UNDERCUT_PCT,
    cost: isOpen ? cost : 0,
    margin_at_suggested_pct: isOpen && suggested && cost ? tenths((kept - cost / suggested) * 100) : null,
    floor: isOpen ? floor : 0,
    margin_floor_pct: MARGIN_FLOOR_PCT,
  }
}
