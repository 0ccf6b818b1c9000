import { mayUseShop } from '@/core/access'
import { formatUah } from '@/core/format'
import { isFedByFile, promBasePrice } from '@/stock/cardPrices'
import {
  cardKeyOf,
  type DiscountRenewal,
  type ExpiringDiscounts,
  type PriceAllResult,
  priceRowKey,
  skuOrName,
} from '@/stock/stock'
import { keepOwnPrice } from '../catalogue/feedFacts'
import { logAction } from '../core/actionLog'
import { addDays, kyivDay } from '../core/days'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { priceNews } from '../core/money'
import { playedAnswer } from '../core/played'
import { refuse } from '../core/refusal'
import { type RouteCall, route } from '../core/route'
import { allowedCard, askedRow, cardFields, skuField } from './asked'
import { cardPrice, changeCardPrice, isTold, type ListingFacts, pricedInFeed, shopNameOf } from './cardFacts'
import { endingDiscounts } from './endingDiscounts'
import { discountDaysLeft } from './rowViews'

const priceField = field.number(0.01, 100_000_000)

/**
 * The buyer gets this price: a running discount at Prom stays, and the price before it follows. One that is over is
 * forgotten: renewed later, it would take its part off this price.
 */
function setBuyerPrice(store: Store, card: ListingFacts, price: number, now: Date) {
  if (card.marketplace === 'kasta' && card.promo_price)
    return { ok: false, skipped: true, error: 'На Kasta діє акційна ціна — змініть ціну в картці' }
  const told = isFedByFile(card.marketplace) && pricedInFeed(store, card.sku)
  if (told && told.id !== card.id && cardPrice(told, now).price !== price) {
    const kept = formatUah(cardPrice(told, now).price, { unit: 'грн', digits: 'exact' })
    return { ok: false, skipped: true, error: `У фіді (XML) лишилося ${kept} з іншої картки — виберіть і її` }
  }
  const shown = cardPrice(card, now)
  const discount = shown.discount_active ? (card.discount ?? null) : null
  const change = { price: promBasePrice({ ...card, ...shown, discount }, price) ?? price, discount }
  const error = changeCardPrice(store, card, change)
  if (error && isTold(store, card)) return { ok: false, error }
  keepOwnPrice(store, { sku: card.sku, price: shown.price }, price)
  return { ok: true, new_price: cardPrice({ ...card, ...change }, now).price, error: error ?? undefined }
}

const cardsNumbered = ({ store, user }: RouteCall<unknown, unknown>, marketplace: string, product_id: number) =>
  store.listing
    .where('product_id', product_id)
    .filter((card) => card.marketplace === marketplace && mayUseShop(user, card.shop_id))

