import type { SelectionKey, TrackedProductItem, TrackedProductList } from '@/catalogue/trackedProducts'
import { mayUseShop } from '@/core/access'
import { matches } from '@/core/search'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { route } from '../core/route'
import { cardPrice, cardsOf, isOwnCard, type ListingFacts, shopNameOf } from '../stock/cardFacts'
import { articleOf } from '../stock/cardLinks'
import { isStockShared } from '../stock/places'
import { followCards, type StockFacts, setStock, tellsQty } from '../stock/stockFacts'

// The key of a card is its stock row: the cards of one row are tracked or hidden together.

const alphabet = new Intl.Collator('uk', { numeric: true })
const isTracked = (store: Store, key: string) => !store.stock.get(key)?.is_hidden

function keysOf(store: Store, cards: readonly ListingFacts[]): SelectionKey[] {
  const counts = new Map<string, number>()
  for (const { sku } of cards) counts.set(sku, (counts.get(sku) ?? 0) + 1)
  return [...counts].map(([key, count]) => [key, count, isTracked(store, key)])
}

const itemOf = (store: Store, card: ListingFacts, now: Date): TrackedProductItem => ({
  key: card.sku,
  included: isTracked(store, card.sku),
  shop_id: card.shop_id,
  shop_name: shopNameOf(store, card),
  marketplace: card.marketplace,
  id: card.product_id,
  name: card.name,
  sku: articleOf(card),
  image: card.image_url,
  price: cardPrice(card, now).price || null,
})

/** The marketplaces have counted it meanwhile; the least of their figures promises nothing that isn't there. */
function trackAgain(store: Store, row: StockFacts, at: string) {
  store.stock.put({ ...row, is_hidden: false })
  const why = { at, source: 'reconcile', note: 'Товар повернено в облік' } as const
  const counts = cardsOf(store, row.id).flatMap((card) => (isOwnCard(card) ? [] : (card.qty ?? [])))
  const least = counts.length > 0 ? Math.min(...counts) : null
  if (!isStockShared(store)) followCards(store, row.id, why)
  else if (tellsQty(row, least)) setStock(store, row.id, least, why)
}

const QUERY = {
  shop_id: field.maybe(field.id()),
  marketplace: field.text(40).default(''),
  q: field.cut(200),
  keys_only: field.flag().default(false),
  limit: field.whole(1, 500).default(100),
  offset: field.whole(0, 10_000_000).default(0),
}
const KEYS = field.list(field.exact(), 200_000).default([])

export default [
  route('GET /api/products/selection', { right: 'member', query: QUERY }, ({ store, user, query, now }) => {
    const { shop_id, marketplace, q, limit, offset } = query
    const cards = store.listing.all().filter((card) => mayUseShop(user, card.shop_id))
    const found = cards
      .filter((card) => (!shop_id || card.shop_id === shop_id) && (!marketplace || card.marketplace === marketplace))
      .filter((card) => matches(q, card.name, card.sku, card.orig_sku))
    if (query.keys_only) return { keys: keysOf(store, found) }
    found.sort((a, b) => alphabet.compare(a.name, b.name) || a.id.localeCompare(b.id))
    const shopIds = [...new Set(cards.map((card) => card.shop_id))].sort((a, b) => a - b)
    return {
      items: found.slice(offset, offset + limit).map((card) => itemOf(store, card, now)),
      total: found.length,
      shops: shopIds.map((id) => ({ id, name: shopNameOf(store, { shop_id: id }) })),
      marketplaces: [...new Set(cards.map((card) => card.marketplace))],
    } satisfies TrackedProductList
  }),
  route('POST /api/products/selection', { right: 'stock_edit', body: { include: KEYS, exclude: KEYS } }, (call) => {
    const { store, user, body, at } = call
    const rowsOf = (keys: string[]) =>
      [...new Set(keys)]
        .filter((key) => cardsOf(store, key).some((card) => mayUseShop(user, card.shop_id)))
        .flatMap((key) => store.stock.get(key) ?? [])
    const hidden = rowsOf(body.exclude).filter((row) => !row.is_hidden)
    for (const row of hidden) store.stock.put({ ...row, is_hidden: true })
    const back = rowsOf(body.include).filter((row) => row.is_hidden)
    for (const row of back) trackAgain(store, row, at)
    logAction(store, 'product', `Облік товарів: приховано ${hidden.length}, повернено ${back.length}`, at)
  }),
]
