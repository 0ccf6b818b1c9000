import { Activity, memo, type RefObject, Suspense, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useKnown } from '@/core/api/useKnown'
import { orderListOf } from '@/core/chosenChannels'
import { type FirstSyncInfo, useKordyxEvent } from '@/core/events'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { storedUser } from '@/core/session'
import type { PageKey, ShellContext } from '@/core/shell'
import { useShops } from '@/core/shop'
import { writeText } from '@/core/storage'
import { PAGE, PlaceContext } from '@/core/unsaved'
import { useDayTurns } from '@/core/useDayTurns'
import { focusPlace } from '@/ui_kit/focusPlace'
import { bodyOf } from '../pageBundles'
import { PAGES } from '../pages'
import { bodyKey } from './route'
import ScreenErrorBoundary from './ScreenErrorBoundary'

const ConnectShop = loadable(() => import('@/shops/ConnectShopWizard'))
const FirstSync = loadable(() => import('@/shops/FirstSyncProgress'))

/** A new seller gets on with these before there is a shop. */
const BEFORE_SELLING: PageKey[] = ['ailisting', 'market']

interface Props {
  shell: ShellContext
  /** Whether the page was reached by Back or Forward: then the browser keeps the place in it. */
  isHistoryStep: RefObject<boolean>
  onShown: () => void
}
/** The body of the page. It follows the menu and the address once its bundle is here. */
export default memo(function PageArea({ shell, isHistoryStep, onShown }: Props) {
  const { page, marketplace, setPage, setMarketplace } = shell
  // "Today", "this month" and what is overdue follow from it on every page.
  useDayTurns()
  const [firstSync, setFirstSync] = useState<FirstSyncInfo | null>(null)
  useKordyxEvent('first-sync', (info) => setFirstSync(info ?? {}))

  const hasNoShop = useShops().shops?.length === 0
  const seller = useKnown('/api/auth/me')?.signup_seller ?? storedUser()?.signup_seller
  const isSellingLater = hasNoShop && seller === 'no'
  const isLedOn = useRef(false)
  useEffect(() => {
    if (!isSellingLater || isLedOn.current) return
    isLedOn.current = true
    if (!BEFORE_SELLING.includes(page)) setPage('ailisting')
  }, [isSellingLater, page, setPage])

  const isApart = page === 'settings' || page === 'admin'
  /** The wizard has made a shop itself, which still awaits its keys. */
  const [isHeld, setHeld] = useState(false)
  const mayConnect = (hasNoShop && canDo('settings')) || isHeld
  const isConnecting = mayConnect && !isApart && !(isSellingLater && BEFORE_SELLING.includes(page))
  const body =
    firstSync && !hasNoShop && !isApart ? (
      <FirstSync
        info={firstSync}
        onDone={(target = 'orders') => {
          setFirstSync(null)
          const connected = orderListOf(firstSync.mkt ?? '')
          // Else who does not sell at Prom would find its zeros, now and whenever one marketplace is shown.
          if (connected !== 'all') writeText('marketplace', connected)
          setMarketplace(target === 'orders' ? 'all' : connected)
          setPage(target)
        }}
      />
    ) : (
      <PageBody {...shell} />
    )
  return (
    <Suspense fallback={<Loading page={page} />}>
      {/* In place of the page, and beside it: whoever looks at another one meanwhile finds what was typed. */}
      {mayConnect && (
        <Activity mode={isConnecting ? 'visible' : 'hidden'}>
          <ScreenErrorBoundary>
            <div data-page={page}>
              <ConnectShop onHold={setHeld} setPage={setPage} />
            </div>
          </ScreenErrorBoundary>
        </Activity>
      )}
      <ScreenErrorBoundary key={bodyKey(page, marketplace)}>
        {!isConnecting && (
          <div data-page={page}>
            {hasNoShop && !mayConnect && !isApart && (
              <p className="page-no-shop">
                <b>Вам ще не відкрито жодного ФОПа.</b> Попросіть власника акаунта підключити магазин або дати вам
                доступ.
              </p>
            )}
            <PlaceContext value={PAGE}>{body}</PlaceContext>
          </div>
        )}
        <Arrival isHistoryStep={isHistoryStep} onShown={onShown} />
      </ScreenErrorBoundary>
    </Suspense>
  )
})

function PageBody(shell: ShellContext) {
  const Body = bodyOf(shell.page)
  return <Body {...shell} />
}

/** Mounted with each new body. */
function Arrival({ isHistoryStep, onShown }: Pick<Props, 'isHistoryStep' | 'onShown'>) {
  useLayoutEffect(() => {
    if (!isHistoryStep.current) window.scrollTo(0, 0)
    // From the menu the keyboard goes on in the page, not through the rest of the menu.
    const body = document.querySelector<HTMLElement>('[data-page]')
    if (body && document.activeElement?.matches('nav .kx-tab-underline:focus-visible'))
      focusPlace(body, { preventScroll: true })
    onShown()
  }, [isHistoryStep, onShown])
  return null
}

/** Seen only when a page is opened directly: later ones replace the page before them when they are ready. */
function Loading({ page }: { page: PageKey }) {
  return (
    <p className="page-loading" data-of={page}>
      {PAGES[page].loadingText}
    </p>
  )
}
