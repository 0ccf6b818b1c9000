import '@/catalogue/catalogueContract'
import { type OrderItemOption, stockOptions } from '@/catalogue/manualOrder'
import { type BodyFor, searchedAt } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { normKey } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { resolveCode } from '@/stock/scanData'
import '@/stock/stockContract'
import { readOwnCard } from '@/stock/stockData'
import { apiGet } from '../api'
import { currentPermissions } from '../permissions'
import { refreshGoods, rereadAfter } from '../screen_kit/workData'

const PRODUCTS = '/api/manual/products'

export const useOwnProducts = () => useRead(PRODUCTS)
export const readOwnProducts = async () => (await apiGet(PRODUCTS)).items

const useGoodsNames = () => useRead('/api/product-dims/names').data?.items ?? {}

/** The rows of the stock that fit a text; null asks nothing. */
export function useStockChoices(text: string | null, shopId: number | undefined): OrderItemOption[] {
  const settled = useDebounced(text)
  const address = settled === null ? null : searchedAt('/api/master-stock/sellable', { q: settled, limit: 30 })
  const { data, error } = useRead(address, { keepPreviousData: true, shopId })
  return stockOptions((!error && data?.items) || [], useGoodsNames())
}

/** Goods that the stock counts without an article, or under another than the catalogue's. */
async function countedIn(row: string, catalogue: readonly OrderItemOption[]) {
  const card = currentPermissions.can('stock') ? await readOwnCard(row) : undefined
  return catalogue.find(({ product_id, variation_sku }) => !variation_sku && product_id === card?.product_id)
}

/** What a scanned code sells out of the catalogue; fails with the reason why it sells nothing. */
export async function readScanned(code: string, catalogue: readonly OrderItemOption[]): Promise<OrderItemOption> {
  const goods = await resolveCode(code)
  if (!goods.found) throw new Error(`Код ${code} не привʼязано до товару — привʼяжіть у «Сканері приймання»`)
  const called = (article: string) => catalogue.find(({ sku }) => normKey(sku) === normKey(article))
  // A label may carry the article of a product whose pieces count under another by now.
  const option = called(goods.sku) ?? called(code) ?? (await countedIn(goods.sku, catalogue))
  if (!option) throw new Error(`«${goods.name || goods.sku}» немає в каталозі`)
  return option
}

export const refreshSales = () =>
  Promise.all([refreshGoods(), refreshKeys('/api/orders', '/api/customers', '/api/shops', '/api/kpi', '/api/sales')])
export const rereadSales = () => rereadAfter(PRODUCTS, refreshSales)

export async function postProduct(product: BodyFor<'POST', typeof PRODUCTS>) {
  await sendJson('POST', PRODUCTS, product)
  void refreshSales()
  // The form closes over the new list: else the product seems not to be there, and is entered again.
  await refreshKeys(PRODUCTS)
}
