import { mayUseShop } from '@/core/access'
import { matches } from '@/core/search'
import { cabinetLink } from '@/stock/cardPrices'
import {
  cardKeyOf,
  isNoSkuKey,
  MOST_CARDS_FOUND,
  type NoSkuItem,
  type SkuLinkCard,
  type SkuLinkRecord,
  skuOrName,
} from '@/stock/stock'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { refuse } from '../core/refusal'
import { route } from '../core/route'
import { allowedCard, askedCard, askedRow, cardFields, skuField } from './asked'
import { cardPlace, cardsOf, type ListingFacts, shopNameOf } from './cardFacts'
import { articleOf, detachCard, joinCard, linkCard, unlinkCard } from './cardLinks'
import { rowOf, setStock } from './stockFacts'

const isLinkable = ({ marketplace }: ListingFacts) => marketplace === 'prom' || marketplace === 'rozetka'

export default [
  route(
    'GET /api/sku-links',
    { right: 'stock', query: { sku: field.text().default('') } },
    ({ store, user, query: { sku } }): { items: SkuLinkRecord[] } => ({
      items: (sku ? cardsOf(store, rowOf(store, sku)?.id ?? sku) : store.listing.all())
        .filter((card) => card.orig_sku !== undefined && mayUseShop(user, card.shop_id))
        .map((card) => ({
          ...cardKeyOf(card),
          master_sku: card.sku,
          name: card.name,
          orig_sku: articleOf(card),
          shop_name: shopNameOf(store, card),
        })),
    }),
  ),
  route(
    'GET /api/sku-links/cards',
    { right: ['orders', 'stock'], query: { q: field.text().default(''), any_mkt: field.flag().default(false) } },
    ({ store, user, query: { q, any_mkt } }): { items: SkuLinkCard[] } => ({
      items: store.listing
        .all()
        .filter((card) => (any_mkt || isLinkable(card)) && mayUseShop(user, card.shop_id))
        .filter((card) => q && matches(q, card.name, card.sku, card.orig_sku))
        .slice(0, MOST_CARDS_FOUND)
        .map((card) => ({
          ...cardKeyOf(card),
          name: card.name,
          shop_name: shopNameOf(store, card),
          sku: isNoSkuKey(card.sku) ? '' : card.sku,
          orig_sku: isNoSkuKey(card.sku) ? undefined : card.orig_sku,
          image_url: card.image_url,
          qty: card.qty,
        })),
    }),
  ),
  route(
    'POST /api/sku-links',
    { right: 'stock_edit', body: { master_sku: skuField, cards: field.list(field.object(cardFields), 200) } },
    (call) => {
      const { store, at, body } = call
      const row = askedRow(store, body.master_sku)
      const skipped: { reason: string }[] = []
      for (const key of body.cards) {
        const card = allowedCard(call, key)
        if (!card) skipped.push({ reason: `картку ${key.product_id} не знайдено` })
        else if (!isLinkable(card)) skipped.push({ reason: `«${card.name}» — не з Prom чи Розетки` })
        else if (card.sku === row.id) skipped.push({ reason: `«${card.name}» уже рахується як цей товар` })
        else linkCard(store, card, row.id, at)
      }
      const linked = body.cards.length - skipped.length
      if (linked > 0) logAction(store, 'stock', `${skuOrName(row.id, row)}: привʼязано карток — ${linked}`, at)
      return { linked, skipped }
    },
  ),
  route('DELETE /api/sku-links/:shop/:marketplace/:product', { right: 'stock_edit' }, (call) => {
    const { store, at, params } = call
    const key = {
      shop_id: Number(params.shop),
      marketplace: params.marketplace ?? '',
      product_id: Number(params.product),
    }
    const card = askedCard(call, key)
    if (card.orig_sku === undefined) refuse(404, 'Ця картка ні до чого не привʼязана')
    unlinkCard(store, card, at)
    logAction(store, 'stock', `${skuOrName(card.sku, card)}: відвʼязано картку ${cardPlace(store, card)}`, at)
  }),
  route('POST /api/sku-links/detach', { right: 'stock_edit', body: cardFields }, (call) => {
    const { store, at } = call
    const card = askedCard(call, call.body)
    if (card.orig_sku === undefined && cardsOf(store, card.sku).length < 2)
      refuse(409, 'Картка вже стоїть окремим рядком')
    detachCard(store, card, at)
    logAction(store, 'stock', `${skuOrName(card.sku, card)}: відвʼязано картку ${cardPlace(store, card)}`, at)
  }),
  /** The card goes to the row of its new article, which gets the chosen quantity. */
  route(
    'POST /api/sku-links/resolve',
    { right: 'stock_edit', body: { ...cardFields, keep: field.oneOf(['here', 'there']) } },
    (call) => {
      const { store, at, body } = call
      const card = askedCard(call, body)
      const there =
        rowOf(store, card.platform_sku ?? '') ?? refuse(409, 'Артикул цієї картки вже збігається зі складом')
      const here = card.sku
      const hereQty = Math.max(0, store.stock.get(here)?.qty ?? 0)
      if (body.keep === 'here')
        setStock(store, there.id, hereQty, { at, source: 'reconcile', note: `Обʼєднано з ${here}` })
      joinCard(store, { ...card, orig_sku: there.id }, there.id, at)
      logAction(store, 'stock', `${skuOrName(there.id, there)}: обʼєднано з карткою ${cardPlace(store, card)}`, at)
    },
  ),

  route('GET /api/products/no-sku', { right: 'stock' }, ({ store, user }): { items: NoSkuItem[] } => ({
    items: store.listing
      .all()
      .filter((card) => isNoSkuKey(card.sku) && !articleOf(card) && isLinkable(card))
      .filter((card) => (card.qty ?? 0) > 0 && mayUseShop(user, card.shop_id))
      .map((card) => ({
        id: card.product_id,
        marketplace: card.marketplace,
        shop_name: shopNameOf(store, card),
        name: card.name,
        image: card.image_url,
        qty: card.qty ?? 0,
        url: cabinetLink(card),
      })),
  })),
]
