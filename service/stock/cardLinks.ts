import { normKey } from '@/core/format'
import { type CardKey, priceRowKey } from '@/stock/stock'
import { timeBefore } from '../core/days'
import type { Facts, Store } from '../core/facts'
import type { Collection, Doc } from '../core/store'
import { activeBatches } from './batchFacts'
import {
  articleNow,
  articleReader,
  cardsOf,
  heldAt,
  holding,
  isAt,
  isOwnCard,
  type ListingFacts,
  linkedCard,
  mostOf,
  pushQty,
} from './cardFacts'
import { kitsWith } from './kitFacts'
import { isCountedApart, isStockShared, placeToJoin } from './places'
import { partGoods, takeOverBatches } from './purchases'
import {
  ensureRow,
  followCards,
  kitBehind,
  type Movement,
  moveShelf,
  recountKitsWith,
  rowNow,
  rowOf,
  type StockFacts,
  setStock,
} from './stockFacts'

declare module '../core/facts' {
  interface Facts {
    /** Counts the cards that get their number here; holds no records. */
    cardNumber: { id: number }
  }
}

/** Above the numbers that the played marketplaces give. */
const FIRST_CARD_NUMBER = 90_000_000
export const newCardNumber = (store: Store) => FIRST_CARD_NUMBER + store.cardNumber.nextId()
export const isNumberedHere = ({ product_id }: CardKey) => product_id > FIRST_CARD_NUMBER
const noSkuKey = ({ marketplace, product_id }: CardKey) => `#${marketplace}-${product_id}`

export type NewCard = Pick<ListingFacts, 'shop_id' | 'marketplace' | 'sku' | 'name' | 'price' | 'qty'> &
  Partial<Omit<ListingFacts, 'id'>>

/**
 * A new card joins the row of its article, or of one that looks the same, and leaves that row's stock alone. Without a row it
 * begins one, with its quantity.
 */
export function addCard(store: Store, known: NewCard, at: string, goods: RowDetails = {}): ListingFacts {
  const key = { ...known, product_id: known.product_id ?? newCardNumber(store) }
  const article = known.sku.trim()
  const row = isOwnCard(key) ? article : rowSeenAs(store, key, article)
  const sku = row || noSkuKey(key)
  const card = { image_url: '', ...(row !== article && { orig_sku: article }), ...key, id: priceRowKey(key), sku }
  freeArticle(store, sku)
  // Orders that came before it, and other channels, name the goods by this article.
  if (row !== article) store.joinedArticle.put({ id: normKey(article), sku })
  return placeUnder(store, card, named(store, described(store, rowFor(store, card, sku, at, goods), goods), card), at)
}
/** The row takes what nobody has told of its goods so far: commissions and rules go by it. */
function described(store: Store, row: StockFacts, { category, weight_kg }: RowDetails): StockFacts {
  const isNews = (!row.category && category) || (row.weight_kg === null && weight_kg)
  const told = { category: row.category || (category ?? ''), weight_kg: row.weight_kg ?? weight_kg ?? null }
  return isNews ? store.stock.put({ ...row, ...told }) : row
}

/** The row that a new card comes to. A shop that sells those goods already means others by an article of its own. */
export function rowSeenAs(
  store: Store,
  place: Omit<CardKey, 'product_id'>,
  article: string,
  readArticle = articleReader(store),
): string {
  const alike = readArticle(article)
  return cardsOf(store, alike).some((card) => isAt(card, place)) ? article : alike
}

type RowDetails = Partial<Omit<StockFacts, 'id' | 'name' | 'qty' | 'batches'>>

/** A row for a card that has none, with what the card holds. */
function beginRow(store: Store, card: ListingFacts, sku: string, at: string, goods: RowDetails = {}) {
  const { name, name_ru, image_url, price, qty } = card
  // A slip in the first cost is as much a slip as one in the next.
  const cost_since = goods.cost_price ? at : undefined
  const row = ensureRow(store, sku, { name, name_ru, image_url, price, qty: null, cost_since, ...goods })
  const note = isOwnCard(card) ? OWN_START : ''
  return (qty !== null && setStock(store, row.id, qty, { at, source: 'initial_import', note })?.row) || row
}

