import { reviewLink as promReviewLink } from '@/conversations/templates'
import { PROM_SITE } from '@/core/outside'
import { isMarketplace, type MarketKey } from '@/core/vocab/channels'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { Store } from '../core/facts'
import { sumToPay } from '../payments/askable'
import { orderPayLink, orderTransfer, payLinkUrl } from '../payments/payLinkFacts'
import { shopOf, shopRecord } from '../shops/shopFacts'
import { cardsOf } from '../stock/cardFacts'
import type { OrderFacts } from './orderFacts'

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
 * The page of the order's first goods that have one, at its own marketplace: none lets its buyers be sent to another. An
 * order from elsewhere has any page where they are sold.
 */
function pageOf(store: Store, order: OrderFacts, kind: 'product' | 'review'): string {
  const cards = order.lines
    .flatMap(({ sku }) => cardsOf(store, sku))
    .filter(({ marketplace }) => isMarketplace(marketplace))
  const card = isMarketplace(order.marketplace) ? cards.find((one) => one.marketplace === order.marketplace) : cards[0]
  return card && isMarketplace(card.marketplace) ? PAGES[card.marketplace][kind](card.product_id) : ''
}
export const productLink = (store: Store, order: OrderFacts) => pageOf(store, order, 'product')
export const reviewLink = (store: Store, order: OrderFacts) => pageOf(store, order, 'review')

/** Nothing for an order that owes nothing, or whose ФОП has no requisites. */
export function payLink({ store, origin, at }: LinkPlace, order: OrderFacts): string {
  const shop = shopOf(store, order.shop_id)
  const isOwed = !isCanceledStatus(order.status) && sumToPay(store, order) > 0
  if (!isOwed || !shop || !shopRecord(shop).has_requisites) return ''
  return payLinkUrl(origin, orderPayLink(store, order, orderTransfer(store, shop, order), at))
}
