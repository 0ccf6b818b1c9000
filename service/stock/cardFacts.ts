import { type Holder, mayUseShop } from '@/core/access'
import { dotted, normKey } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import { channelLabel, isMarketplace } from '@/core/vocab/channels'
import { isFedByFile } from '@/stock/cardPrices'
import { type CardDiscount, type CardKey, priceRowKey } from '@/stock/stock'
import { kyivDay } from '../core/days'
import type { Facts, Store } from '../core/facts'
import { rounded } from '../core/money'
import { playsIn } from '../core/played'
import type { RouteCall } from '../core/route'
import { endedKeyText } from '../shops/endedKeys'
import { disconnectedText, isSynced } from '../shops/shopFacts'

/** One card of goods at a channel. An own product is a card of the channel `manual`. */
export interface ListingFacts extends CardKey {
  /** "<shop>:<marketplace>:<product>". */
  id: string
  /** The row that it counts under, spelled as that row's `id`. */
  sku: string
  /** Its article at the channel, once the seller has placed it under another row. */
  orig_sku?: string
  /** The article that the channel has given it meanwhile, where that is another row's. */
  platform_sku?: string
  /** What it held before the seller placed it under another row, and when that was. */
  had?: { qty: number | null; at: string }
  name: string
  /** What the last file has told of it: the next one means the same goods by them. */
  listed_name?: string
  color?: string
  size?: string
  /** The title of the column that told its size. */
  size_title?: string
  name_ru?: string
  description?: string
  description_ru?: string
  brand?: string
  image_url: string
  images?: string[]
  /** Before Prom's discount: `cardPrice` tells what the buyer pays. */
  price: number
  /** The crossed-out price, where a channel keeps it apart. */
  old_price?: number | null
  /** What it cost before its latest change. */
  price_before?: number
  /** Kasta's promotional price. */
  promo_price?: number | null
  /** Prom's discount and its last day. It is remembered after that day, to be renewed. */
  discount?: (CardDiscount & { until: string }) | null
  /** What the channel has been told last. Null: in stock without a count. */
  qty: number | null
  /** The seller's own pieces there, or those that he owes below 0, where the channel has been told another number. */
  held?: number
  /** The most of the supplier's pieces that it tells, where somebody has typed fewer there, until his list is read again. */
  most_listed?: number
  /** An own product whose quantity the seller has typed since he made it: its 0 is a count too. */
  is_counted?: boolean
  presence?: 'order'
  status?: 'blocked' | 'archived'
}

declare module '../core/facts' {
  interface Facts {
    listing: ListingFacts
    /**
     * The row that the last card of an article has gone to, by `normKey` of the article; `was`: what it had left, and
     * whether the other has its cost from there.
     */
    joinedArticle: { id: string; sku: string; was?: { row: Facts['stock']; at: string; gave_cost?: boolean } }
  }
}

/**
 * The article that these goods count under today. Orders, barcodes, goods on the way, kits and price lists go on naming
 * the one that they began with; it is theirs again as soon as it has a card or pieces.
 */
export const articleNow = (store: Store, sku: string): string => store.joinedArticle.get(normKey(sku))?.sku ?? sku
/** All that name these goods: their own, and those of the rows whose goods have come to them. */
export const allArticlesOf = (store: Store, sku: string): string[] => [
  sku,
  ...store.joinedArticle.where('sku', sku).flatMap(({ was }) => was?.row.id ?? []),
]

/** What a maker's barcode names. The twelve digits of an American one often come with a 0 before them. */
export const codedArticle = (store: Store, code: string): string | undefined =>
  (store.scanCode.get(code) ?? store.scanCode.get(/^0\d{12}$/.test(code) ? code.slice(1) : `0${code}`))?.sku

/** Without what nobody sees. */
export const asSeen = (sku: string) => withLatinTwins(normKey(sku))
/** Also without the zeros that Excel drops from a number. */
const asInFiles = (sku: string) => asSeen(sku).replace(/^0+(?=\d+$)/, '')
/**
 * Articles as the rows spell them: the "А" of a seller's file is often Cyrillic, that of the marketplace Latin, and some name
 * goods by their barcode. They would be two products with the same pieces.
 */
