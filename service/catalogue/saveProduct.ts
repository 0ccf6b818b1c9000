import type { ManualProductBody, ProductVariation } from '@/catalogue/manualProduct'
import type { Right } from '@/core/access'
import { normKey } from '@/core/format'
import { channelOf } from '@/core/vocab/channels'
import { on } from '../core/events'
import type { Store } from '../core/facts'
import { roundedRate, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { articleReader, asSeen, cardsOf, isOwnCard, type ListingFacts, renewCard } from '../stock/cardFacts'
import {
  addCard,
  articleOf,
  newCardNumber,
  partArticles,
  removeCard,
  renameCard,
  sharingArticle,
} from '../stock/cardLinks'
import { refuseCost } from '../stock/costFacts'
import { kitsWith } from '../stock/kitFacts'
import { isCountedApart } from '../stock/places'
import { setCost } from '../stock/purchases'
import { kitBehind, refuseKitQty, rowOf, setCardQty, setStock } from '../stock/stockFacts'
import { askForStockMode } from '../stock/stockMode'
import { keepFirstPrice, keepOwnPrice } from './feedFacts'
import { figuresOf, type OwnProduct, ownProducts } from './ownProducts'

export interface Saver {
  store: Store
  at: string
  /** Who sees no costs sends none: an empty one then erases nothing. */
  seesCosts: boolean
  need: (right: Right) => void
  mayUse: (shopId: number) => boolean
  /** Where articles were typed: how the stock spells them. */
  readArticle?: (sku: string) => string
}

/** A file may name sizes without counting them. */
export type ProductToSave = Omit<ManualProductBody, 'variations'> & {
  variations: (Omit<ProductVariation, 'qty'> & { qty: number | null })[]
}

/** The product, or one of its sizes, as it is to be. */
interface Article {
  sku: string
  name: string
  price: number
  cost_price: number | null
  qty: number | null
  size?: string
}

function articlesOf(body: ProductToSave): Article[] {
  const { name_uk, sku, price, cost_price, qty, variations } = body
  if (variations.length === 0) return [{ sku: sku ?? '', name: name_uk, price: price ?? 0, cost_price, qty }]
  if (new Set(variations.map((one) => normKey(one.sku))).size < variations.length)
    refuse(400, 'Кожен розмір має мати свій артикул')
  return variations.map((one) => ({ ...one, name: `${name_uk} · ${one.size}`, price: one.price ?? price ?? 0 }))
}

const hasArticle = (card: ListingFacts, { sku }: Article) => normKey(articleOf(card)) === normKey(sku)

/** Its row is emptied with the last card. */
function needToLeave({ store, need }: Saver, card: ListingFacts, others: readonly ListingFacts[] = []) {
  const isLeaving = ({ id }: ListingFacts) => [card, ...others].some((one) => one.id === id)
  if (cardsOf(store, card.sku).every(isLeaving) && figuresOf(store, card).qty > 0) need('stock_edit')
}

const detailsOf = (body: ProductToSave, { name, price }: Article) => ({
  name,
  price,
  name_ru: body.name_ru ?? undefined,
  description: body.description ?? undefined,
  images: body.images,
  image_url: body.images[0] ?? '',
})

type Figures = ReturnType<typeof figuresOf>

/** `shown` is what the editor began with: only what was typed over it counts. */
function saveFigures(
  { store, at, seesCosts, need }: Saver,
  card: ListingFacts,
  { qty, cost_price }: Pick<Article, 'qty' | 'cost_price'>,
  shown: Figures,
) {
  const held = figuresOf(store, card)
  if (qty !== null && qty !== shown.qty && qty !== held.qty) {
    need('stock_edit')
    refuseKitQty(store, card.sku)
    setCardQty(store, card, qty, { at, source: 'manual_edit', note: 'Каталог' })
  }
  if (seesCosts && cost_price !== shown.cost_price && cost_price !== held.cost_price) {
    need('stock_edit')
    const row = rowOf(store, card.sku)
    if (row) refuseCost(store, row, cost_price)
    setCost(store, card.sku, cost_price, at)
  }
}

/** No two own products of a ФОП share an article; those of two share its row. */
function refuseTaken(store: Store, sku: string, shopId: number, by?: ListingFacts) {
  const holder = cardsOf(store, rowOf(store, sku)?.id ?? sku).find(
    (card) => isOwnCard(card) && card.shop_id === shopId && card.id !== by?.id,
  )
  if (holder) refuse(409, `Артикул ${sku} уже має товар «${holder.name}»`)
}

/** Whoever is kept to some ФОПи changes no product of another. */
function needShops({ mayUse }: Saver, products: readonly { shop_id: number }[]) {
  if (!products.every(({ shop_id }) => mayUse(shop_id)))
    refuse(403, 'Ці самі товари продає інший ФОП, до якого у вас немає доступу: артикул і розміри в них спільні')
}

function giveNewArticle(saver: Saver, card: ListingFacts, sku: string): ListingFacts {
  const others = sharingArticle(saver.store, card)
  needShops(saver, others)
  needToLeave(saver, card, others)
  for (const one of [card, ...others]) refuseTaken(saver.store, sku, one.shop_id, one)
  // Under another article it would have pieces of its own, which nobody has.
  if (kitBehind(saver.store, card.sku))
    refuse(409, `${card.sku} — це комплект: щоб змінити артикул, спершу видаліть комплект на Складі`)
  return renameCard(saver.store, card, sku, saver.at)
}

function changeCard(
  saver: Saver,
  old: ListingFacts,
  body: ProductToSave,
  article: Article,
  shown = figuresOf(saver.store, old),
): ListingFacts {
  const { store } = saver
  const card = hasArticle(old, article) ? old : giveNewArticle(saver, old, article.sku)
  if (article.price !== card.price) {
    saver.need('prices')
    if (article.price > 0) keepOwnPrice(store, card, article.price)
  }
  const changed = renewCard(store, { ...card, ...detailsOf(body, article) })
  const row = store.stock.get(card.sku)
  const { name, name_ru, image_url, price } = changed
  if (row && cardsOf(store, row.id).length === 1) store.stock.put({ ...row, name, name_ru, image_url, price })
  saveFigures(saver, changed, article, shown)
  return changed
}

function beginCard(saver: Saver, body: ProductToSave, article: Article, product_id?: number) {
  const { store, at, readArticle = articleReader(store, asSeen) } = saver
  const { qty, cost_price } = article
  // Goods on sale would have a second row under their article typed with a Cyrillic "А".
  const alike = readArticle(article.sku)
  const sku = cardsOf(store, alike).length > 0 ? alike : article.sku
  refuseTaken(store, sku, body.shop_id)
  const isKnown = rowOf(store, sku) !== undefined
  // Beside what a marketplace sells, an empty field is no count: with shared stock it would be sold out there too.
  const counted = cardsOf(store, sku).length > 0 ? qty || null : qty
  const place = { shop_id: body.shop_id, marketplace: 'manual', product_id }
  const known = { ...detailsOf(body, article), ...place, sku, qty: counted }
  // A size without a cost of its own has the product's, as with the price.
  keepFirstPrice(store, sku, article.price)
  const card = addCard(store, known, at, { cost_price: saver.seesCosts ? (cost_price ?? body.cost_price) : null })
  const held = figuresOf(store, card)
  // Pieces that lie there already have been counted: what was typed beside them says nothing new.
  const isThere = held.qty > 0
  const cost = (isThere && held.cost_price) || cost_price
  if (isKnown)
    saveFigures(saver, card, { qty: isThere ? held.qty : qty, cost_price: cost }, { qty: 0, cost_price: null })
  return card
}

/** The pieces go on under other articles: left in the old row too, they would be counted twice. */
function giveUpCard(saver: Saver, card: ListingFacts, heir?: string) {
  const { store, at } = saver
  needToLeave(saver, card)
  removeCard(store, card, at, heir)
  const isLeftAlone = store.stock.get(card.sku) && cardsOf(store, card.sku).length === 0
  if (isLeftAlone)
    setStock(store, card.sku, 0, {
      at,
      source: 'manual_edit',
      note: 'Каталог: артикул прибрано з товару',
      isRegrouped: true,
    })
}

/** Nobody sells these goods any more. The pieces of gift sets still lie there, and what is owed to orders stays owed. */
function dropGoods(saver: Saver, card: ListingFacts) {
  const { store, at } = saver
  const isOwing = (rowOf(store, card.sku)?.qty ?? 0) < 0
  if (isOwing || kitsWith(store, card.sku).length > 0) removeCard(store, card, at)
  else giveUpCard(saver, card)
}

/** All sizes become the same goods, which have no article yet. Pieces that a marketplace goes on selling stay there. */
function gatherSizes(saver: Saver, { record, cards }: OwnProduct): ListingFacts {
  const { store, at } = saver
  const { id: product_id, shop_id, name_uk: name, price } = record
  const left = cards.filter((size) => cardsOf(store, size.sku).length === 1 || isCountedApart(store, size.sku))
  const qty = sumOf(left, (size) => figuresOf(store, size).qty)
  const known = { shop_id, marketplace: 'manual', product_id, sku: '', name, price: price ?? 0, qty }
  const card = addCard(store, known, at)
  // It may have been without an article before it had sizes: that row is there, and empty.
  setStock(store, card.sku, qty, { at, source: 'initial_import', isRegrouped: true })
  // For pieces that no batch tells of, and for orders that are still open.
  const priced = left.map((size) => figuresOf(store, size)).filter(({ cost_price }) => cost_price !== null)
  const weightOf = (size: Figures) => (priced.some((one) => one.qty > 0) ? size.qty : 1)
  const worth = sumOf(priced, (size) => weightOf(size) * (size.cost_price ?? 0))
  if (priced.length > 0) setCost(store, card.sku, roundedRate(worth / sumOf(priced, weightOf)), at)
  for (const size of cards) giveUpCard(saver, size, card.sku)
  return store.listing.get(card.id) ?? card
}

/** Products of other ФОПи that are the same goods, with or without sizes. */
function soldElsewhere(store: Store, { cards }: OwnProduct): OwnProduct[] {
  const shared = new Set(cards.flatMap((card) => sharingArticle(store, card)))
  return ownProducts(store).filter((one) => one.cards.length > 0 && one.cards.every((card) => shared.has(card)))
}

/** Makes a product or changes `before`; returns its id. */
export function saveProduct(saver: Saver, body: ProductToSave, before?: OwnProduct): number {
  const { store } = saver
  const id = before?.record.id ?? newCardNumber(store)
  const hasSizes = body.variations.length > 0
  const articles = articlesOf(body)
  const isSameKind = hasSizes === Boolean(before?.record.variations.length)
  const oldCards = before?.cards ?? []
  // The goods get or lose their sizes as a whole: left behind at another ФОП, they would be counted there once more.
  const others = before && !isSameKind ? soldElsewhere(store, before) : []
  const otherCards = others.flatMap(({ cards }) => cards)
  needShops(saver, otherCards)
  for (const { id } of otherCards) store.listing.remove(id)
  const keptCards = articles.map((article) =>
    isSameKind ? oldCards.find((card) => hasArticle(card, article)) : undefined,
  )
  const left = oldCards.filter((card) => !keptCards.includes(card))
  // Another article for the same size, or for the whole product: the goods are the same.
  const heldCards = articles.map(({ size }, place) => {
    const sizeOf = (card: ListingFacts) => before?.record.variations[oldCards.indexOf(card)]?.size
    const same = keptCards[place] ?? left.find((card) => sizeOf(card) === size)
    if (same && left.includes(same)) left.splice(left.indexOf(same), 1)
    return same
  })
  const gathered = before && !hasSizes && !isSameKind ? gatherSizes(saver, before) : undefined
  for (const card of gathered ? [] : left) {
    if (isSameKind) dropGoods(saver, card)
    else {
      giveUpCard(saver, card)
      partArticles(store, card.sku, articles)
    }
  }

  const sizes = articles.map((article, place) => {
    const held = heldCards[place] ?? gathered
    const card = held
      ? changeCard(saver, held, body, article, gathered && before?.record)
      : beginCard(saver, body, article, hasSizes ? undefined : id)
    const hasOwnPrice = typeof body.variations[place]?.price === 'number'
    return { size: article.size ?? '', card: card.id, hasOwnPrice }
  })
  const { shop_id, name_uk, name_ru, sku, price, description, images } = body
  if (hasSizes) store.sizedProduct.put({ id, shop_id, name_uk, name_ru, sku, price, description, images, sizes })
  else store.sizedProduct.remove(id)
  openOwnChannel(store, shop_id)
  askAboutOwnPieces(store, articles, saver.at)
  // Their pieces lie under the new articles by now; name, pictures and price stay those of each ФОП.
  const untold = { qty: 0, cost_price: null }
  const variations = body.variations.map((size) => ({ ...size, ...untold, price: null }))
  for (const { record, cards } of others) {
    const same = { ...record, ...untold, sku, variations }
    saveProduct(saver, { ...same, price: record.price ?? cards[0]?.price ?? null }, { record: same, cards: [] })
  }
  return id
}

export function deleteProduct(saver: Saver, { record, cards }: OwnProduct) {
  for (const card of cards) dropGoods(saver, card)
  saver.store.sizedProduct.remove(record.id)
}

/** Own pieces of goods that a marketplace counts by itself are as good as another marketplace's: they could be sold twice. */
export function askAboutOwnPieces(store: Store, goods: readonly { sku: string }[], at: string) {
  if (goods.some(({ sku }) => isCountedApart(store, rowOf(store, sku)?.id ?? ''))) askForStockMode(store, true, at)
}

/** The shop's own orders get their place on the phone. */
export function openOwnChannel(store: Store, shopId: number) {
  const shop = store.shop.get(shopId)
  if (shop && !shop.has_manual) store.shop.put({ ...shop, has_manual: true })
}

/** Sales at the counter and from the seller's own site are its own too. */
export const openChannelOfSale = on('order.arrived', ({ store, order }) => {
  if (channelOf(order.marketplace) === 'manual') openOwnChannel(store, order.shop_id)
})
