/*
 * Serves the price dialog: one route gives the figures a price is weighed against, the other sets
 * the price. Both find the card through askedListing, which keeps to the shops this person may
 * use. The change runs in a fixed order: check the request, change the card, and only then keep
 * the price and write the log, so a refused change leaves no trace in either.
 */
import type { PricingContext } from '@/products/pricing'
import { skuOrName } from '@/stock/stock'
import { keepOwnPrice } from '../catalogue/feedFacts'
import { logAction } from '../core/actionLog'
import { kyivDay } from '../core/days'
import { field } from '../core/fields'
import { priceNews, rounded } from '../core/money'
import { playedAnswer } from '../core/played'
import { refuse, route } from '../core/route'
import { cardLabel, cardPrice, changeCardPrice, isRefusing } from '../stock/cardFacts'
import { askedListing, commissionPct, isMarketCard, maySeeMargins, shownCost, steeringOf } from './listings'

const PRICE_BODY = {
  base_price: field.amount().nullish(),
  discount_value: field.amount().nullish(),
  discount_type: field.oneOf(['amount', 'percent']).default('amount'),
  discount_date_end: field.maybe(field.day()),
  price: field.amount().nullish(),
  price_old: field.amount().nullish(),
  clear_discount: field.flag().default(false),
}

export default [
  route('GET /api/products/:id/pricing-context', { right: ['stock', 'products'] }, (call): PricingContext => {
    // Cost and commission are closed separately: the commission needs the right to see costs and
    // must not be hidden itself.
    const card = askedListing(call)
    return {
      cost_price: shownCost(call, card),
      commission_pct: maySeeMargins(call) ? commissionPct(call.store, card) : null,
      price_before: card.price_before,
    }
  }),

  /** The buyer gets what the request says and no more: a price without a discount ends the running one. */
  route('POST /api/products/:id/price', { right: 'prices', body: PRICE_BODY }, (call) => {
    const { store, body, now, at } = call
    const card = askedListing(call)
    if (!isMarketCard(card)) refuse(400, 'Тут змінюється ціна лише на Prom і Розетці')
    const isProm = card.marketplace === 'prom'
    // A request that just clears the discount may leave out the price; the card's own price then
    // stands.
    const price = rounded(body.base_price ?? body.price ?? (body.clear_discount ? card.price : 0))

    const value = isProm && !body.clear_discount ? body.discount_value : null
    const until = body.discount_date_end ?? ''
    if (value && !until) refuse(400, 'Prom вимагає дату закінчення знижки')
    // The last day may be today; only an earlier one is refused.
    if (value && until < kyivDay(now)) refuse(400, 'Дата закінчення знижки вже минула')
    // Each marketplace has its own way to show a reduction: Prom gets a discount with an end, any
    // other card a higher old price. An old price of 900 beside a new one of 1000 is dropped.
    const change = {
      price,
      discount: value ? { type: body.discount_type, value, until } : null,
      old_price: !isProm && !body.clear_discount && (body.price_old ?? 0) > price ? body.price_old : null,
    }

    const error = changeCardPrice(store, card, change)
    if (error) return isRefusing(store, card) ? { ok: false, error } : refuse(400, error)
    // `card` still holds the values from before the change, so the old price can be read here, and
    // the new one comes from laying the change over it.
    const was = cardPrice(card, now).price
    const paid = cardPrice({ ...card, ...change }, now).price
    keepOwnPrice(store, card, price)
    logAction(
      store,
      'product',
      `${skuOrName(card.sku, card)}: ціна на ${cardLabel(card)} ${priceNews([was], paid)}`,
      at,
      card.shop_id,
    )
    return playedAnswer({ ok: true, price: paid }, steeringOf(store, card))
  }),
]
