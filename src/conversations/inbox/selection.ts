import { useEffect, useRef } from 'react'
import { readText, removeKey } from '@/core/storage'
import type { ChatThreadRecord } from '../chat'
import { markThreadRead } from '../chatsData'

/** A conversation that was chosen. The same one chosen anew is another selection. */
export interface Selection {
  id: number
}

/** Once for each selection, when the list first shows the thread: what arrives while it is open stays unread. */
export function useMarkRead(selected: Selection | null, listed: ChatThreadRecord | undefined) {
  const lookedAt = useRef<Selection | null>(null)
  useEffect(() => {
    if (lookedAt.current !== selected) lookedAt.current = null
    if (!listed || lookedAt.current !== null) return
    lookedAt.current = selected
    if (listed.is_unread) void markThreadRead(listed.id)
  }, [selected, listed])
}

interface Handover {
  /** The order for whose buyer a chat is to be begun. */
  orderPk: number | null
  threadId: number | null
}

function takeHandover(): Handover | null {
  const isNewChat = readText('draft_chat_for_order') !== null
  const key = isNewChat ? 'draft_chat_for_order' : 'open_chat_thread_id'
  const id = Number.parseInt(readText(key) ?? '', 10)
  removeKey(key)
  if (Number.isNaN(id)) return null
  return isNewChat ? { orderPk: id, threadId: null } : { orderPk: null, threadId: id }
}

/** What an order's card has left before it led here. */
export function useStoredHandover(apply: (handover: Handover) => void) {
  const first = useRef(apply)
  useEffect(() => {
    const handover = takeHandover()
    if (handover) first.current(handover)
  }, [])
}
