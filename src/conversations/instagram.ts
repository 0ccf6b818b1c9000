/*
 * Describes Instagram comments and connected shops as the server sends them, and works out the
 * limits on a reply: its size in bytes and the time left to send it.
 */
import { pickLang } from '@/core/lang'
import { parseServerDate } from '@/core/time'

export interface InstagramCommentRecord {
  id: number
  shop_id: number
  shop_name: string | null
  author_username: string | null
  commented_at: string
  text: string
  is_read: boolean
  hidden: boolean
  /** "LIVE": written during a broadcast. */
  media_type: string | null
  media_caption: string | null
  media_thumb: string | null
  media_permalink: string | null
  reply_text: string | null
  replied_at: string | null
  private_reply_at: string | null
  private_thread_id: number | null
  can_private_reply: boolean
  private_reply_deadline: string | null
  private_reply_reason: string | null
}
interface InstagramShop {
  id: number
  name: string
  ig_username: string | null
}
export interface InstagramCommentsPage {
  connected: boolean
  needs_reconnect: InstagramShop[]
  items: InstagramCommentRecord[]
}
export interface InstagramStatus {
  shops: (InstagramShop & { status: string | null })[]
}
export const COMMENT_FILTERS = ['all', 'unanswered', 'hidden'] as const
export type CommentFilter = (typeof COMMENT_FILTERS)[number]

/** A shop's status once Instagram has taken its access back. */
export const ACCESS_LOST = 'reconnect_needed'

export const IG_DIRECT_MAX_BYTES = 1000
/**
 * Bytes, not characters: a Cyrillic letter takes two, so 500 of them already fill the limit of
 * 1000.
 */
export const utf8ByteLength = (text: string) => new TextEncoder().encode(text).length

/** Both are null where no window applies, or it is not known. */
export interface ReplyWindow {
  open: boolean | null
  leftMs: number | null
}
/**
 * With an end 90 seconds ahead this gives `open: true` and 90000; at the very moment of the end it
 * is closed, and the time left never falls below 0. The caller passes `now`, so a later call with
 * the same date can give another answer.
 */
export function replyWindow(expiresAt: string | null | undefined, now: number): ReplyWindow {
  const end = parseServerDate(expiresAt)
  if (!end) return { open: null, leftMs: null }
  const left = Number(end) - now
  return { open: left > 0, leftMs: Math.max(0, left) }
}

/**
 * Rounds down to whole minutes: 5,400,000 ms is 90 minutes, shown as "1 h 30 min", and a full hour
 * keeps its "0 min".
 */
export function formatTimeLeft(ms: number): string {
  const all = Math.floor(ms / 60_000)
  if (all < 1) return pickLang('менше хвилини', 'less than a minute')
  const minutes = `${all % 60} ${pickLang('хв', 'min')}`
  return all < 60 ? minutes : `${Math.floor(all / 60)} ${pickLang('год', 'h')} ${minutes}`
}

export const WINDOW_CLOSED_TEXT = pickLang('Вікно відповіді закрите', 'Reply window is closed')
