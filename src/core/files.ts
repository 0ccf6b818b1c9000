import { ApiError, byStatus, detailText } from './api/failures'
import { blobOf, inOwnWords, request } from './api/requests'
import { whileBusy } from './events'

function clickLink(href: string, name: string) {
  const link = document.createElement('a')
  link.href = href
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
}

/** An iPhone asks first, and reads the file only once that is answered: until then its address must live. */
function addressOf(blob: Blob): string {
  const address = URL.createObjectURL(blob)
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
  return address
}

export const saveBlob = (blob: Blob, name: string) => clickLink(addressOf(blob), name)

/** The server's name for a file; the encoded form wins, because only it can hold Cyrillic. */
function fileNameOf(disposition: string | null, otherwise: string): string {
  const found = /filename\*=UTF-8''([^;]+)/i.exec(disposition ?? '') ?? /filename="?([^";]+)"?/i.exec(disposition ?? '')
  if (!found?.[1]) return otherwise
  try {
    return decodeURIComponent(found[1].trim())
  } catch {
    return found[1].trim()
  }
}

function jsonOf(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

async function readFile(address: string, init: RequestInit, name: string) {
  const answer = await request(address, init)
  if (!answer.ok) {
    const text = await answer.text().catch(() => '')
    const body = jsonOf(text)
    throw new ApiError(answer.status, detailText(body) ?? byStatus(answer.status), body, body ? '' : text)
  }
  const { headers } = answer
  return { blob: await blobOf(answer), name: fileNameOf(headers.get('Content-Disposition'), name), headers }
}
/** Asks for a file, and keeps the page for it; fails with the server's own words. */
export const fetchFile = (address: string, init: RequestInit = {}, name = 'export') =>
  whileBusy(inOwnWords(() => readFile(address, init, name)))

export async function authDownload(address: string, name = 'export') {
  const file = await fetchFile(address, {}, name)
  saveBlob(file.blob, file.name)
}

/** Shows a file in the window that was opened within the click; pop-up blockers let only that one through. */
export function showBlobInWindow(opened: Window | null, blob: Blob, name = 'ttn.pdf') {
  const address = addressOf(blob)
  if (opened && !opened.closed) {
    try {
      opened.location.href = address
    } catch {}
  } else clickLink(address, name)
}

export function closeWindowQuietly(opened: Window | null) {
  try {
    if (opened && !opened.closed) opened.close()
  } catch {}
}
