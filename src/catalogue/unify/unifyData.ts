import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import type { SkuUnifyList, SkuUnifyPair, UnifyResult, UnifyTier } from '../skuUnify'

const UNIFY = '/api/sku-unify'

export interface PairQuery {
  source: string
  tier: UnifyTier | 'all'
  limit: number
  q: string
}
export const useSkuPairs = ({ source, tier, limit, q }: PairQuery) =>
  useRead<SkuUnifyList>(`${UNIFY}?source=${source}&tier=${tier}&limit=${limit}&q=${encodeURIComponent(q)}`, {
    keepPreviousData: true,
    revalidateOnFocus: false,
  })

async function unify(action: 'confirm' | 'prom-ids', body: object) {
  const result = await sendJson<UnifyResult>('POST', `${UNIFY}/${action}`, body)
  await refreshKeys(UNIFY)
  return result
}
export const confirmPairs = (source: string, chosen: readonly SkuUnifyPair[], min_confidence: number | null) =>
  unify('confirm', {
    source,
    pairs: chosen.map(({ shop_id, product_id, sku }) => ({ shop_id, product_id, sku })),
    min_confidence,
  })
export const takePromIds = (source: string) => unify('prom-ids', { source })

/** A failure shows in the list that is read afterwards. */
export async function recomputePairs(source: string) {
  await readOnce(`${UNIFY}?source=${source}&limit=1&refresh=true`).catch(() => null)
  await refreshKeys(UNIFY)
}

export async function downloadPromFile(shopId: number) {
  const { blob, name, headers } = await fetchFile(`${UNIFY}/prom-file?shop_id=${shopId}`, {}, 'prom-kody.xlsx')
  saveBlob(blob, name)
  return { rows: Number(headers.get('X-Rows')), skipped: Number(headers.get('X-Skipped')) }
}
