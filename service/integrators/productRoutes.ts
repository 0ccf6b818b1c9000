import { normKey } from '@/core/format'
import { channelOf } from '@/core/vocab/channels'
import { isNoSkuKey } from '@/stock/stock'
import type { Store } from '../core/facts'
import { articleNow, cardPrice, cardsOf, type ListingFacts, mostOf } from '../stock/cardFacts'
import { articleOf } from '../stock/cardLinks'
import { qtyOnShelf } from '../stock/places'
import { retailPrice } from '../stock/rowViews'
import { isLeftToMarketplaces, type StockFacts } from '../stock/stockFacts'
import { type KeyCall, keyRoute } from './keyRoute'
import { PAGE, pageOf, shownTime, sinceField } from './pages'
import { PRODUCT, pageRecord } from './records'
import { activeShops } from './shops'
import { askedSkus, SKUS } from './stockRoutes'

const MOST_SKUS = 100

interface Product {
  row: StockFacts
  cards: readonly ListingFacts[]
  changed_at: string
}

/** Every article with its cards in the active ФОПи. Cards without an article of their own are left out. */
function productsOf(store: Store): Product[] {
  const shops = new Set(activeShops(store).map(({ id }) => id))
  return store.stock.all().flatMap((row) => {
    if (isNoSkuKey(row.id)) return []
    const cards = cardsOf(store, row.id).filter((card) => shops.has(card.shop_id) && articleOf(card) !== '')
    const times = [store.stock.writtenAt(row.id), ...cards.map(({ id }) => store.listing.writtenAt(id))]
    return [{ row, cards, changed_at: times.sort().at(-1) ?? '' }]
  })
}

function productView({ store, now, origin }: KeyCall, { row, cards, changed_at }: Product) {
  const isCounted = !isLeftToMarketplaces(store, row) && row.qty !== null
  const name_ru = row.name_ru ?? cards.find((card) => card.name_ru)?.name_ru ?? null
  return {
    sku: normKey(row.id),
    name: row.name,
    name_uk: row.name,
    name_ru,
    price: retailPrice(store, row, now),
    currency: 'UAH',
    stock_qty: isCounted ? qtyOnShelf(store, row) : mostOf(cards),
    stock_source: isCounted ? ('kordyx' as const) : ('marketplace' as const),
    cost_price: row.cost_price,
    barcodes: store.scanCode.all().flatMap(({ id, sku }) => (articleNow(store, sku) === row.id ? id : [])),
    // A program elsewhere can't open an address without its host.
    image_url: row.image_url ? new URL(row.image_url, origin).href : null,
    updated_at: shownTime(changed_at),
    listings: cards.map((card) => ({
      shop_id: card.shop_id,
      marketplace: channelOf(card.marketplace),
      product_id: String(card.product_id),
      external_id: null,
      sku: articleOf(card),
      name: card.name,
      price: cardPrice(card, now).price,
      currency: 'UAH',
      qty: card.qty,
      presence: card.presence ?? (card.qty === 0 ? ('not_available' as const) : ('available' as const)),
      status: card.status ?? ('active' as const),
      cost_price: row.cost_price,
      hidden_in_kordyx: row.is_hidden === true,
    })),
  }
}

export default [
  keyRoute(
    'GET /api/v1/products',
    {
      summary: 'Товари: один рядок на артикул, з усіма його картками',
      query: { sku: SKUS, updated_since: sinceField(), ...PAGE },
      answers: pageRecord(PRODUCT),
    },
    (call) => {
      const { updated_since = '' } = call.query
      const asked = askedSkus(call.query.sku, MOST_SKUS)
      const products = productsOf(call.store).filter(
        ({ row, changed_at }) => (!asked || asked.has(normKey(row.id))) && changed_at >= updated_since,
      )
      const pages = {
        like: ['', 'products', ''],
        positionOf: ({ row, changed_at }: Product) => [changed_at, 'products', row.id],
      }
      const { items, next_cursor } = pageOf(products, call.query, pages)
      return { data: items.map((product) => productView(call, product)), next_cursor }
    },
  ),
]
