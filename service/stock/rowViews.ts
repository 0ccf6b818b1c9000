import { entryOf } from '@/core/collections'
import { normKey } from '@/core/format'
import type { MarketKey } from '@/core/vocab/channels'
import { isNoSkuKey, type MarketplaceCardRecord, type MasterStockRecord, USUAL_EXPIRY_ALERT_DAYS } from '@/stock/stock'
import { listBehind } from '../catalogue/feedFacts'
import { addDays, DAY, kyivDay, timeBefore } from '../core/days'
import type { Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { orderIndex } from '../orders/orderIndex'
import { activeBatches, isExpired, piecesIn, pricedBatches, valueIn } from './batchFacts'
import {
  cardPrice,
  cardsOf,
  isMadeToOrder,
  isOnOrder,
  isOwnCard,
  isTold,
  type ListingFacts,
  type Seller,
  sellingCard,
  shopNameOf,
  withListed,
} from './cardFacts'
import { isNumberedHere } from './cardLinks'
import { type dailyPace, daysOfStock } from './pace'
import { placesOf } from './places'
import { kitBehind, type LedgerFacts, rowOf, type StockFacts } from './stockFacts'
import { piecesToSend } from './toSend'

/** What came in these days has had no time to be dead stock. */
const NEW_DAYS = 30
const LOW_QTY = 5

/** What the pieces in stock have cost; those outside the batches count at the row's cost, those of a kit in its components. */
export function stockValue(store: Store, { id, qty, batches, cost_price }: StockFacts): number {
  if (kitBehind(store, id)) return 0
  const priced = pricedBatches(batches)
  return rounded(valueIn(priced) + Math.max(0, (qty ?? 0) - piecesIn(priced)) * (cost_price ?? 0))
}

/** What goods are called, how they look and what a piece costs at the ФОП that sells them. */
export function soldAs(
  store: Store,
  row: StockFacts,
  now: Date,
  seller?: Seller,
  card = sellingCard(store, row.id, seller),
) {
  const isPriced = cardsOf(store, row.id).some(({ price }) => price > 0)
  return {
    name: card?.name || row.name,
    image_url: card?.image_url || row.image_url,
    // 0 when only others offer it, whom this person may not see.
    price: isPriced ? (card ? cardPrice(card, now).price : 0) : row.price,
  }
}
export const retailPrice = (...goods: Parameters<typeof soldAs>): number => soldAs(...goods).price

/** What the places of these cards hold together; without any, what their row does. Null: nobody counts it. */
export function offeredQty(store: Store, sku: string, cards: readonly ListingFacts[]): number | null {
  const row = store.stock.get(sku)
  if (!row || row.qty === null) return null
  const ids = new Set(cards.map(({ id }) => id))
  const places = placesOf(store, row).filter((place) => place.cards.some(({ id }) => ids.has(id)))
  return withListed(row, places.length > 0 ? sumOf(places, ({ held }) => held) : row.qty)
}

/** How many pieces can be sold, and how many go in a day. */
interface Supply {
  qty: number | null
  pace: number
}
/** For how many days the goods last that will be gone sooner than `within`, those sold out among them; else null. */
export function daysToBuy(store: Store, row: StockFacts, { qty, pace }: Supply, within = 30): number | null {
  const days = daysOfStock(qty, pace)
  return days === null || days >= within || isOnOrder(store, row) ? null : days
}

/** Days to the last day of a card's discount; below 0 once it is over. Nobody can renew it at a marketplace that is cut off. */
export const discountDaysLeft = (store: Store, card: ListingFacts, today: string) =>
  card.discount && isTold(store, card) ? Math.round((Date.parse(card.discount.until) - Date.parse(today)) / DAY) : null

export function expiryOf(row: StockFacts, today: string) {
  const expiry_alert_days = row.expiry_alert_days ?? USUAL_EXPIRY_ALERT_DAYS
  const dated = activeBatches(row.batches).filter(({ expires_at }) => expires_at !== null)
  // Most goods have no date, and a list asks for thousands.
  const soon = dated.length > 0 ? addDays(today, expiry_alert_days) : today
  const good = dated.filter((batch) => !isExpired(batch, today))
  return {
    track_expiry: row.track_expiry === true,
    expiry_alert_days,
    expired_qty: piecesIn(dated) - piecesIn(good),
    expiring_qty: piecesIn(good.filter(({ expires_at }) => (expires_at ?? '') <= soon)),
    next_expiry: dated.map(({ expires_at }) => expires_at).sort()[0] ?? null,
  }
}

function cardRecord(store: Store, card: ListingFacts, row: StockFacts, now: Date): MarketplaceCardRecord {
  const { shop_id, marketplace, product_id, name, name_ru, image_url, qty, discount } = card
  const prices = cardPrice(card, now)
  const other = card.platform_sku ? rowOf(store, card.platform_sku) : undefined
  return {
    shop_id,
    marketplace,
    product_id,
    shop_name: shopNameOf(store, card),
    name,
    name_uk: name,
    name_ru,
    image: image_url,
    qty,
    ...prices,
    // Own goods may have come without one.
    price: prices.price || null,
    discount: discount && prices.discount_active ? discount : null,
    promo_new_price: card.promo_price ?? null,
    ...(other && { sku_conflict: { platform_sku: other.id, here_qty: row.qty ?? 0, there_qty: other.qty ?? 0 } }),
  }
}

/** The last is listed first: a price for all cards begins with the first card's, which should be Prom's. */
const RANKS: Record<MarketKey, number> = { epicentr: 1, kasta: 2, rozetka: 3, prom: 4 }
const channelRank = ({ marketplace }: ListingFacts) => entryOf(RANKS, marketplace) ?? 0

export function priceListOf(store: Store, { id }: StockFacts): MasterStockRecord['price_list'] {
  const { feed, offer } = listBehind(store, id) ?? {}
  if (!feed) return null
  const keeps_price = feed.sync_price && offer?.own_price === null
  return { name: feed.name || feed.url, keeps_qty: feed.sync_qty, keeps_price }
}

interface RowViewer {
  now: Date
  paces: ReturnType<typeof dailyPace>
  /** Where the article sells out first. */
  supplyOf: (sku: string, cards: readonly ListingFacts[]) => Supply
  isNew: ReturnType<typeof newGoods>
  seesCosts: boolean
  seesShop: (shop: number) => boolean
}

/** What a list counts, sums and sorts all its rows by: only for those that it shows the rest is made. */
export type RowFigures = ReturnType<typeof rowFigures>
export function rowFigures(store: Store, row: StockFacts, viewer: RowViewer) {
  const { now, paces, supplyOf, isNew, seesCosts, seesShop } = viewer
  const today = kyivDay(now)
  const cards = cardsOf(store, row.id)
    .filter(({ shop_id }) => seesShop(shop_id))
    .sort((a, b) => channelRank(b) - channelRank(a))
  const qty = withListed(row, row.qty)
  const supply = supplyOf(row.id, cards)
  const on_order = isOnOrder(store, row)
  const daysLeft = cards.flatMap((card) => discountDaysLeft(store, card, today) ?? [])
  return {
    row,
    qty,
    cards,
    supply,
    days_of_stock: daysOfStock(supply.qty, supply.pace),
    on_order,
    costs: seesCosts ? { cost_price: row.cost_price, stock_value: stockValue(store, row) } : undefined,
    is_dead: (row.qty ?? 0) > 0 && !paces.get(normKey(row.id)) && !isNew(row),
    is_low: (qty !== null && qty > 0 && qty <= LOW_QTY && !on_order) || daysToBuy(store, row, supply) !== null,
    expiry: expiryOf(row, today),
    lacks_discount:
      cards.some((card) => card.marketplace === 'prom' && isTold(store, card)) &&
      !cards.some((card) => cardPrice(card, now).discount_active),
    discount_days_to_expire: daysLeft.length > 0 ? Math.min(...daysLeft) : null,
  }
}

export function rowRecord(store: Store, figures: RowFigures, now: Date): MasterStockRecord {
  const { row, cards, supply, days_of_stock, on_order, costs, is_dead, is_low, expiry } = figures
  const price_list = priceListOf(store, row)
  const countAt = (marketplace: string) => cards.filter((card) => card.marketplace === marketplace).length
  return {
    sku: row.id,
    name: row.name,
    name_uk: row.name,
    name_ru: row.name_ru ?? cards.find((card) => card.name_ru)?.name_ru,
    image_url: row.image_url || null,
    no_sku: isNoSkuKey(row.id),
    qty: figures.qty,
    own_qty: price_list?.keeps_qty && row.listed_qty ? (row.qty ?? 0) : undefined,
    to_send_qty: piecesToSend(store, row.id),
    ...costs,
    cost_calc_method: pricedBatches(row.batches).length > 0 ? 'weighted_avg' : 'manual',
    batches_total_qty: piecesIn(row.batches),
    prom_listings: countAt('prom'),
    rozetka_listings: countAt('rozetka'),
    kasta_listings: countAt('kasta'),
    epicentr_listings: countAt('epicentr'),
    allo_listings: countAt('allo'),
    scarcest_qty: supply.qty,
    velocity_per_day: rounded(supply.pace),
    days_of_stock,
    is_dead,
    is_low,
    price_list,
    on_order,
    on_order_auto: cards.some(isMadeToOrder),
    ...expiry,
    discount_days_to_expire: figures.discount_days_to_expire,
    variations: cards.map((card) => cardRecord(store, card, row, now)),
  }
}

/**
 * Tells goods that have come lately: they have had no time to sell. What a first sync brings was on sale before, and once its
 * orders reach back far enough, they tell whether it sold.
 */
export function newGoods(store: Store, now: Date) {
  const since = timeBefore(now, NEW_DAYS)
  const isHistoryKnown = (orderIndex(store).oldestFirst[0]?.date_created ?? since) < since
  const isFromMarketplace = (card: ListingFacts) => !isOwnCard(card) && !isNumberedHere(card)
  const wasOnSale = ({ source, sku }: LedgerFacts) =>
    isHistoryKnown && source === 'initial_import' && cardsOf(store, sku).some(isFromMarketplace)
  return ({ id }: StockFacts): boolean =>
    store.ledger.where('sku', id).every((entry) => entry.created_at >= since && !wasOnSale(entry))
}
