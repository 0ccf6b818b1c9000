import { at, searchedAt } from '@/core/api/contract'
import { thenRefreshed } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import '../catalogueContract'
import type { SkuUnifyPair, UnifyResult, UnifyTier } from '../skuUnify'

const UNIFY = '/api/sku-unify'

export interface PairQuery {
  source: string
  tier: UnifyTier | 'all'
  limit: number
  q: string
}
export const useSkuPairs = (query: PairQuery) =>
  useRead(searchedAt(UNIFY, { ...query }), {
    keepPreviousData: true,
    revalidateOnFocus: false,
  })

const unifying = (write: Promise<UnifyResult>) => thenRefreshed(write, UNIFY)
export const confirmPairs = (source: string, chosen: readonly SkuUnifyPair[], min_confidence: number | null) =>
  unifying(
    sendJson('POST', '/api/sku-unify/confirm', {
      source,
      pairs: chosen.map(({ shop_id, product_id, sku }) => ({ shop_id, product_id, sku })),
      min_confidence,
    }),
  )
export const takePromIds = (source: string) => unifying(sendJson('POST', '/api/sku-unify/prom-ids', { source }))

/** A failure shows in the list that is read afterwards. */
export async function recomputePairs(source: string) {
  await readOnce(at(UNIFY, { source, limit: 1, refresh: true })).catch(() => null)
  await refreshKeys(UNIFY)
}

export async function downloadPromFile(shopId: number) {
  const { blob, name, headers } = await fetchFile(`${UNIFY}/prom-file?shop_id=${shopId}`, {}, 'prom-kody.xlsx')
  saveBlob(blob, name)
  return { rows: Number(headers.get('X-Rows')), skipped: Number(headers.get('X-Skipped')) }
}