/** The row that a card comes to by its article. One whose goods have all gone to another begins again, like a new one. */
export function rowFor(store: Store, card: ListingFacts, sku: string, at: string, goods: RowDetails = {}): StockFacts {
  const row = rowOf(store, sku)
  if (!row) return beginRow(store, card, sku, at, goods)
  return articleNow(store, sku) === sku ? row : beginAgain(store, row, card, at, goods)
}
/** Goods that were ordered, or made a set, before they had a card are called by their article until it comes. */
function named(store: Store, row: StockFacts, { orig_sku, name, name_ru, image_url, price }: ListingFacts): StockFacts {
  const isNamed = row.name !== row.id || cardsOf(store, row.id).length > 0
  return isNamed || orig_sku !== undefined ? row : store.stock.put({ ...row, name, name_ru, image_url, price })
}
/** The row tells of the card's goods now. Their pieces come to those that lie there, or to what is owed. */
function beginAgain(store: Store, row: StockFacts, { qty }: ListingFacts, at: string, goods: RowDetails): StockFacts {
  if (qty === null) return row
  const hasOnlyCost = Boolean(row.qty) && goods.cost_price === null
  store.stock.put({ ...row, ...goods, ...(hasOnlyCost && { cost_price: row.cost_price }) })
  return setStock(store, row.id, (row.qty ?? 0) + qty, regrouped(at))?.row ?? row
}

/** The card counts under this row from now on; its article at the channel stays. */
export function linkCard(store: Store, tied: ListingFacts, sku: string, at: string): ListingFacts {
  const home = homeOf(tied)
  const isHome = normKey(home) === normKey(sku)
  // Goods that went along to the wrong row come back first: it keeps its own.
  const isBack = tied.orig_sku !== undefined && (isHome || articleNow(store, home) !== home)
  const card = isBack ? unlinkCard(store, tied, at) : tied
  return isBack && isHome ? card : joinCard(store, card, sku, at)
}

/** The goods that it counted for are those of this row. */
export function joinCard(store: Store, card: ListingFacts, sku: string, at: string): ListingFacts {
  const row = rowFor(store, card, sku, at)
  const { orig_sku: _article, platform_sku: _conflict, ...plain } = card
  const article = articleOf(card)
  const isAtHome = normKey(article) === normKey(row.id)
  const isItsOwn = card.orig_sku === undefined || card.sku === noSkuKey(card)
  const had = isItsOwn ? { qty: heldAt(card), at } : card.had
  // A row without a count leaves the card its own.
  const isTold = row.qty !== null && pushQty(store, [{ ...plain, sku: row.id }], row.qty).failed.length === 0
  const counted = isTold ? { ...plain, ...holding(row.qty, row), had } : plain
  const linked = placeUnder(store, isAtHome ? counted : { ...counted, orig_sku: article }, row, at)
  const takesRow = isItsOwn || isAtHome
  leaveRow(store, card.sku, at, takesRow ? row.id : undefined)
  recountKitsWith(store, row.id, at)
  return linked
}

/**
 * Back under the row of its own article, which it begins anew if that is gone. Who has tied it to the wrong goods soon sees
 * it: within a day, its own are as they were.
 */
export function unlinkCard(store: Store, card: ListingFacts, at: string): ListingFacts {
  const { was, sku = '' } = store.joinedArticle.get(normKey(homeOf(card))) ?? {}
  const { is_unified: _pair, had, ...own } = card
  const isSoon = (before: { at: string }) => before.at > timeBefore(new Date(at), 1)
  const other = store.stock.get(sku)
  let held = mostOf([card])
  if (was && other && isSoon(was)) {
    const returnsCost = was.gave_cost && other.cost_price === was.row.cost_price
    const from = returnsCost ? store.stock.put({ ...other, cost_price: null }) : other
    held = partGoods(store, was.row, from, regrouped(at)).qty
  }
  const hasTheirs = card.sku !== noSkuKey(card) && !isStockShared(store)
  if (hasTheirs && had && isSoon(had)) held = had.qty
  return sendHome(store, { ...own, ...holding(held) }, articleOf(card), at)
}

