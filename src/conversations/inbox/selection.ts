import { useEffect, useRef } from 'react'
import { readText, removeKey } from '@/core/storage'
import { parseServerDate } from '@/core/time'
import type { ChatThreadRecord } from '../chat'
import { markThreadRead } from '../chatsData'

/** A conversation that was chosen, and when. The same one chosen anew is another selection. */
export interface Selection {
  id: number
  at: number
}

/**
 * Whoever chooses a thread has read what it holds by then, also when the list tells of it later. What arrives while it
 * is open stays unread.
 */
export function useMarkRead(selected: Selection | null, listed: ChatThreadRecord | undefined) {
  const looked = useRef<{ selected: Selection; updated_at: string } | null>(null)
  useEffect(() => {
    if (!selected) looked.current = null
    if (!selected || !listed) return
    const { id, is_unread, updated_at } = listed
    const last = looked.current
    const cameLater = Number(parseServerDate(updated_at)) > selected.at
    if (last?.selected === selected && (last.updated_at === updated_at || cameLater)) return
    looked.current = { selected, updated_at }
    if (is_unread) void markThreadRead(id)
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
