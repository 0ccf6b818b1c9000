import { ApiError } from '@/core/api/failures'
import { readOnce, sendJson } from '@/core/api/requests'
import { changingStock } from '../stockData'

/** What the server knows of a scanned code. */
interface ScanResolveResult {
  /** The code belongs to a row of the stock. */
  found: boolean
  sku: string
  name?: string | null
  image?: string | null
  cost?: number | null
}
export async function resolveCode(code: string): Promise<ScanResolveResult> {
  const answer = await readOnce<ScanResolveResult | null>(`/api/scan/resolve?code=${encodeURIComponent(code)}`, {
    mayBeNull: true,
  })
  if (typeof answer?.found !== 'boolean') throw new ApiError(200, 'Сервер відповів незрозуміло', answer)
  return answer
}

export const linkCode = (code: string, sku: string) => sendJson('POST', '/api/scan/link', { code, sku })

export const takeIntoStock = (items: { sku: string; qty: number; unit_cost: number }[]) =>
  changingStock(sendJson('POST', '/api/scan/intake', { items }))
