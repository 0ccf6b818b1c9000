import {
  type ComponentProps,
  startTransition,
  useCallback,
  useEffect,
  useInsertionEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { getActiveShopId, storeActiveShop } from '@/core/api/browserSession'
import { sendEvent, useKordyxEvent } from '@/core/events'
import { useScreenLeaving } from '@/core/handoff'
import { leavePage } from '@/core/leavePage'
import { afterFrame } from '@/core/loading/idle'
import { LazyDialog, LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useIsSlow } from '@/core/loading/useIsSlow'
import type { AskedSection, PageKey, ShellContext, Theme } from '@/core/shell'
import { useShops } from '@/core/shop'
import { readText, writeText } from '@/core/storage'
import { storedTheme, themeClass } from '@/core/theme'
import { mayLeave, PAGE } from '@/core/unsaved'
import { useIsMobile } from '@/core/useIsMobile'
import { AuroraBackground } from '@/ui_kit/AuroraBackground'
import { keepFocus } from '@/ui_kit/keepFocus'
import { SkipLink } from '@/ui_kit/SkipLink'
import { dropAddressParameters } from '../address'
import { AppHeader } from '../navigation/AppHeader'
import { MobileDock } from '../navigation/MobileDock'
import { bodyOf, fetchPage } from '../pageBundles'
import { fetchRows } from '../palette/CommandPalette'
import PaletteHost from '../palette/PaletteHost'
import { SyncProvider } from '../sync/sync'
import EventDialogs from './EventDialogs'
import PageArea from './PageArea'
import Progress from './Progress'
import { mayOpen } from './route'
import StockModeGate from './StockModeGate'
import { seedChannelsFromShops } from './seedChannels'
import { Settled, useSettling } from './settled'
import { useRoute } from './useRoute'
import './shell.css'

const Troubles = loadable(() => import('./Troubles'))
/** Of narrow windows. */
const MenuDrawer = loadable(async () => ({ default: (await import('../navigation/MenuDrawer')).MenuDrawer }))

const LIKELY_NEXT: PageKey[] = ['orders', 'overview', 'stock', 'products', 'customers']

/** The workspace that a signed-in seller has before him all day. */
export default function MainShell() {
  const { page, marketplace, setPage, setMarketplace, isHistoryStep } = useRoute()
  const [theme, setTheme] = useStored<Theme>('theme', () => storedTheme('light'))
  const [period, setPeriod] = useStored('kordyx_period', () => readText('kordyx_period') || '30d')
  const [settingsAsked, setSettingsAsked] = useState<AskedSection>({ section: 'profile', at: 0 })
  const lastPage = useLastPage(page)
  const shell = useMemo<ShellContext>(
    () => ({
      page,
      marketplace,
      period,
      theme,
      settingsAsked,
      lastPage,
      setPage,
      setMarketplace,
      setPeriod,
      setTheme,
      hasPage: mayOpen,
    }),
    [page, marketplace, period, theme, settingsAsked, lastPage, setPage, setMarketplace, setPeriod, setTheme],
  )

  const { isSettled, onBody } = useSettling()
  const isPhone = useIsMobile()
  const [isDrawerOpen, setDrawerOpen] = useState(false)

  useKordyxEvent('open-settings', (detail) => {
    if (!mayLeave(PAGE)) return
    setSettingsAsked({ section: detail?.section ?? 'profile', at: performance.now() })
    setPage('settings')
  })
  useKordyxEvent('open-automations', () => setPage('automations'))
  useSettingsParameter()
  useEffect(keepFocus, [])
  // Before any layout effect: what measures then would measure, and lay out, a page of another size.
  useInsertionEffect(() => {
    const page = document.documentElement
    page.classList.add('kx-zoom')
    page.style.removeProperty('background') // of the first paint: from here on the theme gives it
    return () => page.classList.remove('kx-zoom')
  }, [])
  useEffect(() => {
    // Who saves data gets only what he opens.
    if (!isSettled || navigator.connection?.saveData) return
    for (const next of LIKELY_NEXT.filter(mayOpen)) void fetchPage(next)
    fetchRows().catch(() => {})
  }, [isSettled])
  useEffect(() => {
    if (isSettled && isPhone) void MenuDrawer.fetch()
  }, [isSettled, isPhone])

  return (
    <Settled value={isSettled}>
      <SyncProvider marketplace={marketplace}>
        <div className={`${themeClass(theme)} kx-main`}>
          <AuroraBackground />
          <SkipLink to="[data-page]">Перейти до вмісту</SkipLink>
          <AppHeader shell={shell} />
          {isSettled && <LazyPart part={Troubles} />}
          <LaterPage shell={shell} isHistoryStep={isHistoryStep} onShown={onBody} />
          <ShopsWatch />
          <StockModeGate />
          <EventDialogs shell={shell} />
          <PaletteHost shell={shell} />
          {isPhone && (
            <>
              <div className="dock-room" />
              <MobileDock page={page} onSetPage={setPage} onOpenDrawer={() => setDrawerOpen(true)} />
              <LazyDialog part={MenuDrawer} open={isDrawerOpen} onClose={() => setDrawerOpen(false)} shell={shell} />
            </>
          )}
        </div>
      </SyncProvider>
    </Settled>
  )
}

/** Menu and address change at once; the body follows when it is ready, and nothing around it is drawn again for that. */
function LaterPage({ shell, ...rest }: ComponentProps<typeof PageArea>) {
  const [shown, setShown] = useState(shell)
  const isLeaving = shown.page !== shell.page || shown.marketplace !== shell.marketplace
  useScreenLeaving(isLeaving)
  useEffect(() => {
    if (shown === shell) return
    const follow = () => setShown(shell)
    // Drawn in one go: what is pressed and typed meanwhile reaches the new screen, not the old one that goes with it.
    if (isLeaving && bodyOf(shell.page).isHere()) return afterFrame(follow)
    startTransition(follow)
  }, [shell, shown, isLeaving])
  const isLate = useIsSlow(shown.page !== shell.page)
  return (
    <>
      {isLate && <Progress />}
      <div inert={isLate}>
        <PageArea shell={shown} {...rest} />
      </div>
    </>
  )
}

/** A setting of the shell that this browser keeps. */
function useStored<T extends string>(key: 'theme' | 'kordyx_period', read: () => T) {
  const [value, setValue] = useState(read)
  const store = useCallback(
    (next: T) => {
      writeText(key, next)
      setValue(next)
    },
    [key],
  )
  return [value, store] as const
}

/** Where the ads hub leads back to. */
function useLastPage(page: PageKey): PageKey {
  const last = useRef<PageKey>('overview')
  if (page !== 'adshub') last.current = page
  return last.current
}

/** `?settings=<section>`, from letters and other services, opens that section. */
function useSettingsParameter() {
  useEffect(() => {
    const section = new URLSearchParams(location.search).get('settings')
    if (!section) return
    dropAddressParameters('settings')
    const timer = setTimeout(() => sendEvent('open-settings', { section }), 300)
    return () => clearTimeout(timer)
  }, [])
}

function ShopsWatch() {
  const { shops } = useShops()
  useEffect(() => {
    if (!shops) return
    if (shops.length > 0) seedChannelsFromShops(shops)
    // With one shop there is no switcher: a choice left by a shop or an account that is gone would stay for good.
    const chosen = getActiveShopId()
    if (!chosen || shops.length > 1 || shops.some(({ id }) => String(id) === chosen)) return
    storeActiveShop('')
    if (!readText('kordyx_active_shop_id')) leavePage()
  }, [shops])
  return null
}
