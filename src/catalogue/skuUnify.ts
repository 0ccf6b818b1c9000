export type UnifyTier = 'sure' | 'likely' | 'check'

/** A Prom card and the site's product that seems to be the same goods. */
export interface SkuUnifyPair {
  shop_id: number
  product_id: number
  prom_name: string
  prom_image: string
  prom_sku: string
  /** The site's article, which the card takes. */
  sku: string
  source_name: string
  tier: UnifyTier
  confidence: number
  reason: string
}

export interface SkuUnifyList {
  stats: Record<UnifyTier | 'source_total' | 'prom_total' | 'linked' | 'no_pair', number>
  sure_threshold: number
  items: SkuUnifyPair[]
  total: number
  sources: { marketplace: string; label: string; count: number }[]
  prom_shops: { shop_id: number; name: string; links: number }[]
}

/** How many cards of Prom, and of Rozetka with them, got an article. */
export interface UnifyResult {
  linked: number
  rozetka: number
}

export const pairKey = ({ shop_id, product_id }: Pick<SkuUnifyPair, 'shop_id' | 'product_id'>) =>
  `${shop_id}:${product_id}`

/** Sure pairs that were also chosen by hand count once. */
export function chosenPairCount(byHand: readonly Pick<SkuUnifyPair, 'tier'>[], allSure: number): number {
  const sureByHand = byHand.filter(({ tier }) => tier === 'sure').length
  return byHand.length + Math.max(0, allSure - sureByHand)
}