/**
 * The goods have another article from now on, at every ФОП that has them as an own product; they take along all that the
 * stock knows of them. What a marketplace sells under that article is the same, counted there already; else the pieces
 * come to those that lie there. What a marketplace goes on selling stays here.
 */
export function renameCard(store: Store, card: ListingFacts, article: string, at: string): ListingFacts {
  const { id: _id, name: _name, qty: _qty, batches: _batches, ...goods } = store.stock.get(card.sku) ?? {}
  if (articleNow(store, article) !== card.sku) freeArticle(store, article)
  const others = sharingArticle(store, card)
  for (const { id } of others) store.listing.remove(id)
  const row = rowOf(store, article)
  const there = row ? cardsOf(store, row.id) : []
  const isLast = cardsOf(store, card.sku).length === 1
  if (row && row.id !== card.sku && isLast && there.every(isOwnCard))
    beginAgain(store, row, card, at, there.length > 0 ? {} : goods)
  const takesPieces = isLast || isCountedApart(store, card.sku)
  const renamed = sendHome(store, takesPieces ? card : { ...card, ...holding(card.qty && 0) }, article, at, goods)
  for (const { orig_sku: _article, ...other } of others)
    placeUnder(store, other, rowFor(store, renamed, renamed.sku, at), at)
  return renamed
}
/** The own products of other ФОПи that name the same pieces by the same article. */
export const sharingArticle = (store: Store, card: ListingFacts): ListingFacts[] =>
  cardsOf(store, card.sku).filter(
    (one) => isOwnCard(one) && one.shop_id !== card.shop_id && normKey(articleOf(one)) === normKey(articleOf(card)),
  )

/** `goods`: the row that it leaves goes on under its article. So does one that the card was detached to. */
function sendHome(store: Store, card: ListingFacts, article: string, at: string, goods?: RowDetails): ListingFacts {
  const { orig_sku: _article, ...plain } = card
  const row = rowFor(store, card, article.trim() || noSkuKey(card), at, goods)
  const placed = placeUnder(store, plain, row, at)
  leaveRow(store, card.sku, at, goods || card.sku === noSkuKey(card) ? row.id : undefined)
  recountKitsWith(store, row.id, at)
  return store.listing.get(placed.id) ?? placed
}

/** The card becomes a row of its own, with the quantity that it holds. */
export function detachCard(store: Store, card: ListingFacts, at: string): ListingFacts {
  if (card.orig_sku !== undefined) return unlinkCard(store, card, at)
  const { category, cost_price } = rowOf(store, card.sku) ?? {}
  const goods = { category: category ?? '', cost_price: cost_price ?? null }
  return linkCard(store, card, rowFor(store, card, noSkuKey(card), at, goods).id, at)
}

/** `heir`: the row whose goods these are from now on. */
export function removeCard(store: Store, card: ListingFacts, at: string, heir?: string) {
  store.listing.remove(card.id)
  leaveRow(store, card.sku, at, heir)
  const left = store.stock.get(card.sku)
  if (left && cardsOf(store, left.id).length === 0) store.stock.put({ ...left, is_given_up: true })
}

interface OrderedGoods extends Omit<CardKey, 'product_id'> {
  article: string
  name: string
  price: number
  image_url: string
}
/** Orders that carry this article count under the row from now on. Where no card of it is known, the order tells of one. */
export function linkArticle(store: Store, { article, ...goods }: OrderedGoods, sku: string, at: string) {
  const place = { ...goods, marketplace: channelOfCards(goods.marketplace) }
  const linked = linkedCard(store, place, article)
  const card =
    linked && isAt(linked, place)
      ? linked
      : cardsOf(store, rowOf(store, article)?.id ?? article).find((one) => isAt(one, place))
  // Tied anew, a card that nobody counts would get this row's number, and the row would follow it from then on.
  if (card) return card.sku === sku ? card : linkCard(store, card, sku, at)
  return addCard(store, { ...place, sku, orig_sku: article, qty: null }, at)
}
/** The seller's own site sends its orders as `manual`, but its goods are no own products of the catalogue. */
export const channelOfCards = (marketplace: string) => (marketplace === 'manual' ? 'site' : marketplace)

