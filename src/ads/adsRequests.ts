import { ApiError, errorText, type Otherwise, WordedRefusal } from '@/core/api/failures'
import { type Answer, readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import type { AdModerationRecord, ModerationIssue } from './adProject'
import './adsContract'

export { copyText as copyToClipboard } from '@/core/clipboard'

interface JsonWrite<M extends string> {
  method: M
  body?: unknown
}
export const adsJsonBody = <M extends WriteMethod>(method: M, body?: unknown): JsonWrite<M> => ({ method, body })

export const adsErrorText = (problem: unknown) => errorText(problem, 'Помилка')

/** Makes a failure's message ready to show, also where the server refused without a word. */
export const worded = <T>(asked: Promise<T>, otherwise: Otherwise): Promise<T> =>
  asked.catch((problem) => {
    if (!(problem instanceof ApiError)) throw problem
    throw new WordedRefusal(problem.status, errorText(problem, otherwise), problem.body)
  })

/** The contract names the answer, unless the caller does. */
const askedBy =
  (otherwise: Otherwise) =>
  <T = unknown, A extends string = string, M extends string = 'GET'>(address: A, write?: JsonWrite<M>) => {
    const asked = write ? sendJson(write.method as WriteMethod, address as string, write.body) : readOnce(address)
    return worded(asked as Promise<Answer<T, M, A>>, otherwise)
  }

export const adsFetchJson = askedBy('Помилка')
export const landingFetchJson = askedBy((status) =>
  status === 429 ? 'Забагато запитів — спробуйте за хвилину' : 'Помилка',
)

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
