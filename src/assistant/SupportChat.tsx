/*
 * Joins the support panel, the corner button and the unread count. The messages feed both the
 * panel and the outgoing queue, while the newest support reply among them drives the chime and a
 * recount of what is unread. The typed text is held here and not in the panel, which is unmounted
 * whenever the chat is closed.
 */
import { LifeBuoy, X } from 'lucide-react'
import { useEffect } from 'react'
import { countBadge } from '@/core/format'
import { wakeSoundOnPress } from '@/core/soundContext'
import { useIsMobile } from '@/core/useIsMobile'
import { useKept } from '@/core/useKept'
import { SupportPanel } from './support/SupportPanel'
import { useSupportMessages, useSupportUnread } from './support/supportData'
import { useOutgoing } from './support/useOutgoing'
import { useReplyChime } from './support/useReplyChime'
import { lastIdOf } from './supportMessage'
import { useFreeCorner } from './useFreeCorner'
import './support/SupportChat.css'

interface Props {
  open: boolean
  onOpen: () => void
  onClose: () => void
  /** The page needs the corner itself. What is typed or unsent is kept meanwhile. */
  hasButton?: boolean
}

export default function SupportChat({ open, onOpen, onClose, hasButton = true }: Props) {
  const isMobile = useIsMobile()
  const { isFree, pageEnd } = useFreeCorner()
  const [text, setText] = useKept('support-message', '')
  const messages = useSupportMessages(open).data?.messages
  const listed = messages ?? []
  const outgoing = useOutgoing(messages, open)
  const { data: counts, mutate: recount } = useSupportUnread()

  // Only messages with direction "out" count as replies, so the seller's own messages neither ring
  // the chime nor cause a recount.
  const lastListedReply = lastIdOf(listed.filter(({ direction }) => direction === 'out'))
  // Either source may be ahead: with 41 from the counter and 43 in the list, the chime gets 43.
  // Until the counter has loaded it gets undefined, which is not the same as zero replies.
  useReplyChime(counts && Math.max(counts.last_out_id ?? 0, lastListedReply))
  useEffect(wakeSoundOnPress, [])
  // The menu shows the same count: what has just been read leaves it at once.
  useEffect(() => {
    if (lastListedReply) void recount()
  }, [lastListedReply, recount])

  // An open chat shows no badge, even before the recount has come back.
  const unread = open ? 0 : (counts?.unread ?? 0)
  return (
    <>
      <div ref={pageEnd} />
      {open && <SupportPanel listed={listed} outgoing={outgoing} text={text} onText={setText} onClose={onClose} />}
      {hasButton && !isMobile && (
        <button
          type="button"
          className="support-button"
          data-tucked={(!open && !isFree) || undefined}
          aria-label={open ? 'Закрити чат' : 'Відкрити підтримку'}
          onClick={open ? onClose : onOpen}
        >
          {open ? <X size={19} /> : <LifeBuoy size={20} />}
          {unread > 0 && <span>{countBadge(unread)}</span>}
        </button>
      )}
    </>
  )
}
