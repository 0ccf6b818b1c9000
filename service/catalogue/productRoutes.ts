import type { ManualProductBody } from '@/catalogue/manualProduct'
import { maySeeCosts, mayUseShop } from '@/core/access'
import { logAction } from '../core/actionLog'
import { field, type Input } from '../core/fields'
import { saveFile } from '../core/files'
import { type RouteCall, refuse, route } from '../core/route'
import { meantShop } from '../shops/shopFacts'
import { MOST_PIECES } from '../stock/asked'
import { ownProducts, withoutCosts } from './ownProducts'
import { deleteProduct, type Saver, saveProduct } from './saveProduct'

/** Those who take orders for the catalogue's goods. */
export const SELLERS = ['catalog', 'products', 'orders', 'pos', 'chats', 'calls'] as const
const LARGEST_PHOTO_MB = 15

const SUM = field.maybe(field.amount())
const QTY = field.maybe(field.whole(0, MOST_PIECES, 'Залишок — ціле число від 0'))
const PHOTO = field.text(2_000).refine((address) => /^(https?:\/\/|\/(?!\/))/i.test(address), 'Некоректна адреса фото')
const SIZE = field.object({
  size: field.filled(40, 'Вкажіть розмір'),
  sku: field.filled(200, 'Вкажіть артикул розміру'),
  price: SUM,
  cost_price: SUM,
  qty: QTY,
})
const PRODUCT = {
  shop_id: field.maybe(field.id()),
  name_uk: field.filled(300, 'Вкажіть назву (укр)'),
  name_ru: field.text(300).optional(),
  sku: field.text().nullish(),
  price: SUM,
  cost_price: SUM,
  qty: QTY,
  description: field.text(10_000).optional(),
  images: field.list(PHOTO, 50).nullish(),
  variations: field.list(SIZE, 100).nullish(),
}

const figures = ({ price, cost_price, qty }: Pick<Input<typeof PRODUCT>, 'price' | 'cost_price' | 'qty'>) => ({
  price: price ?? null,
  // Counted as 0, an unknown cost would make all of the price a profit.
  cost_price: cost_price || null,
  qty: qty ?? 0,
})
const productBody = (sent: Input<typeof PRODUCT>, shop_id: number): ManualProductBody => ({
  shop_id,
  name_uk: sent.name_uk,
  name_ru: sent.name_ru || null,
  sku: sent.sku || null,
  description: sent.description || null,
  images: sent.images ?? [],
  ...figures(sent),
  variations: (sent.variations ?? []).map((one) => ({ size: one.size, sku: one.sku, ...figures(one) })),
})

const saverOf = ({ store, at, user, need }: RouteCall): Saver => ({
  store,
  at,
  need,
  seesCosts: maySeeCosts(user),
  mayUse: (shopId) => mayUseShop(user, shopId),
})

export function askedProduct({ store, user, params }: RouteCall) {
  const product = ownProducts(store).find(({ record }) => record.id === Number(params.id))
  return product && mayUseShop(user, product.record.shop_id) ? product : refuse(404, 'Товар не знайдено')
}

export default [
  route('GET /api/manual/products', { right: SELLERS }, ({ store, user, isShopShown }) => {
    const records = ownProducts(store).flatMap(({ record }) => (isShopShown(record.shop_id) ? record : []))
    return { items: maySeeCosts(user) ? records : records.map(withoutCosts) }
  }),
  route('POST /api/manual/products', { right: ['catalog', 'products'], body: PRODUCT }, (call) => {
    const shop = meantShop(call, call.body.shop_id)
    const id = saveProduct(saverOf(call), productBody(call.body, shop.id))
    logAction(call.store, 'product', `Додано товар «${call.body.name_uk}»`, call.at, shop.id)
    return { id }
  }),
  route('PATCH /api/manual/products/:id', { right: 'catalog', body: PRODUCT }, (call) => {
    const before = askedProduct(call)
    const id = saveProduct(saverOf(call), productBody(call.body, before.record.shop_id), before)
    logAction(call.store, 'product', `Змінено товар «${call.body.name_uk}»`, call.at, before.record.shop_id)
    return { id }
  }),
  route('DELETE /api/manual/products/:id', { right: 'catalog', also: 'stock_edit' }, (call) => {
    const product = askedProduct(call)
    deleteProduct(saverOf(call), product)
    logAction(call.store, 'product', `Видалено товар «${product.record.name_uk}»`, call.at, product.record.shop_id)
  }),
  route('POST /api/manual/upload-image', { right: ['catalog', 'products', 'ads'] }, ({ store, upload, at }) => {
    const rules = { accept: ['image'], maxMb: LARGEST_PHOTO_MB, readers: 'public' } as const
    return { url: saveFile(store, upload.needFile(), rules, at).url }
  }),
]
