import { matches } from '@/core/search'
import type { Store } from '../core/facts'
import { sumOf } from '../core/money'
import { cardPrice, cardsOf, isOnOrder, isOwnCard, type ListingFacts } from '../stock/cardFacts'
import { articleOf } from '../stock/cardLinks'
import { qtyToSell } from '../stock/places'
import { visibleRows } from '../stock/stockFacts'

/** A card of goods as advertising sees it, at this moment's price. */
export interface AdProduct {
  card: ListingFacts
  name: string
  /** Empty for goods without an article; `card.sku` is the row's. */
  sku: string
  category: string
  description: string
  price: number
  old_price: number | null
  image: string
  images: string[]
  brand: string
  /** Null: in stock without a count, or brought on order. */
  qty: number | null
  /** Where buyers choose one. The figures above are then those of all, and the price that of the size offered first. */
  sizes?: readonly AdSize[]
}
interface AdSize extends Pick<AdProduct, 'card' | 'price' | 'old_price' | 'qty'> {
  size: string
}

export function adProductOf(store: Store, card: ListingFacts, now: Date): AdProduct {
  const row = store.stock.get(card.sku)
  const { price, original_price } = cardPrice(card, now)
  // Marketplaces hold different photos of the same goods, and only some know the brand.
  const cards = [card, ...cardsOf(store, card.sku)]
  const photos = cards.flatMap(({ image_url, images = [] }) => [image_url, ...images])
  const images = [...new Set([...photos, row?.image_url ?? ''])].filter(Boolean)
  return {
    card,
    name: card.name,
    sku: articleOf(card) && card.sku,
    category: row?.category ?? '',
    description: card.description ?? '',
    price,
    old_price: original_price && original_price > price ? original_price : null,
    image: images[0] ?? '',
    images,
    brand: cards.find(({ brand }) => brand)?.brand ?? '',
    qty: !row ? card.qty : isOnOrder(store, row) ? null : qtyToSell(store, row),
  }
}

interface Viewer {
  store: Store
  now: Date
  isShopShown: (shopId: number) => boolean
}

/** One product for each article of the stock that has a price, with the channels that list it. */
export function adProducts({ store, now, isShopShown }: Viewer, search: string) {
  return visibleRows(store)
    .flatMap((row) => {
      const cards = cardsOf(store, row.id).filter((card) => card.price > 0 && isShopShown(card.shop_id))
      const card = cards.find(isOwnCard) ?? cards.find(({ marketplace }) => marketplace === 'prom') ?? cards[0]
      if (!card || !matches(search, card.name, row.id)) return []
      return [{ ...adProductOf(store, card, now), marketplaces: [...new Set(cards.map((one) => one.marketplace))] }]
    })
    .sort((one, other) => one.name.localeCompare(other.name, 'uk'))
}

/** An own product with sizes is a card for each: its advertisement sells them all. `own`: the advertised one. */
export function withSizes(own: AdProduct, name: string, sizes: readonly AdSize[]): AdProduct {
  if (sizes.length < 2) return own
  const advertised = sizes.find(({ card }) => card.id === own.card.id)
  const first = [advertised, ...sizes].find((one) => one && isInStock(one)) ?? own
  const qty = sizes.some((one) => one.qty === null) ? null : sumOf(sizes, (one) => Math.max(0, one.qty ?? 0))
  return { ...own, name, sizes, qty, price: first.price, old_price: first.old_price }
}

export const isInStock = ({ qty }: Pick<AdProduct, 'qty'>) => qty === null || qty > 0
