export interface ProductVariation {
  size: string
  /** The size's own article. */
  sku: string
  /** Null: the product's price. */
  price: number | null
  cost_price: number | null
  qty: number
}

/** One product of the own catalogue. */
export interface ManualProductRecord {
  id: number
  shop_id: number
  name_uk: string
  name_ru: string | null
  sku: string | null
  price: number | null
  cost_price: number | null
  qty: number
  description: string | null
  /** The first one is the main photo. */
  images: string[]
  image_url: string | null
  /** Empty for a product without sizes. */
  variations: ProductVariation[]
}
export type ManualProductBody = Omit<ManualProductRecord, 'id' | 'image_url'>

export const productName = ({ name_uk, name_ru }: Pick<ManualProductRecord, 'name_uk' | 'name_ru'>) =>
  name_uk || name_ru || ''
