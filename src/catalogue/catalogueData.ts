import { at } from '@/core/api/contract'
import { ApiError, UNCLEAR_ANSWER_TEXT } from '@/core/api/failures'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendForm, sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { formWith } from '@/core/api/upload'
import './catalogueContract'
import type { ManualProductBody, ManualProductRecord } from './manualProduct'

const PRODUCTS = '/api/manual/products'

export const useManualProducts = (isWanted = true) => useRead(isWanted ? PRODUCTS : null)

/** Of a ФОП that is not the chosen one the server may show none. */
export const hasListedProducts = async (shopId: number) =>
  (await readOnce(PRODUCTS)).items.some(({ shop_id }) => shop_id === shopId)

/** The catalogue and the stock show the same quantities. */
export const refreshCatalogue = () => refreshKeys(PRODUCTS, '/api/master-stock')
export const rereadCatalogue = () => rereadKeys(PRODUCTS)

/** The part of a product that its editor has. */
export const manualProductIn = <T extends object>(id: number, partOf: (product: ManualProductRecord) => T) =>
  recordIn(PRODUCTS, id, ({ items }) => items, partOf, '/api/master-stock')
export const saveManualProduct = (id: number, body: ManualProductBody) =>
  sendJson('PATCH', at('/api/manual/products/:id', { id }), body)
/** A shop's first product opens its own channel of sales. */
export const addManualProduct = (body: ManualProductBody) =>
  thenRefreshed(sendJson('POST', PRODUCTS, body), PRODUCTS, '/api/master-stock', '/api/shops', '/api/auth/me')

export async function deleteManualProduct(id: number, shopId: number) {
  await sendJson('DELETE', at('/api/manual/products/:id', { id, shop_id: shopId }))
  void refreshCatalogue()
}

const MOST_BYTES = 4 * 1024 * 1024

/**
 * One after another; the addresses of all of them, or a failure. Anybody may load them from the public shop: a photo as a
 * phone makes it would tell the seller's home, and take seconds.
 */
export async function uploadProductPhotos(files: readonly File[]): Promise<string[]> {
  const { recompressToJpeg } = await import('@/core/recompressToJpeg')
  const addresses: string[] = []
  for (const file of files) {
    const photo = await recompressToJpeg(file, MOST_BYTES, 2048)
    if (!photo) throw new Error(`Не вдалося прочитати фото «${file.name}» — оберіть JPEG або PNG`)
    const { url } = await sendForm('/api/manual/upload-image', formWith(photo))
    if (!url) throw new ApiError(200, UNCLEAR_ANSWER_TEXT)
    addresses.push(url)
  }
  return addresses
}

export const writePostCaption = async ({ id, shop_id }: ManualProductRecord) =>
  (await sendJson('POST', at('/api/manual/products/:id/generate-post', { id }), { shop_id })).caption

export const publishToTelegram = ({ id, shop_id }: ManualProductRecord, caption: string) =>
  sendJson('POST', at('/api/manual/products/:id/publish-tg', { id }), { shop_id, caption })

/** The goods are written off, and a shop's first own order opens its own channel of sales. */
export const refreshAfterOrder = () =>
  refreshKeys('/api/orders', '/api/customers', '/api/chats', '/api/shops', PRODUCTS, '/api/master-stock')
