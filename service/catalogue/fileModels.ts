import type { ManualProductBody } from '@/catalogue/manualProduct'
import { mayUseShop } from '@/core/access'
import { normKey } from '@/core/format'
import type { RouteCall } from '../core/route'
import { articleNow, cardsOf, isOwnCard } from '../stock/cardFacts'
import { type FileProduct, merged } from '../stock/productFile'
import { kitBehind, rowOf } from '../stock/stockFacts'
import { type OwnProduct, ownProducts } from './ownProducts'
import { saveProduct } from './saveProduct'

/** Models of a file whose one article stands for several sizes: they become own products with sizes. */

type Importer = Pick<RouteCall, 'store' | 'user' | 'shopId' | 'at' | 'need'>

function byModel(products: readonly FileProduct[]): FileProduct[][] {
  const groups = new Map<string, FileProduct[]>()
  for (const one of products) {
    const key = one.model ? `model ${normKey(one.model.sku)}` : normKey(one.sku)
    const group = groups.get(key)
    if (group) group.push(one)
    else groups.set(key, [one])
  }
  return [...groups.values()]
}
/** Each model once, with the pieces of all its sizes. */
export const wholeModels = (products: readonly FileProduct[]): FileProduct[] =>
  byModel(products).flatMap(([first, ...others]) => (first ? others.reduce(merged, first) : []))

function productOf({ user, shopId }: Importer, own: readonly OwnProduct[], { sku }: { sku: string }) {
  const isTheirs = (shop: number) => (shopId ? shop === shopId : mayUseShop(user, shop))
  return own.find(({ record }) => normKey(record.sku) === normKey(sku) && isTheirs(record.shop_id))
}

/**
 * The sizes by the articles that they have here already. What a marketplace sells under the one article stays one, and so do
 * pieces that the file doesn't spread over the sizes.
 */
export function placeSizes(call: Importer, products: readonly FileProduct[]): FileProduct[] {
  const { store } = call
  if (!products.some(({ model }) => model)) return [...products]
  const own = ownProducts(store)
  return byModel(products).flatMap((sizes) => {
    const [first] = sizes
    if (!first?.model) return sizes
    const { sku, name } = first.model
    const row = rowOf(store, articleNow(store, sku))
    const isUntold = Boolean(row?.qty) && sizes.every(({ qty }) => qty === null)
    if (row && (isUntold || kitBehind(store, row.id) || !cardsOf(store, row.id).every(isOwnCard)))
      return { ...sizes.reduce(merged), sku: row.id, name, size: '', model: undefined }
    const known = productOf(call, own, first.model)?.record
    const model = { ...first.model, isKnown: Boolean(known) }
    return sizes.map((one) => {
      const same = known?.variations.find(({ size }) => normKey(size) === normKey(one.size))
      if (same) return { ...one, model, sku: same.sku }
      // Somebody has made this size a product of its own.
      return cardsOf(store, rowOf(store, one.sku)?.id ?? '').some(isOwnCard)
        ? { ...one, model: undefined }
        : { ...one, model }
    })
  })
}

export function saveModels(call: Importer, products: readonly FileProduct[], shop_id: number) {
  const { store, at, user, need } = call
  const models = byModel(products).filter(([first]) => first?.model)
  if (models.length === 0) return
  const own = ownProducts(store)
  const mayUse = (shop: number) => mayUseShop(user, shop)
  // All articles of the file have been read at once.
  const saver = { store, at, need, seesCosts: true, mayUse, readArticle: (sku: string) => sku }
  for (const sizes of models) {
    const [first] = sizes
    if (!first?.model) continue
    const before = productOf(call, own, first.model)
    saveProduct(saver, modelBody(first.model, sizes, shop_id, before?.record), before)
  }
}

function modelBody(
  { sku, name }: NonNullable<FileProduct['model']>,
  sizes: readonly FileProduct[],
  shop_id: number,
  before?: OwnProduct['record'],
): ManualProductBody {
  const known = before?.variations ?? []
  const left = known.filter((one) => !sizes.some((size) => normKey(size.sku) === normKey(one.sku)))
  const prices = new Set(sizes.map(({ price }) => price))
  const [first] = sizes
  // The price of the sizes that the file leaves out stays.
  const price =
    prices.size === 1 && left.length === 0 ? (first?.price ?? before?.price ?? null) : (before?.price ?? null)
  const told = sizes.map((one) => {
    const was = known.find((size) => normKey(size.sku) === normKey(one.sku))
    const own = one.price ?? was?.price ?? null
    return {
      size: was?.size ?? one.size,
      sku: one.sku,
      price: own === price ? null : own,
      cost_price: was?.cost_price ?? before?.cost_price ?? null,
      qty: was?.qty ?? 0,
    }
  })
  return {
    shop_id: before?.shop_id ?? shop_id,
    name_uk: name || before?.name_uk || sku,
    name_ru: before?.name_ru ?? null,
    sku: before?.sku ?? sku,
    price,
    cost_price: null,
    qty: 0,
    description: first?.description || before?.description || null,
    images: first?.pictures.length ? first.pictures : (before?.images ?? []),
    variations: [...left, ...told],
  }
}
