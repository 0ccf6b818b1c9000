import { useEffect, useState } from 'react'
import { setRead, useRead } from '@/core/api/reads'
import { readOnce, request, sendForm, sendJson } from '@/core/api/requests'
import { formWith } from '@/core/api/upload'
import { whileBusy } from '@/core/events'
import '../assistantContract'
import type { LocalSupportMessage } from '../supportMessage'

const MESSAGES = '/api/support/messages'
const UNREAD = '/api/support/unread'
const POLLED = { refreshInterval: 12_000, dedupingInterval: 0 }

/** Reading the messages is what marks support's replies as read. */
export const useSupportMessages = (isOpen: boolean) =>
  useRead(isOpen ? MESSAGES : null, { ...POLLED, keepPreviousData: true })
export const useSupportUnread = () => useRead(UNREAD, { ...POLLED, refreshWhenHidden: true })

export async function rereadSupportMessages() {
  const listed = await readOnce(MESSAGES)
  await setRead(MESSAGES, listed)
  return listed.messages
}

export function postSupportMessage({ text, file }: LocalSupportMessage) {
  if (!file) return sendJson('POST', '/api/support/send', { text })
  return whileBusy(sendForm('/api/support/upload', formWith(file, text ? { text } : {})))
}

/** A temporary address for a message's file: `undefined` until the bytes are here, `null` when they can't be had. */
export function useAttachmentUrl(id: number, isPhoto: boolean) {
  const [url, setUrl] = useState<string | null>()
  useEffect(() => {
    const leaving = new AbortController()
    let made = ''
    async function load() {
      const answer = await request(`/api/support/attachment/${id}`, { signal: leaving.signal })
      if (!answer.ok) return setUrl(null)
      const bytes = await answer.blob()
      if (leaving.signal.aborted) return
      // Opened in a tab under our own origin, a page or an SVG could run scripts.
      const isPicture = isPhoto && /^image\/(?!svg)/.test(bytes.type)
      made = URL.createObjectURL(isPicture ? bytes : new Blob([bytes], { type: 'application/octet-stream' }))
      setUrl(made)
    }
    load().catch(() => leaving.signal.aborted || setUrl(null))
    return () => {
      leaving.abort()
      URL.revokeObjectURL(made)
    }
  }, [id, isPhoto])
  return url
}
