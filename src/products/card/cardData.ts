import { at } from '@/core/api/contract'
import { sendJson } from '@/core/api/requests'
import { useFeed } from '@/core/api/useFeed'
import type { ProductAdviceRecord } from '../sales'
import '../productsContract'

export const useTimeline = (id: number, window_days: number) =>
  useFeed(at('/api/products/:id/timeline', { id, window_days }))

export const useSkuBreakdown = (sku: string | null | undefined, window_days: number) =>
  useFeed(sku ? at('/api/products/by-sku/:sku/breakdown', { sku, window_days }) : null)

/** Without `force` it gives only what is stored. */
export async function askAdvice(id: number, marketplace: string, force: boolean): Promise<ProductAdviceRecord> {
  const answer = await sendJson('POST', at('/api/products/:id/ai-advice', { id, marketplace, force: String(force) }))
  // What was made is stored, also where its answer came without it.
  return answer.ai || !force ? answer : askAdvice(id, marketplace, false)
}
