import { isNoSkuKey } from '@/stock/stock'
import { file } from '../core/answers'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { publishCode } from '../core/publicCodes'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { freeStock } from '../dropship/offeredGoods'
import { cardInFeed, cardPrice, cardsOf, fedCard, heldAt, pricedInFeed, withListed } from './cardFacts'
import { isStockShared } from './places'
import { type StockFacts, visibleRows } from './stockFacts'
import { groupsOf, groupTag, pictureTags, tag, xmlText, ymlCatalog } from './yml'

declare module '../core/publicCodes' {
  interface PublicCodes {
    catalogFeed: true
  }
}
declare module '../core/facts' {
  interface Facts {
    catalogFeed: { id: 'link'; code: string }
  }
}

interface FeedCall {
  now: Date
  origin: string
  /** For goods whose card names none. */
  brand: string
}
function offer(store: Store, row: StockFacts, qty: number | null, call: FeedCall): string {
  const { now, origin, brand } = call
  const cards = cardsOf(store, row.id)
  const card = cardInFeed(cards)
  const priced = pricedInFeed(store, row.id)
  const { price, original_price } = priced ? cardPrice(priced, now) : { price: row.price, original_price: null }
  if (!(price > 0)) return ''
  // An own card that was typed in has none yet.
  const pictures = card?.images?.length ? card.images : [card?.image_url || row.image_url]
  const name = card?.name ?? row.name
  return [
    `<offer id="${xmlText(row.id)}" available="${qty !== 0}">`,
    tag('vendorCode', row.id),
    tag('name', card?.name_ru ?? name),
    tag('name_ua', name),
    tag('price', price),
    tag('oldprice', original_price),
    tag('currencyId', 'UAH'),
    groupTag(row.category),
    ...pictureTags(pictures, origin),
    tag('vendor', cards.find((one) => one.brand)?.brand ?? brand),
    tag('description', card?.description_ru ?? card?.description),
    tag('description_ua', card?.description),
    tag('quantity_in_stock', qty),
    '</offer>',
  ].join('')
}

/** All goods in the YML format, laid out like Prom's own export. */
function catalogFeed(store: Store, call: FeedCall): string {
  const rows = visibleRows(store).filter((row) => !isNoSkuKey(row.id))
  const free = freeStock(store)
  /** Where each card counts apart, the row shows the fullest. */
  function heldWhereRead(row: StockFacts): number {
    const card = isStockShared(store) ? undefined : fedCard(store, row.id)
    return (card && withListed(row, heldAt(card))) ?? Number.POSITIVE_INFINITY
  }
  const offers = rows.map((row) => {
    const qty = row.qty === null ? null : Math.max(0, Math.min(free.qtyOf(row), heldWhereRead(row)))
    return offer(store, row, qty, call)
  })
  return ymlCatalog(store.shop.all()[0]?.name, groupsOf(rows), offers, call.now)
}

export default [
  route('GET /api/catalog-feed/link', { right: 'stock' }, ({ store, origin, need }) => {
    need('bulk_export')
    const { code } =
      store.catalogFeed.get('link') ??
      store.catalogFeed.put({ id: 'link', code: publishCode(store, 'catalogFeed', true) })
    return { url: `${origin}/api/catalog-feed/${code}/products.xml` }
  }),
  route(
    'GET /api/catalog-feed/:code/products.xml',
    { right: 'public', query: { brand: field.text(120).default(''), download: field.flag().default(false) } },
    ({ openCode, params, query, now, origin }) => {
      const { store } = openCode('catalogFeed', params.code) ?? refuse(404, 'Вигрузку не знайдено')
      // Nobody sells any more: whoever imports it would go on offering the goods.
      if (store.shop.all().length === 0) refuse(404, 'Вигрузку не знайдено')
      const bytes = catalogFeed(store, { now, origin, brand: query.brand })
      return file({ name: 'products.xml', type: 'application/xml; charset=utf-8', bytes, isInline: !query.download })
    },
  ),
]
