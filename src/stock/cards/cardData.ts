import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { type CardKey, cardKeyOf, type PriceAllResult, type SkuLinkCard, type SkuLinkRecord } from '../stock'
import { changingStock } from '../stockData'

const post = <T>(address: string, body: object) => changingStock(sendJson<T>('POST', address, body))

export const useSkuLinks = (sku: string) =>
  useRead<{ items?: SkuLinkRecord[] }>(sku ? `/api/sku-links?sku=${encodeURIComponent(sku)}` : null).data?.items ?? []

export const useLinkableCards = (text: string | null) =>
  useRead<{ items?: SkuLinkCard[] }>(text && `/api/sku-links/cards?q=${encodeURIComponent(text)}`)

export const linkCards = (master_sku: string, cards: CardKey[]) =>
  post<{ linked: number; skipped?: { reason: string }[] }>('/api/sku-links', {
    master_sku,
    cards: cards.map(cardKeyOf),
  })

export const unlinkCard = ({ shop_id, marketplace, product_id }: CardKey) =>
  changingStock(sendJson('DELETE', `/api/sku-links/${shop_id}/${encodeURIComponent(marketplace)}/${product_id}`))

export const detachCard = (card: CardKey) => post('/api/sku-links/detach', cardKeyOf(card))

export const resolveSkuConflict = (card: CardKey, keep: 'here' | 'there') =>
  post('/api/sku-links/resolve', { ...cardKeyOf(card), keep })

export const setCardQty = (card: CardKey, qty: number) => post('/api/stock/card-qty', { ...cardKeyOf(card), qty })

export const setPriceOfCards = (sku: string, price: number, cards: CardKey[]) =>
  post<{ results?: PriceAllResult[] }>('/api/stock/price-all', { sku, price, cards: cards.map(cardKeyOf) })

export const saveKastaPrices = (
  productId: number,
  prices: Record<'new_price' | 'old_price' | 'promo_new_price', number | null>,
) => post(`/api/products/${productId}/kasta-price`, prices)

type PromCard = Pick<CardKey, 'shop_id' | 'product_id'>
interface ContentDraft {
  uk?: string
  ru?: string
  name_uk?: string
  name_ru?: string
  /** Of the description that the card has now. */
  old_len?: number
}
export const draftContent = ({ shop_id, product_id }: PromCard) =>
  sendJson<ContentDraft>('POST', '/api/products/content/ai-draft', { shop_id, product_id })

export const saveContent = (
  { shop_id, product_id }: PromCard,
  texts: { language: 'uk' | 'ru'; name: string | null; description: string | null },
) => post('/api/products/content', { shop_id, product_id, ...texts })
