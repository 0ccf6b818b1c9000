import { formatRate, formatUah, normKey } from '@/core/format'
import { shortFop } from '@/core/shopNames'

export interface ProductVariation {
  size: string
  /** The size's own article. */
  sku: string
  /** Null: the product's price. */
  price: number | null
  cost_price: number | null
  qty: number
}

interface Offered {
  /** The seller's own pieces. */
  qty: number
  /** With those that his supplier has, where a price list tells. */
  qty_to_sell?: number
}
export const qtyToSell = ({ qty, qty_to_sell = qty }: Offered): number => qty_to_sell

/** One product of the own catalogue. */
export interface ManualProductRecord extends Offered {
  id: number
  shop_id: number
  name_uk: string
  name_ru: string | null
  sku: string | null
  price: number | null
  cost_price: number | null
  description: string | null
  /** The first one is the main photo. */
  images: string[]
  image_url: string | null
  /** Empty for a product without sizes. */
  variations: (ProductVariation & Offered)[]
  /** Other ФОПи whose products are the same goods: these get another article, or sizes, together. */
  shared_with?: number[]
  /** Marketplaces sell the same pieces, and go on with them under the old article. */
  is_on_marketplaces?: boolean
  /** A set has it as a part. */
  is_in_kit?: boolean
  /** Advertisements lead to a page that sells nothing but these goods. */
  has_landing?: boolean
}
export type ManualProductBody = Omit<
  ManualProductRecord,
  'id' | 'image_url' | 'qty_to_sell' | 'variations' | 'shared_with' | 'is_on_marketplaces' | 'is_in_kit' | 'has_landing'
> & { variations: ProductVariation[] }

interface Owned {
  shop_id?: number | null
  sku?: string | null
  variations?: readonly { sku: string }[]
}
export const articlesOf = ({ sku, variations = [] }: Owned) =>
  (variations.length > 0 ? variations : [{ sku }]).map((one) => normKey(one.sku)).filter(Boolean)
/** Names the ФОП of goods whose article stands in the list for another one too: they look alike. */
export function ownerMarks(list: readonly Owned[], shops: readonly { id: number; name: string }[] = []) {
  const owners = new Map<string, Set<Owned['shop_id']>>()
  for (const goods of list)
    for (const sku of articlesOf(goods)) owners.set(sku, (owners.get(sku) ?? new Set()).add(goods.shop_id))
  return (goods: Owned): string | undefined => {
    if (!articlesOf(goods).some((sku) => (owners.get(sku)?.size ?? 0) > 1)) return undefined
    return shortFop(shops.find(({ id }) => id === goods.shop_id)?.name ?? `ФОП #${goods.shop_id}`)
  }
}

/** What buyers pay: the sizes may have prices of their own. */
export function priceText({ price, variations }: Pick<ManualProductRecord, 'price' | 'variations'>): string {
  const prices = (variations.length > 0 ? variations : [{ price }]).flatMap((one) => one.price || price || [])
  if (prices.length === 0) return formatUah(null)
  const [least, most] = [Math.min(...prices), Math.max(...prices)]
  return `${least < most ? `${formatRate(least)}–` : ''}${formatUah(most, { digits: 'rate' })}`
}

export const productName = ({ name_uk, name_ru }: Pick<ManualProductRecord, 'name_uk' | 'name_ru'>) =>
  name_uk || name_ru || ''

/** What a search among own products looks through. */
export const searchedTexts = ({ name_uk, name_ru, sku, variations }: ManualProductRecord) => [
  name_uk,
  name_ru,
  sku,
  ...variations.map((one) => one.sku),
]