export function articleReader(store: Store, alike = asInFiles): (sku: string) => string {
  const rows = store.stock.all()
  const exact = new Set(rows.map(({ id }) => normKey(id)))
  const seen = new Map<string, string | null>()
  // "1" may be "01" or "001": the pieces of one must not come to the other.
  for (const { id } of rows) seen.set(alike(id), seen.has(alike(id)) ? null : id)
  return (sku) => {
    if (exact.has(normKey(sku))) return sku
    const coded = articleNow(store, codedArticle(store, sku) ?? '')
    return exact.has(normKey(coded)) ? coded : (seen.get(alike(sku)) ?? sku)
  }
}

/**
 * Goods of a list from outside, each once, by their article of today: a site or a file may know them by one that they had
 * before, or by one that only looks the same. Where it names their present one too, or another of them, the earlier one belongs to other goods there; where
 * they have been deleted since, it is free again.
 */
export function byArticleNow<Goods extends { sku: string }>(store: Store, listed: readonly Goods[]): Goods[] {
  const named = new Set(listed.map(({ sku }) => normKey(sku)))
  const readArticle = articleReader(store)
  return listed.map((goods) => {
    const sku = articleNow(store, readArticle(goods.sku))
    if (named.has(normKey(sku)) || cardsOf(store, sku).length === 0) return goods
    named.add(normKey(sku))
    return { ...goods, sku }
  })
}

export const cardLabel = ({ marketplace }: CardKey) =>
  isMarketplace(marketplace) ? channelLabel(marketplace) : marketplace
export const shopNameOf = (store: Store, { shop_id }: { shop_id: number }) => store.shop.get(shop_id)?.name ?? ''
/** "Prom · ФОП Ковальчук" */
export const cardPlace = (store: Store, card: CardKey) => dotted(cardLabel(card), shopNameOf(store, card))

export const isOwnCard = ({ marketplace }: CardKey) => marketplace === 'manual'

const SHOWN_BY_ROW = ['name', 'name_ru', 'image_url'] as const
/** For new texts or pictures: a row that was called like the card still is. */
export function renewCard(store: Store, card: ListingFacts): ListingFacts {
  const [row, before] = [store.stock.get(card.sku), store.listing.get(card.id)]
  const isFollowed = (name: (typeof SHOWN_BY_ROW)[number]) =>
    card[name] && card[name] !== before?.[name] && row?.[name] === before?.[name]
  const shown = SHOWN_BY_ROW.filter(isFollowed).map((name) => [name, card[name]])
  if (row && shown.length > 0) store.stock.put({ ...row, ...Object.fromEntries(shown) })
  return store.listing.put(card)
}

/**
 * The own product that a site or a file tells of: the chosen ФОП's, where none is chosen whichever there is. Stock is
 * shared by all ФОПи; what another one sells it as is not.
 */
export const toldOwnCard = ({ store, user, shopId }: Pick<RouteCall, 'store' | 'user' | 'shopId'>, sku: string) =>
  cardsOf(store, sku).find(
    (card) => isOwnCard(card) && (shopId ? card.shop_id === shopId : mayUseShop(user, card.shop_id)),
  )

export const cardOf = (store: Store, key: CardKey) => store.listing.get(priceRowKey(key))
/** By what `where` has found, which is the same list until one of them changes: a list asks several times for each row. */
const inOrder = new WeakMap<readonly ListingFacts[], readonly ListingFacts[]>()
/** The cards of a row; `sku` as the row spells it. */
export function cardsOf(store: Store, sku: string): readonly ListingFacts[] {
  const found = store.listing.where('sku', sku)
  const known = inOrder.get(found)
  if (known) return known
  const cards = [...found].sort((a, b) => a.id.localeCompare(b.id))
  inOrder.set(found, cards)
  return cards
}

export const isMadeToOrder = (card: ListingFacts) => card.marketplace === 'prom' && card.presence === 'order'
/** Such goods are bought once somebody has ordered them: they are never running low, and are sold while none is there. */
export const isOnOrder = (store: Store, { id, on_order }: Pick<Facts['stock'], 'id' | 'on_order'>) =>
  on_order === true || cardsOf(store, id).some(isMadeToOrder)

/** Whether somebody tells of this card: what a disconnected marketplace has held last stays so, whatever is sold there. */
export const isTold = (store: Store, { shop_id, marketplace }: ListingFacts): boolean =>
  disconnectedText(store.shop.get(shop_id), marketplace) === null
export const toldCards = (store: Store, sku: string): ListingFacts[] =>
  cardsOf(store, sku).filter((card) => isTold(store, card))

