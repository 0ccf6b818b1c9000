import type { Addressed, AnswerTo, BodyFor } from '@/core/api/contract'
import { ApiError, errorText, type Otherwise, WordedRefusal } from '@/core/api/failures'
import { readOnce, sendJson, type WriteMethod } from '@/core/api/requests'
import { fetchFile, saveBlob } from '@/core/files'
import type { AdModerationRecord, ModerationIssue } from './adProject'
import './adsContract'

export { copyText as copyToClipboard } from '@/core/clipboard'

interface JsonWrite<M extends WriteMethod, Body> {
  method: M
  body?: Body
}
export const adsJsonBody = <M extends WriteMethod, Body = undefined>(method: M, body?: Body): JsonWrite<M, Body> => ({
  method,
  body,
})

export const adsErrorText = (problem: unknown) => errorText(problem, 'Помилка')

/** Makes a failure's message ready to show, also where the server refused without a word. */
export const worded = <T>(asked: Promise<T>, otherwise: Otherwise): Promise<T> =>
  asked.catch((problem) => {
    if (!(problem instanceof ApiError)) throw problem
    throw new WordedRefusal(problem.status, errorText(problem, otherwise), problem.body)
  })

interface Ask {
  <A extends Addressed<'GET'>>(address: A): Promise<AnswerTo<'GET', A>>
  <M extends WriteMethod, A extends Addressed<M>>(
    address: A,
    write: JsonWrite<M, BodyFor<M, A>>,
  ): Promise<AnswerTo<M, A>>
}
const askedBy = (otherwise: Otherwise) =>
  ((address: '', write?: JsonWrite<WriteMethod, unknown>) =>
    worded<unknown>(write ? sendJson(write.method, address, write.body) : readOnce(address), otherwise)) as Ask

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