export default [
  route(
    'POST /api/stock/price-all',
    { right: 'prices', body: { sku: skuField, price: priceField, cards: field.list(field.object(cardFields), 200) } },
    (call) => {
      const { store, now, at, body } = call
      const row = askedRow(store, body.sku)
      const before: number[] = []
      // Of two cabinets that read the file of goods, the second has the price that the first has got by then.
      const fed = pricedInFeed(store, row.id)?.id
      const fedFirst = [...body.cards].sort((a, b) => +(priceRowKey(b) === fed) - +(priceRowKey(a) === fed))
      const results = fedFirst.map((key): PriceAllResult => {
        const card = allowedCard(call, key)
        if (card?.sku !== row.id) return { ...key, ok: false, skipped: true, error: 'Картки вже немає в цьому товарі' }
        const result = setBuyerPrice(store, card, body.price, now)
        if (result.ok) before.push(cardPrice(card, now).price)
        return { ...cardKeyOf(card), ...result }
      })
      if (before.length > 0) {
        const news = priceNews(before, body.price)
        logAction(store, 'product', `${skuOrName(row.id, row)}: ціна ${news}, карток: ${before.length}`, at)
      }
      return playedAnswer({ results }, row.ttn_name ?? '')
    },
  ),
  route(
    'POST /api/products/:id/kasta-price',
    {
      right: 'prices',
      body: { new_price: priceField, old_price: field.amount().nullish(), promo_new_price: field.amount().nullish() },
    },
    (call) => {
      const { store, at, params } = call
      const { new_price: price, old_price, promo_new_price } = call.body
      const card =
        cardsNumbered(call, 'kasta', Number(params.id)).find(({ shop_id }) => call.isShopShown(shop_id)) ??
        refuse(404, 'Картку не знайдено')
      const promo_price = promo_new_price || card.promo_price || null
      if (old_price && old_price < price) refuse(400, 'Стара ціна не може бути нижчою за ціну продажу')
      if (promo_price && promo_price > price) refuse(400, 'Акційна ціна не може бути вищою за ціну продажу')
      const error = changeCardPrice(store, card, { price, old_price: old_price || null, promo_price })
      if (error) refuse(400, error)
      keepOwnPrice(store, card, price)
      logAction(store, 'product', `${skuOrName(card.sku, card)}: ціна на Kasta ${priceNews([card.price], price)}`, at)
      return playedAnswer({ ok: true }, store.stock.get(card.sku)?.ttn_name ?? '')
    },
  ),

  route(
    'GET /api/products/expired-discounts',
    { right: ['stock', 'products'] },
    ({ store, user, now }): ExpiringDiscounts => {
      const cards = endingDiscounts(store, now).filter((card) => mayUseShop(user, card.shop_id))
      return {
        count: cards.length,
        sku_count: new Set(cards.map((card) => card.sku)).size,
        product_ids: cards.map((card) => card.product_id),
        items: cards.map((card) => ({
          product_id: card.product_id,
          image: card.image_url || null,
          name: card.name,
          sku: card.sku,
          shop_name: shopNameOf(store, card),
          disc_value: card.discount?.value ?? null,
          disc_type: card.discount?.type ?? 'amount',
        })),
      }
    },
  ),
  /**
   * Days count from a discount's last day, or from today once it is over. One that runs longer than the asked date keeps
   * its own. A card without a discount gets none. An article's other cards whose discounts end too go along: lists that
   * have one line for all of them name only the first.
   */
  route(
    'POST /api/products/bulk-extend-discount',
    {
      right: 'prices',
      body: {
        product_ids: field.list(field.id(), 10_000),
        extend_to_date: field.maybe(field.day()),
        extend_days: field.whole(1, 365).nullish(),
      },
    },
    (call): DiscountRenewal => {
      const { store, now, at, isShopShown } = call
      const { product_ids, extend_to_date, extend_days } = call.body
      const today = kyivDay(now)
      if (extend_to_date ? extend_to_date <= today : !extend_days) refuse(400, 'Оберіть дату в майбутньому')
      const failed: DiscountRenewal['failed'] = []
      const extended = new Set<string>()
      let queued = 0
      const asked = product_ids.flatMap((id) => cardsNumbered(call, 'prom', id))
      const articles = new Set(asked.map(({ sku }) => sku))
      const others = endingDiscounts(store, now).filter(({ sku, shop_id }) => articles.has(sku) && isShopShown(shop_id))
      for (const card of new Set([...asked, ...others])) {
        const { discount, product_id, sku } = card
        if (!discount) continue
        let until =
          extend_to_date ?? addDays(today, Math.max(0, discountDaysLeft(store, card, today) ?? 0) + (extend_days ?? 0))
        if (discount.until > until) until = discount.until
        const error = changeCardPrice(store, card, { discount: { ...discount, until } })
        if (error) failed.push({ product_id, error })
        else {
          queued++
          extended.add(sku)
        }
      }
      if (queued > 0) logAction(store, 'product', `Продовжено знижок на Prom: ${queued}`, at)
      return { background: false, queued, extended: extended.size, failed }
    },
  ),
]
