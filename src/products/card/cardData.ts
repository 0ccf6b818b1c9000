import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { ProductAdviceRecord, ProductTimelineRecord, SkuBreakdown } from '../sales'

export const useTimeline = (productId: number, days: number) =>
  useRead<ProductTimelineRecord>(`/api/products/${productId}/timeline?window_days=${days}`, { keepPreviousData: true })

export const useSkuBreakdown = (sku: string, days: number) =>
  useRead<SkuBreakdown>(`/api/products/by-sku/${encodeURIComponent(sku)}/breakdown?window_days=${days}`, {
    keepPreviousData: true,
  })

/** Without `force` it gives only what is stored. */
export const askAdvice = (productId: number, marketplace: string, force: boolean) =>
  sendJson<ProductAdviceRecord>(
    'POST',
    `/api/products/${productId}/ai-advice?marketplace=${marketplace}&force=${force}`,
  )
