import { reviewLink as promReviewLink } from '@/conversations/templates'
import { PROM_SITE } from '@/core/outside'
import { isMarketplace, type MarketKey } from '@/core/vocab/channels'
import type { Store } from '../core/facts'
import { orderPayLink, orderTransfer, payLinkUrl } from '../payments/payLinkFacts'
import { shopOf, shopRecord } from '../shops/shopFacts'
import { articleNow, cardsOf, type ListingFacts, soldCard } from '../stock/cardFacts'
import type { OrderFacts } from './orderFacts'
import { owedFor } from './orderState'

export interface LinkPlace {
  store: Store
  origin: string
  at: string
}

const PAGES: Record<MarketKey, { product: (id: number) => string; review: (id: number) => string }> = {
  prom: {
    product: (id) => `${PROM_SITE}/ua/p${id}.html`,
    review: promReviewLink,
  },
  rozetka: {
    product: (id) => `https://rozetka.com.ua/ua/${id}/p${id}/`,
    review: (id) => `https://rozetka.com.ua/ua/${id}/p${id}/comments/`,
  },
  kasta: {
    product: (id) => `https://kasta.ua/uk/product/${id}/`,
    review: (id) => `https://kasta.ua/uk/product/${id}/#reviews`,
  },
  epicentr: {
    product: (id) => `https://epicentrk.ua/ua/shop/${id}.html`,
    review: (id) => `https://epicentrk.ua/ua/shop/${id}.html#reviews`,
  },
}

/**
 * The card of the order's first goods that have one, where they were bought: no marketplace lets its buyers be sent to
 * another, and they review the seller whom they know. An order from elsewhere has any card, its own ФОП's before others'.
 */
function cardToShow(store: Store, order: OrderFacts): ListingFacts | undefined {
  if (isMarketplace(order.marketplace)) return order.lines.flatMap((line) => soldCard(store, order, line) ?? [])[0]
  const cards = order.lines
    .flatMap(({ sku }) => cardsOf(store, articleNow(store, sku)))
    .filter(({ marketplace }) => isMarketplace(marketplace))
  return cards.find(({ shop_id }) => shop_id === order.shop_id) ?? cards[0]
}
export const promProduct = (store: Store, order: OrderFacts): number | undefined =>
  order.marketplace === 'prom' ? cardToShow(store, order)?.product_id : undefined

function pageOf(store: Store, order: OrderFacts, kind: 'product' | 'review'): string {
  const card = cardToShow(store, order)
  return card && isMarketplace(card.marketplace) ? PAGES[card.marketplace][kind](card.product_id) : ''
}
export const productLink = (store: Store, order: OrderFacts) => pageOf(store, order, 'product')
export const reviewLink = (store: Store, order: OrderFacts) => pageOf(store, order, 'review')

/** Nothing for an order that owes nothing, or whose ФОП has no requisites. */
export function payLink({ store, origin, at }: LinkPlace, order: OrderFacts): string {
  const shop = shopOf(store, order.shop_id)
  if (owedFor(order).refusal || !shop || !shopRecord(shop).has_requisites) return ''
  return payLinkUrl(origin, orderPayLink(store, order, orderTransfer(shop, order), at))
}