/** What the channel calls the card; empty where it has no article. */
export const articleOf = (card: ListingFacts) => card.orig_sku ?? (card.sku.startsWith('#') ? '' : card.sku)

/** The article of the row that is the card's own. */
const homeOf = (card: ListingFacts) => articleOf(card).trim() || noSkuKey(card)

/** What an own product begins with; 0, where its field was left empty. */
const OWN_START = 'Каталог'
/** Nobody has counted these own goods yet: their first marketplace tells how many there are. */
function isUncounted(store: Store, row: StockFacts): boolean {
  const isOwn = row.listed_qty === undefined && !store.kit.get(row.id) && cardsOf(store, row.id).every(isOwnCard)
  const counts = store.ledger.where('sku', row.id).filter(({ holder }) => !holder)
  return isOwn && counts.some(({ note }) => note === OWN_START) && counts.every(({ delta }) => delta === 0)
}
function placeUnder(store: Store, card: ListingFacts, row: StockFacts, at: string): ListingFacts {
  store.joinedArticle.remove(normKey(row.id))
  const place = placeToJoin(store, row, card)
  const isFirstCount = !isOwnCard(card) && isUncounted(store, row)
  const placed = store.listing.put({ ...card, sku: row.id })
  if (place && row.qty !== null && !isFirstCount) pushQty(store, [placed], place.held)
  else followCards(store, row.id, regrouped(at))
  return store.listing.get(placed.id) ?? placed
}

/**
 * A row that was only the mirror of its cards goes with the last of them, or its pieces would be counted twice; one that
 * has moved keeps its history, and neither pieces nor batches once the card counts elsewhere (`joined`).
 */
function leaveRow(store: Store, sku: string, at: string, joined?: string) {
  const row = store.stock.get(sku)
  if (!row) return
  if (cardsOf(store, sku).length > 0) {
    if (!isStockShared(store)) followCards(store, sku, regrouped(at))
    return
  }
  let heir = joined === undefined ? undefined : store.stock.get(joined)
  if (isKeptForKits(store, sku, joined) || (isOwing(row) && !(heir && takesDebt(store, heir)))) return

  // They are the same goods: a cost that only this row knows goes along. Batches take theirs by themselves.
  const gave_cost = heir?.cost_price === null && row.cost_price !== null && activeBatches(row.batches).length === 0
  if (heir && gave_cost) heir = store.stock.put({ ...heir, cost_price: row.cost_price })
  if (joined) joinArticle(store, sku, joined, { row, at, gave_cost })
  const entries = store.ledger.where('sku', sku)
  if (row.batches.length > 0 || entries.some(({ source }) => source !== 'initial_import')) {
    if (heir && row.qty) handOverPieces(store, row, heir, at)
    return
  }
  for (const { id } of entries) store.ledger.remove(id)
  if (!joined) for (const { id } of store.joinedArticle.where('sku', sku)) store.joinedArticle.remove(id)
  store.stock.remove(sku)
}

/** Kits stay, and so do their components where no other goods take their place. */
function isKeptForKits(store: Store, sku: string, joined?: string): boolean {
  const isReplaced = joined && !store.kit.get(joined)
  return Boolean(store.kit.get(sku)) || (!isReplaced && kitsWith(store, sku).length > 0)
}

/** What is still owed to orders comes back to the row that owes it. */
const isOwing = ({ qty }: StockFacts) => (qty ?? 0) < 0

function handOverPieces(store: Store, row: StockFacts, heir: StockFacts, at: string) {
  if (isOwing(row)) moveShelf(store, heir, row.qty ?? 0, regrouped(at))
  else takeOverBatches(store, heir, row)
  setStock(store, row.id, 0, regrouped(at))
}

/** Not where nobody counts, or where the quantity is that of the marketplaces' cards or of a kit's components. */
const takesDebt = (store: Store, { id, qty }: StockFacts) =>
  qty !== null && !kitBehind(store, id) && (isStockShared(store) || cardsOf(store, id).every(isOwnCard))

