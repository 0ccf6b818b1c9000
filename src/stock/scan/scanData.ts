import { ApiError, readOnce } from '@/core/api'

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
  const answer = await readOnce<ScanResolveResult | null>(`/api/scan/resolve?code=${encodeURIComponent(code)}`)
  if (typeof answer?.found !== 'boolean') throw new ApiError(200, 'Сервер відповів незрозуміло', answer)
  return answer
}
