import '@/catalogue/catalogueContract'
import { catalogueOptions, type OrderItemOption, offerOf, stockOptions } from '@/catalogue/manualOrder'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import type { BodyFor } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { normKey } from '@/core/format'
import { resolveCode } from '@/stock/scanData'
import '@/stock/stockContract'
import { findSellable } from '@/stock/sellableData'
import { askGoods } from '@/stock/soldGoods'
import { readOwnCards } from '@/stock/stockData'
import { apiGet } from '../api'
import { currentPermissions } from '../permissions'
import { refreshGoods, rereadAfter } from '../screen_kit/workData'

const PRODUCTS = '/api/manual/products'

export const useOwnProducts = () => useRead(PRODUCTS)
export const readOwnProducts = async () => (await apiGet(PRODUCTS)).items

const useGoodsNames = () => useRead('/api/product-dims/names').data?.items ?? {}

/** What a ФОП can sell: of the catalogue, and of the stock. */
export const useOffer = (shopId: number | undefined, products: readonly ManualProductRecord[]) =>
  offerOf(shopId, catalogueOptions(products, {}), useGoodsNames())

/** Goods that the stock counts without an article, or under another than the catalogue's. */
async function countedIn(row: string, catalogue: readonly OrderItemOption[]) {
  const cards = currentPermissions.can('stock') ? await readOwnCards(row) : []
  return catalogue.filter(
    ({ product_id, variation_sku }) => !variation_sku && cards.some((card) => card.product_id === product_id),
  )
}

/**
 * What a scanned code sells out of the catalogue: one product, or with no ФОП chosen those of several. Fails with the
 * reason why it sells nothing.
 */
export async function readScanned(
  code: string,
  products: readonly ManualProductRecord[],
  shopId: number | undefined,
): Promise<OrderItemOption[]> {
  const catalogue = catalogueOptions(products, {})
  const goods = await resolveCode(code)
  if (!goods.found) throw new Error(`Код ${code} не привʼязано до товару — привʼяжіть у «Сканері приймання»`)
  const called = (article: string) => catalogue.filter(({ sku }) => normKey(sku) === normKey(article))
  // A label may carry the article of a product whose pieces count under another by now.
  const known = [called(goods.sku), called(code)].find(({ length }) => length > 0)
  const found = known ?? (await countedIn(goods.sku, catalogue))
  if (found.length === 0) throw new Error(`«${goods.name || goods.sku}» немає в каталозі`)
  const own = found.filter(({ shop_id }) => !shopId || shop_id === shopId)
  if (own.length > 0) return own
  // Another ФОП's goods are sold as at the till.
  const items = await askGoods([goods.sku], (text) => findSellable(text, 5, shopId))
  return items.length > 0 ? stockOptions(items, {}) : found.slice(0, 1)
}

export const refreshSales = () =>
  Promise.all([
    refreshGoods(),
    refreshKeys('/api/orders', '/api/customers', '/api/chats', '/api/shops', '/api/kpi', '/api/sales'),
  ])
export const rereadSales = () => rereadAfter(PRODUCTS, refreshSales)

export async function postProduct(product: BodyFor<'POST', typeof PRODUCTS>) {
  await sendJson('POST', PRODUCTS, product)
  void refreshSales()
  // The form closes over the new list: else the product seems not to be there, and is entered again.
  await refreshKeys(PRODUCTS)
}
