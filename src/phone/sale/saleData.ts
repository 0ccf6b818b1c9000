import '@/catalogue/catalogueContract'
import { type OrderItemOption, stockOptions } from '@/catalogue/manualOrder'
import { at, type BodyFor } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { useDebounced } from '@/core/useDebounced'
import '@/stock/stockContract'
import { apiGet } from '../api'
import { refreshGoods, rereadAfter } from '../screen_kit/workData'

const PRODUCTS = '/api/manual/products'

export const useOwnProducts = () => useRead(PRODUCTS)
export const readOwnProducts = async () => (await apiGet(PRODUCTS)).items

const useGoodsNames = () => useRead('/api/product-dims/names').data?.items ?? {}

/** The rows of the stock that fit a text; null asks nothing. */
export function useStockChoices(text: string | null): OrderItemOption[] {
  const settled = useDebounced(text)
  const address = settled === null ? null : at('/api/master-stock/sellable', { q: settled, limit: 30 })
  const { data, error } = useRead(address, { keepPreviousData: true })
  return stockOptions((!error && data?.items) || [], useGoodsNames())
}

export const refreshSales = () =>
  Promise.all([refreshGoods(), refreshKeys('/api/orders', '/api/customers', '/api/shops')])
export const rereadSales = () => rereadAfter(PRODUCTS, refreshSales)

export async function postProduct(product: BodyFor<'POST', typeof PRODUCTS>) {
  await sendJson('POST', PRODUCTS, product)
  void refreshSales()
}
