import { type ManualOrderRequest, type OrderItemOption, stockOptions } from '@/catalogue/manualOrder'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { refreshKeys, useRead } from '@/core/api/reads'
import { sendForm, sendJson } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { useDebounced } from '@/core/useDebounced'
import type { SellableItem } from '@/stock/stock'
import { apiGet } from '../api'
import { inQuery, refreshGoods, rereadAfter } from '../screen_kit/workData'

const PRODUCTS = '/api/manual/products'
type ProductList = { items?: ManualProductRecord[] }

export const useOwnProducts = () => useRead<ProductList>(PRODUCTS)
export const readOwnProducts = async () => (await apiGet<ProductList>(PRODUCTS)).items ?? []

const useGoodsNames = () => useRead<{ items?: Record<string, string> }>('/api/product-dims/names').data?.items ?? {}

/** The rows of the stock that fit a text; null asks nothing. */
export function useStockChoices(text: string | null): OrderItemOption[] {
  const settled = useDebounced(text)
  const address = settled === null ? null : `/api/master-stock/sellable?q=${inQuery(settled)}&limit=30`
  const { data, error } = useRead<{ items?: SellableItem[] }>(address, { keepPreviousData: true })
  return stockOptions((!error && data?.items) || [], useGoodsNames())
}

interface Sale extends Pick<ManualOrderRequest, 'customer' | 'address' | 'items'> {
  instant: boolean
}
const refreshSales = () => Promise.all([refreshGoods(), refreshKeys('/api/orders', '/api/customers', '/api/shops')])
export const rereadSales = () => rereadAfter(PRODUCTS, refreshSales)

export async function postSale(sale: Sale) {
  await sendJson('POST', '/api/manual/orders', sale)
  void refreshSales()
}

export async function postProduct(product: object) {
  await sendJson('POST', PRODUCTS, product)
  void refreshSales()
}

/** One after another; the addresses of all of them, or a failure. */
export async function uploadPhotos(files: readonly File[]): Promise<string[]> {
  const addresses: string[] = []
  for (const file of files)
    addresses.push((await sendForm<{ url: string }>('/api/manual/upload-image', formWith(file))).url)
  return addresses
}
