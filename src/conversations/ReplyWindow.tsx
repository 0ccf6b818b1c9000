/*
 * Tells how long an Instagram chat can still be answered. The hook passes the thread's expiry and
 * a ticking clock to `replyWindow`, and the badge draws the state that comes back. The notice is a
 * fixed text for a closed window.
 */
import { CircleSlash, Clock } from 'lucide-react'
import { HOUR } from '@/core/durations'
import { pickLang } from '@/core/lang'
import { useNow } from '@/core/useNow'
import type { ChatThreadDetail } from './chat'
import { formatTimeLeft, type ReplyWindow, replyWindow } from './instagram'
import './instagram.css'

const TICK_MS = 30_000
/**
 * Below this the badge turns "short": 1 h 59 min left is short, exactly two hours is still open.
 */
const SHORT_MS = 2 * HOUR

export function useInstagramReplyWindow(
  detail: Pick<ChatThreadDetail, 'marketplace' | 'window_expires_at'> | null | undefined,
): ReplyWindow {
  // Other channels count as having no expiry, even if the thread carries one, and the clock then
  // gets null instead of an interval.
  const expiry = detail?.marketplace === 'instagram' ? detail.window_expires_at : null
  const now = useNow(expiry ? TICK_MS : null)
  return replyWindow(expiry, now)
}

export function ReplyWindowBadge({ state }: { state: ReplyWindow | null | undefined }) {
  // A null `leftMs` means that no end is known, which is not the same as closed, so no badge is
  // drawn.
  if (!state || state.leftMs === null) return null
  const left = formatTimeLeft(state.leftMs)
  return (
    <span
      className="ig-window"
      data-state={!state.open ? 'closed' : state.leftMs < SHORT_MS ? 'short' : 'open'}
      title={pickLang(
        'Instagram дозволяє відповідати протягом 24 годин після останнього повідомлення клієнта',
        "Instagram allows replies within 24 hours of the customer's last message",
      )}
    >
      {state.open && <Clock size={12} />}
      {state.open
        ? pickLang(`Відповісти можна ще ${left}`, `Reply window: ${left} left`)
        : pickLang('Вікно закрите — клієнт має написати першим', 'Window closed — the customer must message first')}
    </span>
  )
}

export const ReplyWindowClosedNotice = () => (
  <p className="ig-notice" data-tone="closed">
    <CircleSlash size={15} />
    {pickLang(
      'Instagram дозволяє відповідати лише протягом 24 годин після останнього повідомлення клієнта. Щойно клієнт напише знову — відповісти можна буде тут.',
      "Instagram only allows replies within 24 hours of the customer's last message. As soon as the customer writes again, you can reply here.",
    )}
  </p>
)
