/*
 * Plays a marketplace's search results from nothing but an address. topicOf reads the address into
 * a name, a number and a test for matching goods; playedProducts then draws its goods from that
 * number, so addresses that lead to the same name on one marketplace share their draws. The day
 * moves prices, recent reviews and some sellers, while the rest of a product stays put. Product
 * and seller numbers are built from the topic's number.
 */
import type { CategoryRecord } from '@/catalogue/marketCategories'
import { PROM_SITE, ROZETKA_SITE } from '@/core/outside'
import type { MarketProduct } from '@/products/marketReport'
import { type Market, marketOfAddress } from '@/products/marketRun'
import { categoryById, suggestCategory } from '../catalogue/marketCategories'
import { GOODS, goodPicture } from '../demo/goods'
import { chance, drift, oneOf } from './chance'
import { offerUrl, PLAYED_SELLERS } from './playedCompetitors'

/** What an address of a marketplace is about. No address is ever fetched: all is played from its own text. */
interface Topic {
  market: Market
  name: string
  /** The same for every address of the same goods. */
  number: number
  /** Whether goods of this name belong to it. */
  covers: (name: string) => boolean
}

/**
 * Both forms hold "/c" followed by the id, which is what topicOf looks for when it reads the
 * address back.
 */
export const categoryUrl = (market: Market, { id }: CategoryRecord) =>
  market === 'rozetka' ? `${ROZETKA_SITE}/ua/catalog/c${id}/` : `${PROM_SITE}/ua/c${id}-katalog.html`

export function topicOf(address: string): Topic {
  const market = marketOfAddress(address) ?? 'prom'
  // An address that isn't absolute makes this throw.
  const { pathname, searchParams } = new URL(address)
  const words = (searchParams.get('search_term') ?? searchParams.get('text'))?.trim().toLowerCase()
  // Search words win over a category in the path.
  const category = words ? suggestCategory(market, words) : categoryById(market, Number(/\/c(\d+)/.exec(pathname)?.[1]))
  const slug = pathname
    .split('/')
    .find((part) => part && part !== 'ua')
    ?.replace(/\.html$/, '')
    .replace(/[-_]/g, ' ')
  // `||` lets empty words fall through to the next source. A path like /ua/kavovi-chashky.html,
  // with no words or category, ends as "Kavovi chashky".
  const named = words || category?.name || slug || 'Усі товари'
  return {
    market,
    name: named.charAt(0).toUpperCase() + named.slice(1),
    number: 1 + Math.floor(chance(market, named) * 1_000_000),
    covers: (name) =>
      Boolean(words && name.toLowerCase().includes(words)) ||
      Boolean(category && suggestCategory(market, name)?.id === category.id),
  }
}

export type PlayedProduct = MarketProduct & { seller_id: number; position: number }

/** A seller's number tells its topic, so that its history can be found without a run. */
export const sellerId = ({ number }: Topic, place: number) => number * 100 + place
/**
 * Topic 41 and place 7 make seller 4107, and dividing by 100 gives 41 back. This holds while
 * places stay below 100.
 */
export const isSellerOf = ({ number }: Topic, seller: number) => Math.floor(seller / 100) === number
export const sellerUrl = (market: Market, seller: number) =>
  market === 'rozetka' ? `${ROZETKA_SITE}/ua/seller/${seller}/` : `${PROM_SITE}/ua/c${seller}-magazin.html`

const BRANDS = ['Nordis', 'Vitra', 'Kolos', 'Orlan', 'Lumo', 'Tisa', 'Brava', 'Hoverla', 'Smerek', 'Arta'] as const

/** The most popular goods of a topic on that day. */
export function playedProducts(topic: Topic, count: number, day: string): PlayedProduct[] {
  const { market, number } = topic
  const models = GOODS.filter(({ name }) => topic.covers(name))
  // The exponent for the seller draw: the higher it is, the more places go to the first few
  // sellers. A draw of 0.5 with an exponent of 2 gives seller 5 of 20 instead of 10.
  const concentration = 1.2 + chance(number, 'concentration') * 2
  return Array.from({ length: count }, (_, place) => {
    const luck = (what: string) => chance(number, place, what)
    // Without matching goods the index is NaN and the model undefined; name, price and picture
    // then have their own fallbacks.
    const model = models[place % models.length]
    // Now and then a place goes to another seller.
    const owner = luck('contested') < 0.25 ? drift(day, 21, number, place, 'seller') : luck('seller')
    const seller = Math.floor(owner ** concentration * PLAYED_SELLERS.length)
    const usualPrice = model?.price ?? 250 + chance(number, 'price') * 1_200
    // Falls with the place: the first part is 15 at place 0 and 2 at place 26.
    const popularity = (60 / (place + 4)) * (0.4 + luck('demand') * 2)
    // Topic 41 and place 7 give 2,000,041,007. More than 1,000 places would run into the next
    // topic's numbers. playedOffers draws its numbers below 2,000,000,000, so the two don't meet.
    const product_id = 2_000_000_000 + number * 1_000 + place
    return {
      product_id,
      name: `${model?.name.replace(/ «.*?»/, '') ?? topic.name} ${oneOf(BRANDS, number, place)} ${100 + Math.floor(luck('model') * 800)}`,
      url: offerUrl(market, product_id),
      image: model ? goodPicture(model.sku) : '',
      seller_id: sellerId(topic, seller),
      seller_name: PLAYED_SELLERS[(number + seller) % PLAYED_SELLERS.length] ?? '',
      rating: Math.round(41 + luck('rating') * 9) / 10,
      position: place + 1,
      is_promoted: luck('promoted') < 0.1 + chance(number, 'ads') * 0.3,
      reviews_30d: Math.round(popularity * (0.6 + drift(day, 9, number, place, 'reviews') * 0.8)),
      reviews_total: Math.round(popularity * 14 + 2),
      price: Math.round(usualPrice * (0.6 + luck('price') * 0.9) * (0.97 + drift(day, 10, number, place) * 0.06)),
    }
  })
}
