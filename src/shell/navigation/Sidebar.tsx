/*
 * Draws the main navigation column, either wide or collapsed to icons. `useMenu` decides which
 * items the user gets and whether the folding group is open, and SideItem draws them. A click goes
 * through `openItem`, which runs the item's own action or calls `setPage`, while the pointer
 * entering a row already has its page fetched. The collapsed state is read from storage once,
 * written back on a toggle, and mirrored as a class on the body for styles outside this component.
 */
import { ChevronDown, Ellipsis, PanelLeft, Search } from 'lucide-react'
import { memo, useLayoutEffect, useRef, useState } from 'react'
import { sendEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { MARKETPLACE_PAGES, type PageKey, type ShellContext } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { animatedProperty } from '@/ui_kit/animatedProperty'
import { BrandMark } from '@/ui_kit/BrandMark'
import { CurrencyToggle } from '@/ui_kit/CurrencyToggle'
import { holdBodyClass } from '@/ui_kit/layers'
import { MarketplaceSwitch } from '@/ui_kit/MarketplaceSwitch'
import { ThemeToggle } from '@/ui_kit/ThemeToggle'
import { fetchPage } from '../pageBundles'
import { SyncButton } from '../sync/SyncButton'
import { useIsSettled } from '../workspace/settled'
import { Count, useCounter } from './counters'
import { type MenuGroup, type MenuItem, openItem } from './items'
import { useMenu } from './menu'
import { SearchButton } from './SearchButton'
import { ChosenShop, ShopSwitcher } from './ShopSwitcher'

animatedProperty('--side-fade', '<length>', '0px')

/**
 * Imported apart from the sidebar and drawn once the workspace has settled. The named export is
 * handed over as `default`.
 */
const socialLinks = loadable(async () => ({ default: (await import('@/ui_kit/SocialLinks')).SocialLinks }))

/**
 * A row only in the collapsed sidebar, where the SearchButton of the header is not drawn. Having
 * no `page`, it fetches nothing when the pointer enters it.
 */
const SEARCH: MenuItem = { label: 'Пошук і дії', Icon: Search, act: () => sendEvent('open-command') }

export function Sidebar({ shell }: { shell: ShellContext }) {
  const { page, marketplace, setPage, setMarketplace } = shell
  // Only a stored '1' means collapsed, so a browser with nothing stored starts with the wide
  // sidebar.
  const [isCollapsed, setCollapsed] = useState(() => readText('kx_side_collapsed') === '1')
  const menu = useMenu('sidebar', page)
  const isSettled = useIsSettled()

  useLayoutEffect(() => {
    // What `holdBodyClass` returns becomes the effect's cleanup, so the class is let go on
    // expanding and on unmounting alike. As a layout effect it runs before the browser paints, and
    // the page does not flash in its old width.
    if (isCollapsed) return holdBodyClass('kx-side-collapsed')
  }, [isCollapsed])

  const entries = useRef<HTMLDivElement>(null)
  // After a reload the marked one may lie out of sight. `scrollIntoView` would have the first Tab begin behind it.
  useLayoutEffect(() => {
    const list = entries.current
    const marked = list?.querySelector('[aria-current]')
    // Moves the list down by just the part that is hidden. A marked row ending at 940 in a list
    // ending at 900 scrolls it by 40; one ending at 300 gives -600, which is raised to 0, so the
    // list stays put.
    if (list && marked)
      list.scrollTop += Math.max(0, marked.getBoundingClientRect().bottom - list.getBoundingClientRect().bottom)
  }, [])

  const toggle = () => {
    // `isCollapsed` is still the old state here: expanding stores '0', collapsing stores '1'.
    writeText('kx_side_collapsed', isCollapsed ? '0' : '1')
    setCollapsed(!isCollapsed)
  }
  // Takes the flag first, so that the result can be passed straight to `map`. Pinned rows have a
  // title in the wide sidebar too, because their labels may be hidden there; for the others
  // SideItem adds one only when collapsed.
  const rowOf = (isPinned: boolean) => (item: MenuItem) => (
    <SideItem
      key={item.label}
      item={item}
      isCurrent={item.page === page}
      setPage={setPage}
      isCollapsed={isCollapsed}
      title={isPinned ? item.label : undefined}
    />
  )
  const row = rowOf(false)
  const group = ({ title, items }: MenuGroup) => (
    <div key={title} className="kx-side-group">
      {!isCollapsed && <div className="kx-side-group-title">{title}</div>}
      {items.map(row)}
    </div>
  )
  // Decides where the one marketplace switch stands: below the scrolling list on pages that use
  // it, or at the end of that list on the others. The collapsed sidebar shows it in neither place.
  const hasMarkets = !isCollapsed && MARKETPLACE_PAGES.includes(page)
  const markets = <MarketplaceSwitch value={marketplace} onChange={setMarketplace} screen={page} />
  const toggleTitle = isCollapsed ? 'Розгорнути меню' : 'Згорнути меню'

  return (
    <nav className={isCollapsed ? 'kx-sidebar collapsed' : 'kx-sidebar'} aria-label="Головне меню">
      <div className="side-top">
        {!isCollapsed && (
          <>
            <BrandMark size={14} />
            <SearchButton title="Пошук розділів, функцій і замовлень (⌘K)" size={15} className="kx-side-toggle" />
          </>
        )}
        <button type="button" className="kx-side-toggle" title={toggleTitle} aria-label={toggleTitle} onClick={toggle}>
          <PanelLeft size={15} />
        </button>
      </div>
      {isCollapsed ? (
        <>
          <SideItem
            item={SEARCH}
            title="Пошук розділів і функцій (⌘K)"
            isCurrent={false}
            setPage={setPage}
            isCollapsed
          />
          <ChosenShop />
        </>
      ) : (
        <ShopSwitcher />
      )}
      {menu.overview.map(row)}
      <div ref={entries} className="kx-side-scroll">
        {menu.groups.map(group)}
        <div className="kx-side-group">
          <MoreTitle isOpen={menu.more.isOpen} isCollapsed={isCollapsed} onToggle={menu.more.toggle} />
          {menu.more.isOpen && menu.more.items.map(row)}
        </div>
        {menu.marketing.map(group)}
        {/* Its room stays at the end of the menu, which would slide there as soon as a page without it opens. */}
        {!hasMarkets && !isCollapsed && <div className="side-room">{markets}</div>}
      </div>
      {hasMarkets && markets}
      <div className="kx-side-bottom">
        {/* In a low window only their icons are shown. */}
        {menu.service.map(rowOf(true))}
        <div className="side-controls">
          <SyncButton compact />
          {!isCollapsed && <CurrencyToggle />}
          <ThemeToggle theme={shell.theme} onChange={shell.setTheme} />
          <div className="side-social">{isSettled && <LazyPart part={socialLinks} vertical={isCollapsed} />}</div>
        </div>
      </div>
    </nav>
  )
}

interface SideItemProps {
  item: MenuItem
  isCurrent: boolean
  setPage: (page: PageKey) => void
  isCollapsed: boolean
  /**
   * Hover text. When left out, a collapsed row uses its label and a wide one has none.
   */
  title?: string
}
/**
 * The counter is read inside the row, so a new number redraws that row and not the whole sidebar.
 * `memo` works because the items are constants of the module; an item built anew on each render
 * would defeat it.
 */
const SideItem = memo(function SideItem({ item, isCurrent, setPage, isCollapsed, title }: SideItemProps) {
  const { page, label, Icon, counter } = item
  // An item without a counter passes undefined: nothing is asked then, and the count is 0.
  const count = useCounter(counter)
  return (
    <button
      type="button"
      className={isCurrent ? 'kx-tab-underline kx-side-item active' : 'kx-tab-underline kx-side-item'}
      data-nav={page ?? label}
      title={title ?? (isCollapsed ? label : undefined)}
      aria-label={label}
      aria-current={isCurrent ? 'page' : undefined}
      onPointerEnter={() => page && fetchPage(page)}
      onClick={() => openItem(item, setPage)}
    >
      <Icon size={15} strokeWidth={1.8} />
      {!isCollapsed && <span className="side-label">{label}</span>}
      {counter && <Count of={counter} count={count} isDot={isCollapsed} />}
    </button>
  )
})

function MoreTitle({ isOpen, isCollapsed, onToggle }: { isOpen: boolean; isCollapsed: boolean; onToggle: () => void }) {
  // While the group is folded, its title shows a dot for the dropship orders hidden inside. Once
  // it is open, the undefined key stops the reading here and gives 0, since the row itself then
  // shows the count.
  const isWaiting = useCounter(isOpen ? undefined : 'dropship') > 0
  return (
    <button
      type="button"
      className={isCollapsed ? 'kx-tab-underline kx-side-item' : 'kx-side-group-title side-more'}
      title={isCollapsed ? 'Ще' : undefined}
      aria-label="Ще"
      aria-expanded={isOpen}
      onClick={onToggle}
    >
      {isCollapsed ? <Ellipsis size={15} /> : 'Ще'}
      {isWaiting && <i className={isCollapsed ? 'kx-side-dot' : 'menu-dot'} />}
      {!isCollapsed && <ChevronDown size={12} className="menu-chevron" />}
    </button>
  )
}
