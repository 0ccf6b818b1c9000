import { ApiError, errorText, type Otherwise } from '@/core/api/failures'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import type { AdModerationRecord, ModerationIssue } from './adProject'

export { copyText as copyToClipboard } from '@/core/clipboard'

interface JsonWrite {
  method: WriteMethod
  body?: unknown
}
export const adsJsonBody = (method: WriteMethod, body?: unknown): JsonWrite => ({ method, body })

export const adsErrorText = (problem: unknown) => errorText(problem, 'Помилка')

/** Makes a failure's message ready to show, also where the server refused without a word. */
export const worded = <T>(asked: Promise<T>, otherwise: Otherwise): Promise<T> =>
  asked.catch((problem) => {
    if (!(problem instanceof ApiError)) throw problem
    throw new ApiError(problem.status, errorText(problem, otherwise), problem.body)
  })

const ask = <T>(address: string, write?: JsonWrite) =>
  write ? sendJson<T>(write.method, address, write.body) : readOnce<T>(address)

export const adsFetchJson = <T = unknown>(address: string, write?: JsonWrite) =>
  worded(ask<T>(address, write), 'Помилка')

export const landingFetchJson = <T = unknown>(address: string, write?: JsonWrite) =>
  worded(ask<T>(address, write), (status) => (status === 429 ? 'Забагато запитів — спробуйте за хвилину' : 'Помилка'))

interface ModerationRefusal {
  issues?: ModerationIssue[]
  moderation?: AdModerationRecord
}
/** What a refusal by the advertising rules tells beside its message. */
export function refusalOf(problem: unknown): ModerationRefusal {
  const detail = problem instanceof ApiError && (problem.body as { detail?: unknown } | null | undefined)?.detail
  return detail && typeof detail === 'object' ? detail : {}
}

export async function adsDownloadFile(address: string, name: string) {
  const { blob } = await worded(fetchFile(address), 'Не вдалося завантажити')
  saveBlob(blob, name)
}
