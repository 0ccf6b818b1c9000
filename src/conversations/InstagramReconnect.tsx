/*
 * Tells that a shop's access to Instagram has to be granted anew, and offers the button that
 * starts it. `ReconnectNotice` owns the frame, the request and its error, while its children say
 * what is wrong. The banner supplies the words for lost access, and `InstagramReconnectNotices`
 * draws one for each shop with that status.
 */
import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import { ACCESS_LOST } from './instagram'
import { startInstagramOAuth, useInstagramStatus } from './instagramData'
import './instagram.css'

export const OPENING_INSTAGRAM = pickLang('Відкриваю Instagram…', 'Opening Instagram…')

/** Says why a shop has to allow access anew, and leads there. */
export function ReconnectNotice({ shopId, children }: { shopId: number; children: ReactNode }) {
  // While busy, the button is disabled and says that Instagram is opening, so a second click
  // cannot start another authorisation for the shop.
  const { write, isBusy, error } = useWrite({ staysBusy: true })
  return (
    <div className="ig-notice" data-tone="lost">
      <TriangleAlert size={15} />
      <span>
        {children}
        {error && <em role="alert">{error}</em>}
      </span>
      {canDo('settings') && (
        <button
          type="button"
          className="ig-action"
          data-tone="pink"
          disabled={isBusy}
          onClick={() => write(() => startInstagramOAuth(shopId))}
        >
          {isBusy ? OPENING_INSTAGRAM : pickLang('Перепідключити Instagram', 'Reconnect Instagram')}
        </button>
      )}
    </div>
  )
}

interface BannerProps {
  shopId: number
  username: string | null
  shopName?: string
}
export const InstagramReconnectBanner = ({ shopId, username, shopName }: BannerProps) => (
  <ReconnectNotice shopId={shopId}>
    <b>Instagram{username && ` @${username}`}</b>
    {shopName && ` (${shopName})`}:{' '}
    {pickLang('доступ втрачено — директ не синхронізується.', 'access lost — Direct messages are not syncing.')}
  </ReconnectNotice>
)

/** One banner for each shop whose access to Instagram is lost. */
export function InstagramReconnectNotices() {
  // Until the status is read, or where it names no shops, the list is empty and nothing is drawn.
  const lost = useInstagramStatus()?.shops?.filter(({ status }) => status === ACCESS_LOST) ?? []
  return lost.map(({ id, name, ig_username }) => (
    <InstagramReconnectBanner key={id} shopId={id} username={ig_username} shopName={name} />
  ))
}
