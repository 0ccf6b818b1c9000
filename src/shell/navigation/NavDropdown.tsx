/*
 * Builds the three dropdown menus of the header and the rows that they share with the phone's
 * dock. `SalesMenu`, `AnalyticsMenu` and `AiMenu` gather the items this person may open;
 * `NavDropdown` keeps the open state and draws the button with its popover; `NavMenuItems` draws
 * the rows. A pick first closes the menu through `onPick` and then goes to `openItem`, which is
 * given the page setter.
 */
import { ChevronDown, Sparkles } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { countBadge } from '@/core/format'
import type { PageKey } from '@/core/shell'
import { useHasTelephony } from '@/core/shop'
import { Popover } from '@/ui_kit/Popover'
import { mayOpen } from '../workspace/route'
import { useCounter } from './counters'
import { ASSISTANT, AUTOMATIONS, DROPSHIP, type MenuItem, openItem, PAGE_NAMES, pageItem, TTN_TODAY } from './items'

interface MenuProps {
  screen: PageKey
  onSetPage: (page: PageKey) => void
}
interface DropdownProps extends MenuProps {
  label: string
  icon?: ReactNode
  /** On these pages the menu is marked. */
  pages: readonly PageKey[]
  minWidth: number
  items: (MenuItem | 'divider')[]
}

function NavDropdown({ label, icon, pages, minWidth, items, screen, onSetPage }: DropdownProps) {
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  return (
    <>
      <button
        ref={button}
        type="button"
        className={pages.includes(screen) ? 'kx-tab-underline active' : 'kx-tab-underline'}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {icon}
        {label}
        <ChevronDown size={12} className="menu-chevron" />
      </button>
      {isOpen && (
        <Popover
          anchor={button}
          align="center"
          role="menu"
          label={label}
          zIndex={2000}
          className="kx-menu nav-menu"
          style={{ minWidth }}
          onClose={() => setOpen(false)}
        >
          <NavMenuItems items={items} screen={screen} onSetPage={onSetPage} onPick={() => setOpen(false)} />
        </Popover>
      )}
    </>
  )
}

/** The rows of a menu of pages, here and over the phone's dock. */
export function NavMenuItems({
  items,
  screen,
  onSetPage,
  onPick,
}: MenuProps & { items: (MenuItem | 'divider')[]; onPick: () => void }) {
  // Back changes the page under the open menu.
  const leave = useEffectEvent(onPick)
  // The listener is added once, and the effect event lets it still call the `onPick` of the latest
  // render. Without that it would hold on to the first one.
  useEffect(() => {
    const close = () => leave()
    window.addEventListener('popstate', close)
    return () => window.removeEventListener('popstate', close)
  }, [])
  // The divider has a fixed key and the rows use their labels, so a list can hold one divider and
  // no two equal labels.
  return items.map((item) =>
    item === 'divider' ? (
      <hr key="divider" className="kx-menu-line" />
    ) : (
      <button
        key={item.label}
        type="button"
        role="menuitem"
        className="kx-menu-item"
        aria-current={item.page === screen && !item.act ? 'page' : undefined}
        onClick={() => {
          onPick()
          openItem(item, onSetPage)
        }}
      >
        {item.act && !item.counter && <item.Icon size={13} strokeWidth={1.8} />}
        <MenuLabel item={item} />
      </button>
    ),
  )
}

function MenuLabel({ item }: { item: MenuItem }) {
  // At 0 the attribute becomes undefined and is left out. A plain false would be written as
  // `data-waiting="false"`, which a style that only looks for the attribute would still match.
  const count = useCounter(item.counter)
  return (
    <>
      <span data-waiting={count > 0 || undefined}>{item.label}</span>
      {count > 0 && <b className="menu-pulse">{countBadge(count)}</b>}
    </>
  )
}

/**
 * The phone's dock also uses this list, for its menu and to decide whether to show its sales tab,
 * so a page added here turns up there as well.
 */
export const SALES_PAGES: readonly PageKey[] = ['orders', 'customers', 'chats', 'tasks']
const ANALYTICS_PAGES: readonly PageKey[] = ['products', 'finance', 'market']
/**
 * The arrow around `pageItem` matters: passed directly to `map`, it would receive the index as a
 * second argument.
 */
const allowed = (pages: readonly PageKey[]) => pages.filter(mayOpen).map((page) => pageItem(page))

export function SalesMenu(props: MenuProps) {
  const hasPhone = useHasTelephony()
  // These five pages decide whether the menu exists at all. The rows added further down do not
  // count, as `DROPSHIP` and `AUTOMATIONS` are there without a check and the list would never be
  // empty.
  const pages = allowed([...SALES_PAGES, 'pos'])
  if (pages.length === 0) return null
  return (
    <NavDropdown
      {...props}
      label="Продажі"
      pages={SALES_PAGES}
      minWidth={118}
      items={[
        ...pages,
        ...allowed(hasPhone ? ['calls', 'invoices', 'pipelines'] : ['invoices', 'pipelines']),
        DROPSHIP,
        ...allowed(['suppliers']),
        'divider',
        ...(mayOpen('orders') ? [TTN_TODAY] : []),
        AUTOMATIONS,
      ]}
    />
  )
}

export function AnalyticsMenu(props: MenuProps) {
  // Here the rows and the marked pages come from one list; permission shortens the rows only.
  const items = allowed(ANALYTICS_PAGES)
  if (items.length === 0) return null
  return <NavDropdown {...props} label="Аналітика" pages={ANALYTICS_PAGES} minWidth={168} items={items} />
}

/**
 * Needs no test for an empty list, because the assistant is in it even when `ailisting` may not be
 * opened.
 */
export function AiMenu(props: MenuProps) {
  const { label, Icon } = PAGE_NAMES.ailisting
  // With an `act` it shows its picture, as the assistant above it does.
  const cards: MenuItem = { label, Icon, act: (setPage) => setPage('ailisting') }
  return (
    <NavDropdown
      {...props}
      label="AI"
      icon={<Sparkles size={13} />}
      pages={['ailisting']}
      minWidth={172}
      items={mayOpen('ailisting') ? [ASSISTANT, cards] : [ASSISTANT]}
    />
  )
}