/** The ФОП that sells, where one is chosen, and who sells for it: of other ФОПи he may not know. */
export interface Seller {
  shopId?: number | null
  user?: Holder
}
/**
 * The card that answers for an article when this ФОП sells it. The pieces are the article's; name, picture and price are
 * this card's: the ФОП's own product, else its card at Prom, else wherever it offers the goods, and another's only where
 * it has none. Last come those that nobody hears of, whose price is of long ago, and one without a price.
 */
export function sellingCard(store: Store, sku: string, { shopId, user = {} }: Seller = {}): ListingFacts | undefined {
  const rank = (card: ListingFacts) =>
    (card.price > 0 ? 0 : 12) +
    (isTold(store, card) ? 0 : 6) +
    (card.shop_id === shopId ? 0 : 3) +
    (isOwnCard(card) ? 0 : card.marketplace === 'prom' ? 1 : 2)
  return cardsOf(store, sku)
    .filter(({ shop_id }) => mayUseShop(user, shop_id))
    .sort((a, b) => rank(a) - rank(b))[0]
}

/** What is counted at this card, below 0 where it is owed; null when nobody counts there. */
export const heldAt = ({ qty, held }: ListingFacts): number | null => held ?? qty
/** The most that any of these cards holds; null when none of them counts. */
export function mostOf(cards: readonly ListingFacts[]): number | null {
  const counts = cards.flatMap((card) => heldAt(card) ?? [])
  return counts.length > 0 ? Math.max(...counts) : null
}

/** The card that the seller has placed under another row, by the article that orders of its channel carry. */
export function linkedCard(store: Store, place: Omit<CardKey, 'product_id'>, article: string) {
  const key = normKey(article)
  if (!key) return undefined
  const cards = store.listing
    .where('marketplace', place.marketplace)
    .filter((card) => card.orig_sku !== undefined && normKey(card.orig_sku) === key)
  const own = cards.find((card) => card.shop_id === place.shop_id)
  // Where this ФОП has a card of its own with that article, another's link says nothing of it.
  const isTaken = () => store.listing.where('sku', article).some((card) => isAt(card, place))
  return own ?? (cards[0] && !isTaken() ? cards[0] : undefined)
}
export const isAt = (card: CardKey, place: Omit<CardKey, 'product_id'>) =>
  card.shop_id === place.shop_id && card.marketplace === place.marketplace

/** The card that goods were sold by there. Of several in one row it is the one that the channel calls so. */
export function soldCard(
  store: Store,
  place: Omit<CardKey, 'product_id'>,
  { sku, channel_sku }: { sku: string; channel_sku: string },
): ListingFacts | undefined {
  const cards = cardsOf(store, articleNow(store, sku)).filter((card) => isAt(card, place))
  return cards.find((card) => normKey(card.orig_sku ?? card.sku) === normKey(channel_sku)) ?? cards[0]
}

/** The card whose texts the seller's file of goods has. */
export const cardInFeed = (cards: readonly ListingFacts[]): ListingFacts | undefined =>
  cards.find(({ marketplace }) => marketplace === 'prom') ?? cards.find(isOwnCard) ?? cards[0]
/** Whose marketplace takes price and quantity from that file alone: another's would be sold by there. */
export const fedCard = (store: Store, sku: string) =>
  toldCards(store, sku).find(({ marketplace }) => isFedByFile(marketplace))
/** The one whose price it has: nobody can change that of a disconnected marketplace. */
export const pricedInFeed = (store: Store, sku: string) =>
  fedCard(store, sku) ?? cardInFeed(toldCards(store, sku)) ?? cardInFeed(cardsOf(store, sku))

/** The marketplaces are played: the word "refused" in a row's parcel description makes them refuse what they are sent. */
export const isRefusing = (store: Store, card: ListingFacts) =>
  !isOwnCard(card) &&
  (playsIn('refused', store.stock.get(card.sku)?.ttn_name ?? '') ||
    endedKeyText(store, card.shop_id, card.marketplace) !== null)

export interface Pushes {
  /**
   * The marketplaces' cards that took the quantity, and those that stay behind. A disconnected marketplace gets it when it
   * is connected again.
   */
  pushed: ListingFacts[]
  failed: ListingFacts[]
}
/**
 * What can be sold of an article where the seller has so many pieces: beside them those that his supplier has. Below 0, so
 * many are owed, and the supplier has none either.
 */
