import { type Addressed, type AnswerTo, completed } from './contract'
import { currentFace } from './face'
import { ApiError, detailText } from './failures'

/** The body of an upload: a file with what is said of it. */
export function formWith(file: File, fields: Record<string, string | number | boolean> = {}): FormData {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.set(name, String(value))
  form.set('file', file)
  return form
}

function bodyOf({ responseText }: XMLHttpRequest): unknown {
  try {
    return JSON.parse(responseText)
  } catch {
    return {}
  }
}

/** Sends a form and tells which share of it has left; `fetch` cannot. */
export const uploadWithProgress = <A extends Addressed<'POST'>>(
  address: A,
  form: FormData,
  onProgress?: (share: number) => void,
) =>
  new Promise<AnswerTo<'POST', A>>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', address)
    for (const [name, value] of Object.entries(currentFace().headers())) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress?.(loaded / total)
    }
    request.onerror = () => reject(new ApiError(0, 'Звʼязок перервався — спробуйте ще раз'))
    request.onload = () => {
      const { status } = request
      const body = bodyOf(request)
      if (status >= 200 && status < 300) resolve(completed('POST', address, body) as AnswerTo<'POST', A>)
      else reject(new ApiError(status, detailText(body) ?? 'Не вдалося завантажити', body))
    }
    request.send(form)
  })
