import { ApiError, errorText } from '@/core/api'
import { fetchFile } from '@/core/files'

/** Labels of carriers, as PDF. Asking marks them as printed. */
export async function readNpLabels(ttns: readonly string[]): Promise<Blob> {
  return (await fetchFile(`/api/np/print-pdf?ttns=${ttns.map(encodeURIComponent).join(',')}`)).blob
}
export async function readRozetkaLabels(shopId: number, ttns: readonly string[]): Promise<Blob> {
  const body = JSON.stringify(ttns)
  const headers = { 'Content-Type': 'application/json' }
  return (await fetchFile(`/api/rz-delivery/labels/batch?shop_id=${shopId}`, { method: 'POST', headers, body })).blob
}

/** What the carrier said, whole: Rozetka names the numbers that it does not know inside of records. */
export function carrierWords(problem: unknown): string {
  if (!(problem instanceof ApiError)) return errorText(problem)
  // A gateway's own page says nothing to anybody.
  if (problem.text && !problem.text.trimStart().startsWith('<')) return problem.text
  const { body } = problem
  if (!body) return problem.detail
  const said = typeof body === 'object' && 'detail' in body && body.detail ? body.detail : body
  return typeof said === 'string' ? said : JSON.stringify(said)
}