function joinArticle(store: Store, article: string, sku: string, was: Facts['joinedArticle']['was']) {
  // Those that have come to it before go along: other goods may get its name.
  for (const earlier of store.joinedArticle.where('sku', article)) store.joinedArticle.put({ ...earlier, sku })
  store.joinedArticle.put({ id: normKey(article), sku, was })
}

/** Sizes that were given up for this row have their articles again: what names them means them. */
export function partArticles(store: Store, sku: string, sizes: readonly { sku: string }[]) {
  for (const size of sizes) if (articleNow(store, size.sku) === sku) store.joinedArticle.remove(normKey(size.sku))
}

/**
 * Other goods take this article: what names the earlier ones by it calls them by their present one from now on, and what
 * is left of their row goes along.
 */
function freeArticle(store: Store, article: string) {
  const heir = rowNow(store, article)
  if (!heir || articleNow(store, article) === article) return
  renameMentions(store, article, heir.id)
  const row = rowOf(store, article)
  if (!row) return
  for (const entry of store.ledger.where('sku', row.id)) store.ledger.put({ ...entry, sku: heir.id })
  store.stock.put({ ...heir, batches: [...heir.batches, ...row.batches] })
  store.stock.remove(row.id)
}

/** Stores what `change` gives back as another record. */
function rewrite<One extends Doc>(records: Collection<One>, change: (one: One) => One) {
  for (const one of records.all()) {
    const changed = change(one)
    if (changed !== one) records.put(changed)
  }
}

/** In all that names goods by their article, but for their row and its history. */
function renameMentions(store: Store, earlier: string, present: string) {
  type Goods = { sku: string }
  const isEarlier = (sku: string | null) => normKey(sku) === normKey(earlier)
  const isMeant = ({ sku }: Goods) => isEarlier(sku)
  const nameOf = <Name extends string | null>(sku: Name) => (isEarlier(sku) ? present : sku)
  const renamed = <One extends Goods>(one: One): One => (isMeant(one) ? { ...one, sku: present } : one)
  const inLines = <One extends { lines: readonly Goods[] }>(one: One): One =>
    one.lines.some(isMeant) ? { ...one, lines: one.lines.map(renamed) } : one
  const inParts = <One extends { components: readonly Goods[] }>(one: One): One =>
    one.components.some(isMeant) ? { ...one, components: one.components.map(renamed) } : one

  rewrite(store.order, inLines)
  rewrite(store.dropperOrder, inLines)
  rewrite(store.supplierReceipt, inLines)
  rewrite(store.kit, inParts)
  rewrite(store.takenKit, inParts)
  rewrite(store.scanCode, renamed)
  rewrite(store.incoming, renamed)
  rewrite(store.adProject, renamed)
  // Else the supplier's quantity and price would go to the other goods.
  rewrite(store.supplierOffer, (one) => (isEarlier(one.linked_sku) ? { ...one, linked_sku: present } : one))
  rewrite(store.chatThread, (one) => (isEarlier(one.product_sku) ? { ...one, product_sku: present } : one))
  rewrite(store.recipe, (recipe) => ({
    ...recipe,
    finished_sku: nameOf(recipe.finished_sku),
    items: recipe.items.map((item) => ({ ...item, component_sku: nameOf(item.component_sku) })),
  }))
  for (const order of store.productionOrder.where('status', 'planned'))
    store.productionOrder.put({ ...order, finished_sku: nameOf(order.finished_sku) })
  // Else a dropper would be offered the other goods, at the price of these.
  rewrite(store.dropperLink, (link) => {
    if (!link.sku_list.some(isEarlier)) return link
    const sku_list = [...new Set(link.sku_list.map((sku) => normKey(nameOf(sku))))]
    const prices = new Map(Object.entries(link.prices))
    prices.set(normKey(present), prices.get(normKey(present)) ?? prices.get(normKey(earlier)) ?? null)
    prices.delete(normKey(earlier))
    return { ...link, sku_list, prices: Object.fromEntries(prices) }
  })
}

export const regrouped = (at: string): Movement => ({
  at,
  source: 'reconcile',
  note: 'Змінився склад карток',
  isRegrouped: true,
})
