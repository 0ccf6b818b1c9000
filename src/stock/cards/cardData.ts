/*
 * Holds the requests behind article links, card quantity, Kasta prices and card texts. Most writes
 * that touch links or texts are wrapped in changingStock, and the others return the bare sendJson
 * promise.
 */
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { ofShop, sendJson } from '@/core/api/requests'
import { type CardKey, cardKeyOf, type ListedCard, type MarketplaceCardRecord } from '../stock'
import '../stockContract'
import { changingStock } from '../stockData'

/**
 * An empty sku passes null in place of an address. Callers get an empty list while there is no
 * data, so they cannot tell loading from no links.
 */
export const useSkuLinks = (sku: string) => useRead(sku ? at('/api/sku-links', { sku }) : null).data?.items ?? []

export const useLinkableCards = (text: string | null) => useRead(text ? at('/api/sku-links/cards', { q: text }) : null)

export const linkCards = (master_sku: string, cards: CardKey[]) =>
  changingStock(sendJson('POST', '/api/sku-links', { master_sku, cards: cards.map(cardKeyOf) }))

export const unlinkCard = ({ shop_id, marketplace, product_id }: CardKey) =>
  changingStock(
    sendJson(
      'DELETE',
      at('/api/sku-links/:shop/:marketplace/:product', { shop: shop_id, marketplace, product: product_id }),
    ),
  )

/** For a card that was taken from its goods by mistake. */
export const linkBack = (sku: string, card: CardKey) => ({
  done: `Картку відвʼязано від ${sku}`,
  // Undo is a new link request for the same card, made under the sku it was unlinked from.
  back: () => linkCards(sku, [card]),
})

export const detachCard = (card: CardKey) => changingStock(sendJson('POST', '/api/sku-links/detach', cardKeyOf(card)))

export const resolveSkuConflict = (card: CardKey, keep: 'here' | 'there') =>
  changingStock(sendJson('POST', '/api/sku-links/resolve', { ...cardKeyOf(card), keep }))

/**
 * Not wrapped in changingStock, unlike the link writes above, so a caller cannot count on that
 * wrapper's effects here.
 */
export const setCardQty = (card: CardKey, qty: number) =>
  sendJson('POST', '/api/stock/card-qty', { ...cardKeyOf(card), qty })

/**
 * Renames a card's fields to those of the request: price 400 with original_price 500 becomes
 * new_price 400 and old_price 500. Its return type is also the parameter type of saveKastaPrices,
 * so a field added here changes both.
 */
export const kastaPrices = ({ price, original_price, promo_new_price }: MarketplaceCardRecord) => ({
  new_price: price,
  old_price: original_price,
  promo_new_price,
})
/** The address names no ФОП: the header does. */
export const saveKastaPrices = ({ shop_id, product_id }: ListedCard, prices: ReturnType<typeof kastaPrices>) =>
  sendJson('POST', at('/api/products/:id/kasta-price', { id: product_id }), prices, { headers: ofShop(shop_id) })

export const draftContent = ({ shop_id, product_id }: ListedCard) =>
  sendJson('POST', '/api/products/content/ai-draft', { shop_id, product_id })

export const saveContent = (
  { shop_id, product_id }: ListedCard,
  texts: { language: 'uk' | 'ru'; name: string | null; description: string | null },
) => changingStock(sendJson('POST', '/api/products/content', { shop_id, product_id, ...texts }))
