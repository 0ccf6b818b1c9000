import type { SkuUnifyPair, UnifyTier } from '@/catalogue/skuUnify'
import { searchText } from '@/core/format'
import { withLatinTwins } from '@/core/search'
import type { Store } from '../core/facts'
import { rounded } from '../core/money'
import { cardsOf, type ListingFacts } from '../stock/cardFacts'
import { articleOf } from '../stock/cardLinks'
import { hasSameTraits } from '../stock/traits'

declare module '../stock/cardFacts' {
  interface ListingFacts {
    /** It has got its article here, and Prom's cabinet has yet to hear of it. */
    is_unified?: boolean
  }
}

export const SITE_LABELS: Readonly<Record<string, string>> = {
  horoshop: 'Horoshop',
  woocommerce: 'WooCommerce',
  magento: 'Magento',
}
export const THRESHOLDS: Record<UnifyTier, number> = { sure: 0.9, likely: 0.7, check: 0.5 }
const MOST_DOUBTED = THRESHOLDS.likely - 0.01
const TIERS = ['sure', 'likely', 'check'] as const
const STEM_LETTERS = 5

export const siteProducts = (store: Store, source: string) =>
  store.listing.where('marketplace', source).filter(articleOf)

/** Endings differ from card to card; numbers and sizes must agree whole. */
const stemsOf = (name: string) =>
  new Set(
    (searchText(name).match(/[\p{L}']+|\d+/gu) ?? []).map((word) =>
      /\d/.test(word) ? word : word.slice(0, STEM_LETTERS),
    ),
  )
/** "TK 450" is "TK-450" and has a Latin "T" or none; but "1-10" is not "11-0". */
export const bareArticle = (article: string) =>
  withLatinTwins(article.toLowerCase()).replace(
    /(\d?)[^\p{L}\d]+(?=(\d?))/gu,
    (_, before, after) => before + (before && after && '-'),
  )
const traitsOf = (card: ListingFacts) => ({ card, stems: stemsOf(card.name), article: bareArticle(articleOf(card)) })
type Traits = ReturnType<typeof traitsOf>

function likeness(prom: Traits, site: Traits) {
  if (prom.article && prom.article === site.article)
    return { confidence: 0.98, reason: 'той самий артикул, інакше записаний' }
  const shared = [...prom.stems].filter((stem) => site.stems.has(stem)).length
  const confidence = rounded((2 * shared) / (prom.stems.size + site.stems.size || 1))
  return { confidence, reason: confidence === 1 ? 'однакова назва' : `спільних слів у назві: ${shared}` }
}

/**
 * A site lists a model once, Prom has a card for each of its sizes: put under one article they would be one stock, and each
 * size would sell the pieces of all. Nobody is sure of such a pair but the seller.
 */
function doubted(pairs: readonly SkuUnifyPair[]): SkuUnifyPair[] {
  const uses = new Map<string, number>()
  const keyOf = ({ shop_id, sku }: SkuUnifyPair) => `${shop_id} ${sku}`
  for (const pair of pairs) if (pair.tier !== 'check') uses.set(keyOf(pair), (uses.get(keyOf(pair)) ?? 0) + 1)
  return pairs.map((pair) => {
    const isDifferent = !hasSameTraits(pair.prom_name, pair.source_name)
    if (pair.tier === 'check' || !(isDifferent || (uses.get(keyOf(pair)) ?? 0) > 1)) return pair
    const reason = isDifferent ? 'інший розмір, колір або число в назві' : 'схожий на кілька карток цього магазину'
    return { ...pair, tier: 'check', reason, confidence: MOST_DOUBTED }
  })
}

/** For each Prom card that the site's stock doesn't count yet, the site's product that is most like it. */
export function proposePairs(store: Store, promCards: readonly ListingFacts[], source: string): SkuUnifyPair[] {
  const products = siteProducts(store, source).map((card) => ({
    ...traitsOf(card),
    // A shop that has a card of these goods already sells something else under a similar name: another size or colour.
    sellers: new Set(cardsOf(store, card.sku).flatMap((one) => (one.marketplace === 'prom' ? one.shop_id : []))),
  }))
  const counted = new Set(products.map(({ card }) => card.sku))
  const pairs = promCards.flatMap((card): SkuUnifyPair[] => {
    if (counted.has(card.sku)) return []
    const traits = traitsOf(card)
    const [best] = products
      .filter(({ sellers }) => !sellers.has(card.shop_id))
      .map((site) => ({ site: site.card, ...likeness(traits, site) }))
      .sort((a, b) => b.confidence - a.confidence)
    const tier = best && TIERS.find((one) => best.confidence >= THRESHOLDS[one])
    if (!tier) return []
    const { site, confidence, reason } = best
    const { shop_id, product_id, name, image_url } = card
    const prom = { shop_id, product_id, prom_name: name, prom_image: image_url, prom_sku: articleOf(card) }
    return [{ ...prom, sku: site.sku, source_name: site.name, tier, confidence, reason }]
  })
  return doubted(pairs).sort((a, b) => b.confidence - a.confidence || a.product_id - b.product_id)
}
