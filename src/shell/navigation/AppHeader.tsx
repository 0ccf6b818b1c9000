/*
 * Chooses one of three navigations by the width of the window and gives each the same shell
 * context. The page and the marketplace are not kept here: the bars read them from the context and
 * report a choice through its setters, so all three stay in step when the window is resized. The
 * phone bar and the compact bar share the button for unread chats.
 */
import { MessageCircle, Settings } from 'lucide-react'
import { sendEvent } from '@/core/events'
import { MARKETPLACE_PAGES, type PageKey, type ShellContext } from '@/core/shell'
import { useIsMobile } from '@/core/useIsMobile'
import { BrandMark } from '@/ui_kit/BrandMark'
import { ThemeToggle } from '@/ui_kit/ThemeToggle'
import { SyncButton } from '../sync/SyncButton'
import { mayOpen } from '../workspace/route'
import { Count, useCounter } from './counters'
import { AiMenu, AnalyticsMenu, SalesMenu } from './NavDropdown'
import { PhoneMarketplacePicker } from './PhoneMarketplacePicker'
import { SearchButton } from './SearchButton'
import { ChosenShop } from './ShopSwitcher'
import { Sidebar } from './Sidebar'

/** A phone, a narrow window and a wide one have each their own navigation. */
export function AppHeader({ shell }: { shell: ShellContext }) {
  // Both widths are asked before the first return, because React needs the same hooks in the same
  // order on each render.
  const isPhone = useIsMobile()
  const isNarrow = useIsMobile(1100)
  // The phone has to be tested first, since a phone's width is below 1100 as well and would
  // otherwise get the compact bar.
  if (isPhone) return <PhoneBar shell={shell} />
  return isNarrow ? <CompactBar shell={shell} /> : <Sidebar shell={shell} />
}

function PhoneBar({ shell: { page, marketplace, setPage, setMarketplace } }: { shell: ShellContext }) {
  return (
    <header className="kx-app-header phone-bar">
      <BrandMark size={12} />
      <PhoneMarketplacePicker value={marketplace} onChange={setMarketplace} screen={page} onSetPage={setPage} />
      <ChosenShop />
      <SearchButton title="Пошук і дії" size={17} />
      <UnreadChatsButton screen={page} onSetPage={setPage} />
    </header>
  )
}

/** A mouse has only one wheel: over a line that is longer than the window it turns sideways. */
function scrollByWheel(line: HTMLElement | null) {
  // This function stands outside the component, so React sees the same ref on each render and does
  // not detach and attach the listener again and again.
  if (!line) return
  const turn = (event: WheelEvent) => {
    // The browser keeps the event in three cases: the gesture already moves sideways, Ctrl is
    // held, which zooms the page, or the line fits and has nowhere to go.
    if (event.deltaX || event.ctrlKey || line.scrollWidth <= line.clientWidth) return
    event.preventDefault()
    // With a line of 1300px in a window of 900px, a turn of 100 pixels down moves it 100px to the
    // right, and a turn up moves it back. The browser itself keeps the value between 0 and 400.
    line.scrollLeft += event.deltaY
  }
  // `preventDefault` works only in a listener that is not passive, and React registers its own
  // wheel listeners as passive, so `onWheel` would not do.
  line.addEventListener('wheel', turn, { passive: false })
  // React calls the returned function when the element goes away, which takes the listener off.
  return () => line.removeEventListener('wheel', turn)
}

function CompactBar({ shell }: { shell: ShellContext }) {
  const { page, marketplace, setPage, setMarketplace } = shell
  // Gives false for a page that may not be opened, and React draws nothing for false, so the calls
  // below need no conditions of their own.
  const tab = (key: PageKey, label: string, title?: string) =>
    mayOpen(key) && (
      <button
        type="button"
        className={page === key && key !== 'adshub' ? 'kx-tab-underline active' : 'kx-tab-underline'}
        title={title}
        onClick={() => setPage(key)}
      >
        {label}
      </button>
    )
  return (
    <header className="kx-app-header-desk compact-bar">
      <div ref={scrollByWheel} className="compact-pages kx-hscroll-fade">
        <BrandMark size={14} />
        <span className="compact-line" />
        <nav aria-label="Головне меню">
          {tab('overview', 'Огляд')}
          <SalesMenu screen={page} onSetPage={setPage} />
          {tab('production', 'Виробництво')}
          <AnalyticsMenu screen={page} onSetPage={setPage} />
          {tab('stock', 'Склад')}
          {tab('catalog', 'Каталог')}
          <AiMenu screen={page} onSetPage={setPage} />
          {tab('adshub', 'Ads Hub', 'Ads Hub — реклама товарів: лендинги, замовлення, прибуток')}
          {tab('admin', 'Адмін')}
        </nav>
      </div>
      {/* Beside the line: at its end nothing would say that a tablet shows one marketplace alone. */}
      {MARKETPLACE_PAGES.includes(page) && (
        <PhoneMarketplacePicker value={marketplace} onChange={setMarketplace} screen={page} onSetPage={setPage} short />
      )}
      <ChosenShop />
      <UnreadChatsButton screen={page} onSetPage={setPage} />
      <SearchButton title="Пошук і дії: розділи, функції, замовлення (⌘K)" size={16} />
      <SyncButton compact />
      <ThemeToggle theme={shell.theme} onChange={shell.setTheme} />
      <button
        type="button"
        className="kx-icon-btn"
        title="Налаштування"
        aria-label="Налаштування"
        aria-current={page === 'settings' ? 'page' : undefined}
        onClick={() => sendEvent('open-settings')}
      >
        <Settings size={16} />
      </button>
    </header>
  )
}

function UnreadChatsButton({ screen, onSetPage }: { screen: PageKey; onSetPage: (page: PageKey) => void }) {
  const unread = useCounter('chats')
  // One text serves as the tooltip and as the accessible name, so the number is also read out. At
  // 0 it falls back to the name of the page.
  const title = unread > 0 ? `${unread} непрочитаних повідомлень` : 'Чати'
  return (
    <button
      type="button"
      className="kx-icon-btn unread-chats"
      title={title}
      aria-label={title}
      aria-current={screen === 'chats' ? 'page' : undefined}
      onClick={() => onSetPage('chats')}
    >
      <MessageCircle size={17} />
      <Count of="chats" count={unread} />
    </button>
  )
}
