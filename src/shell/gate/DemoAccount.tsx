/*
 * Puts a bar with sign-out and registration above its children, and hands the bar's height to the
 * styles as `--demo-bar-h`, 28px on a phone and 30px elsewhere.
 */
import type { CSSProperties, ReactNode } from 'react'
import { logout, logoutTo } from '@/core/api/browserSession'
import { useIsMobile } from '@/core/useIsMobile'
import './DemoAccount.css'

const SIGN_UP = '/?auth=clerk&mode=register'

/** Says over the whole workspace that this is a demo, and leads to an account of one's own. */
export default function DemoAccount({ children }: { children: ReactNode }) {
  const isMobile = useIsMobile()
  return (
    <div className="demo-account" style={{ '--demo-bar-h': `${isMobile ? 28 : 30}px` } as CSSProperties}>
      <div className="demo-bar">
        <span>
          <b>Demo</b> {isMobile ? 'API заблоковано' : '· Зовнішні API заблоковано. Скид о 03:00'}
        </span>
        <button type="button" onClick={logout}>
          Вийти
        </button>
        <a
          href={SIGN_UP}
          onClick={(event) => {
            // The browser's own jump is stopped first, otherwise it would follow the link without
            // going through `logoutTo`.
            event.preventDefault()
            logoutTo(SIGN_UP)
          }}
        >
          Створити акаунт →
        </a>
      </div>
      {children}
    </div>
  )
}
