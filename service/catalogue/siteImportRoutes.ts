import type { FeedImportResult } from '@/catalogue/storefront'
import { normKey } from '@/core/format'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, route } from '../core/route'
import { meantShop } from '../shops/shopFacts'
import { byArticleNow, cardsOf, isOwnCard, renewCard, toldOwnCard } from '../stock/cardFacts'
import { addCard } from '../stock/cardLinks'
import { shelfOf } from '../stock/places'
import { rowOf, setStock, tellsQty } from '../stock/stockFacts'
import { inHryvnias } from './feedFacts'
import { askedPriceList } from './feedRoutes'
import type { ListedOffer } from './playedSuppliers'
import { askAboutOwnPieces, openOwnChannel } from './saveProduct'
import { changeStorefront, storefrontOf } from './storefrontFacts'

type Importer = Pick<RouteCall, 'store' | 'user' | 'shopId' | 'at'>
type SiteOffer = ListedOffer & { sku: string }

/** The site's quantity counts only for goods that no marketplace sells. */
function importOffer(call: Importer, offer: SiteOffer, shop_id: number) {
  const { store, at } = call
  const { sku, name, pictures, category } = offer
  const row = rowOf(store, sku)
  const cards = row ? cardsOf(store, row.id) : []
  const own = row && toldOwnCard(call, row.id)
  const isOnMarketplaces = cards.some((card) => !isOwnCard(card))
  // A marketplace's pieces are no own ones.
  const known = row && shelfOf(store, row) ? row.qty : null
  const qty = offer.qty ?? (offer.available ? (isOnMarketplaces ? known : Math.max(1, row?.qty ?? 0)) : 0)
  const price = inHryvnias(offer.rrp ?? offer.price, offer.currency) ?? own?.price ?? 0
  const told = { name, price, images: pictures, image_url: pictures[0] ?? '' }
  if (own) renewCard(store, { ...own, ...told })
  else addCard(store, { ...told, shop_id, marketplace: 'manual', sku, qty }, at, { category: category ?? '' })
  if (row && !isOnMarketplaces && tellsQty(row, qty))
    setStock(store, row.id, qty, { at, source: 'manual_edit', note: 'Імпорт із сайту' })
  return { isNew: !own, isOnMarketplaces }
}

export default [
  route(
    'POST /api/manual/import-feed',
    { right: 'catalog', body: { feed_url: field.filled(2_000, 'Встав лінк фіду') } },
    (call) => {
      const { store, body, at, need } = call
      need('stock_edit')
      need('prices')
      const shop = meantShop(call)
      const { imports } = storefrontOf(store, shop.id)
      const { offers } = askedPriceList(body.feed_url, imports)
      const listed = new Map<string, SiteOffer>()
      const duplicates: { sku: string }[] = []
      for (const offer of offers) {
        const sku = offer.sku ?? offer.offer_id
        if (listed.has(normKey(sku))) duplicates.push({ sku })
        else listed.set(normKey(sku), { ...offer, sku })
      }
      const outcomes = byArticleNow(store, [...listed.values()]).map((offer) => importOffer(call, offer, shop.id))
      const imported = outcomes.filter(({ isNew }) => isNew).length
      const result: FeedImportResult = {
        imported,
        updated: outcomes.length - imported,
        total: offers.length,
        duplicates_count: duplicates.length,
        duplicates,
        on_marketplaces: outcomes.filter(({ isOnMarketplaces }) => isOnMarketplaces).length,
      }
      changeStorefront(store, shop.id, { imports: imports + 1 })
      openOwnChannel(store, shop.id)
      askAboutOwnPieces(store, [...listed.values()], at)
      logAction(store, 'product', `Імпорт із сайту: нових товарів ${imported}, оновлено ${result.updated}`, at, shop.id)
      return playedAnswer(result, body.feed_url)
    },
  ),
]