export const withListed = <Held extends number | null>(
  { listed_qty }: Pick<Facts['stock'], 'listed_qty'>,
  held: Held,
) => (held !== null && listed_qty ? Math.max(0, held) + listed_qty : held)
/** How a card tells what can be sold there; buyers are shown none that are owed. */
export function holding(held: number | null, row: Pick<Facts['stock'], 'listed_qty'> = {}) {
  const offered = withListed(row, held)
  const qty = offered && Math.max(0, offered)
  return { qty, held: held === null || held === qty ? undefined : held }
}
/** The same where somebody may have typed fewer there. */
export function holdingAt(store: Store, { sku, most_listed = Number.POSITIVE_INFINITY }: ListingFacts, held: number) {
  const { listed_qty = 0 } = store.stock.get(sku) ?? {}
  return holding(held, { listed_qty: Math.min(listed_qty, most_listed) })
}
function toldOf(store: Store, card: ListingFacts, held: number): Pick<ListingFacts, 'qty' | 'held'> {
  const row = store.stock.get(card.sku)
  const told = holdingAt(store, card, held)
  if (told.qty === card.qty) return told
  // What is brought on order is on sale though none is here: its marketplaces keep what they tell, and get no number.
  const isOnSale = row && isOnOrder(store, row) && !isOwnCard(card) && (card.qty === null || !told.qty)
  return isOnSale ? { qty: card.qty, held } : told
}
/** It tells another number than it should, where the seller has so many pieces. */
export const isBehind = (store: Store, card: ListingFacts, held: number): boolean =>
  card.qty !== toldOf(store, card, held).qty
/** Its channel has refused to take what is left. */
export const isUntold = (store: Store, card: ListingFacts): boolean =>
  card.held !== undefined && isBehind(store, card, card.held)
export function pushQty(store: Store, cards: readonly ListingFacts[], held: number): Pushes {
  const pushes: Pushes = { pushed: [], failed: [] }
  for (const card of cards) {
    if (isRefusing(store, card)) pushes.failed.push(store.listing.put({ ...card, held }))
    else {
      const told = toldOf(store, card, held)
      const isTold = card.qty === told.qty && card.held === told.held
      const sent = isTold ? card : store.listing.put({ ...card, ...told })
      if (isSynced(store.shop.get(card.shop_id), card.marketplace)) pushes.pushed.push(sent)
    }
  }
  return pushes
}
export const pushErrors = (store: Store, { failed }: Pushes) =>
  failed.map((card) => `${cardPlace(store, card)}: майданчик не прийняв кількість`)

const discounted = (price: number, { type, value }: CardDiscount) =>
  rounded(type === 'percent' ? price * (1 - value / 100) : price - value)

/** The prices that a buyer sees at this moment: a discount ends by itself after its last day. */
export function cardPrice(card: ListingFacts, now: Date) {
  if (card.discount && card.discount.until >= kyivDay(now))
    return { price: discounted(card.price, card.discount), original_price: card.price, discount_active: true }
  return { price: card.price, original_price: card.old_price ?? null, discount_active: false }
}

type PriceChange = Partial<Pick<ListingFacts, 'price' | 'old_price' | 'promo_price' | 'discount'>>

/**
 * Every new price of a card goes through here; what is left out stays. Returns why it was refused, or null. That of a
 * disconnected marketplace is kept all the same: where there is no other card, the seller goes on selling by it.
 */
export function changeCardPrice(store: Store, card: ListingFacts, change: PriceChange): string | null {
  const changed = { ...card, ...change }
  if (!(changed.price > 0)) return 'Ціна має бути більшою за 0'
  if (changed.discount && discounted(changed.price, changed.discount) <= 0) return 'Знижка не може зʼїсти всю ціну'
  if (isRefusing(store, card)) return `${cardLabel(card)}: майданчик не прийняв ціну`
  const unheard = disconnectedText(store.shop.get(card.shop_id), card.marketplace)
  if (unheard && change.price === undefined) return unheard
  const before = card.old_price ?? card.price
  if (before !== changed.price) changed.price_before = before
  // A crossed-out price that is no longer the higher one would be a lie.
  store.listing.put((changed.old_price ?? 0) > changed.price ? changed : { ...changed, old_price: null })
  return unheard
}
