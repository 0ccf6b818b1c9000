import { sendJson } from '@/core/api/requests'
import { useFeed } from '@/core/api/useFeed'
import type { ProductAdviceRecord, ProductTimelineRecord, SkuBreakdown } from '../sales'

export const useTimeline = (productId: number, days: number) =>
  useFeed<ProductTimelineRecord>(`/api/products/${productId}/timeline?window_days=${days}`)

export const useSkuBreakdown = (sku: string, days: number) =>
  useFeed<SkuBreakdown>(`/api/products/by-sku/${encodeURIComponent(sku)}/breakdown?window_days=${days}`)

/** Without `force` it gives only what is stored. */
export const askAdvice = (productId: number, marketplace: string, force: boolean) =>
  sendJson<ProductAdviceRecord>(
    'POST',
    `/api/products/${productId}/ai-advice?marketplace=${marketplace}&force=${force}`,
  )
