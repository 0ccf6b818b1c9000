/*
 * Tells a blocked person why access is restricted, offers support and a way out, and leaves by
 * itself once the polled user is no longer blocked. The state of the chat also governs the unread
 * count: its address is handed to `useRead` only while the chat is closed. Whether `onClose` is
 * passed decides two things, what the exit button calls and whether the cross is drawn.
 */
import { LockKeyhole, X } from 'lucide-react'
import { Suspense, useEffect, useInsertionEffect, useState } from 'react'
import { logout } from '@/core/api/browserSession'
import { useRead } from '@/core/api/reads'
import { countBadge } from '@/core/format'
import { leavePage } from '@/core/leavePage'
import { loadable } from '@/core/loading/loadable'
import { ADMIN_BLOCK_DEFAULT_NOTE } from '@/core/session'
import { themeClass } from '@/core/theme'
import { Button } from '@/ui_kit/Button'
import { injectDesignCss } from '@/ui_kit/designCss'
import { endActing } from './endActing'
import './BlockedAccountScreen.css'

const SupportChat = loadable(() => import('@/assistant/SupportChat'))

/** What the people of a blocked account see; with `onClose`, an operator who looks in on their account. */
export default function BlockedAccountScreen({ onClose }: { onClose?: () => void }) {
  // Outside the workspace nobody else has brought the styles that the chat needs.
  useInsertionEffect(injectDesignCss, [])
  const { data: user } = useRead('/api/auth/me', { refreshInterval: 30_000 })
  const [isChatOpen, setChatOpen] = useState(false)
  const { data: support } = useRead(isChatOpen ? null : '/api/support/unread', {
    refreshInterval: 60_000,
  })
  // `user` is undefined until the first answer comes, and that must not count as lifted. Without
  // the first half, a missing user would have to be read as not blocked, and the screen would
  // leave before anything is known.
  const isLifted = user !== undefined && !user.access_blocked
  // Leaving is a side effect, so it waits until after the render. It hangs on the boolean rather
  // than on `user`, so a fresh answer that says the same does not run it again.
  useEffect(() => {
    if (isLifted) leavePage()
  }, [isLifted])

  const unread = support?.unread ?? 0
  return (
    <div className={`${themeClass()} blocked-account`}>
      <main>
        <LockKeyhole size={28} aria-hidden />
        <h1>Доступ тимчасово обмежено</h1>
        <p>{user?.admin_block_note || ADMIN_BLOCK_DEFAULT_NOTE}</p>
        <div>
          <Button size="lg" kind="primary" onClick={() => setChatOpen(true)}>
            Написати в підтримку
            {unread > 0 && <span className="blocked-unread">{countBadge(unread)}</span>}
          </Button>
          <Button size="lg" onClick={onClose ? endActing : logout}>
            Вийти
          </Button>
        </div>
      </main>

      <Suspense fallback={null}>
        <SupportChat open={isChatOpen} onOpen={() => setChatOpen(true)} onClose={() => setChatOpen(false)} />
      </Suspense>
      {onClose && (
        <button
          type="button"
          className="blocked-close"
          aria-label="Закрити (лише суперадмін)"
          title="Закрити — це бачить клієнт; хрестик лише у суперадміна"
          onClick={onClose}
        >
          <X size={18} aria-hidden />
        </button>
      )}
    </div>
  )
}
