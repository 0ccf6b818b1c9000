import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { readOnce, sendForm, sendJson } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import type { ManualOrderRequest } from './manualOrder'
import type { ManualProductBody, ManualProductRecord } from './manualProduct'

const PRODUCTS = '/api/manual/products'
interface ProductList {
  items?: ManualProductRecord[]
}

export const useManualProducts = (isWanted = true) => useRead<ProductList>(isWanted ? PRODUCTS : null)

export const readManualProduct = async (id: number) =>
  (await readOnce<ProductList>(PRODUCTS)).items?.find((product) => product.id === id)

/** The catalogue and the stock show the same quantities. */
export const refreshCatalogue = () => refreshKeys(PRODUCTS, '/api/master-stock')
export const rereadCatalogue = () => rereadKeys(PRODUCTS)

export async function saveManualProduct(id: number | undefined, body: ManualProductBody) {
  await (id === undefined ? sendJson('POST', PRODUCTS, body) : sendJson('PATCH', `${PRODUCTS}/${id}`, body))
  void refreshCatalogue()
  // A shop's first product opens its own channel of sales.
  if (id === undefined) void refreshKeys('/api/shops')
}

export async function deleteManualProduct(id: number, shopId: number) {
  await sendJson('DELETE', `${PRODUCTS}/${id}?shop_id=${shopId}`)
  void refreshCatalogue()
}

/** One after another; the addresses of all of them, or a failure. */
export async function uploadProductPhotos(files: readonly File[]): Promise<string[]> {
  const addresses: string[] = []
  for (const file of files)
    addresses.push((await sendForm<{ url: string }>('/api/manual/upload-image', formWith(file))).url)
  return addresses
}

export const writePostCaption = async ({ id, shop_id }: ManualProductRecord) =>
  (await sendJson<{ caption?: string }>('POST', `${PRODUCTS}/${id}/generate-post`, { shop_id })).caption ?? ''

export const publishToTelegram = ({ id, shop_id }: ManualProductRecord, caption: string) =>
  sendJson('POST', `${PRODUCTS}/${id}/publish-tg`, { shop_id, caption })

export async function createManualOrder(order: ManualOrderRequest) {
  await sendJson('POST', '/api/manual/orders', order)
  void refreshKeys('/api/orders', '/api/customers', '/api/shops')
  void refreshCatalogue()
}
export const rereadManualOrders = () => rereadKeys('/api/orders', PRODUCTS, '/api/master-stock')
