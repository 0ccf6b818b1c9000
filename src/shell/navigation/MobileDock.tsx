/*
 * Draws the phone's bottom bar from the items that may be shown, and the sales menu above it. A
 * press arrives as an index and is turned into one of three actions: toggle the sales menu, open
 * the drawer, or set the page. The only state held here is whether the sales menu is open.
 */
import { useRef, useState } from 'react'
import type { PageKey } from '@/core/shell'
import { GlassTabBar } from '@/ui_kit/GlassTabBar'
import { NavIcon, type NavIconName } from '@/ui_kit/NavIcon'
import { Popover } from '@/ui_kit/Popover'
import { mayOpen } from '../workspace/route'
import { useCounter } from './counters'
import { DROPSHIP, pageItem } from './items'
import { NavMenuItems, SALES_PAGES } from './NavDropdown'

/**
 * Serves twice: as the rows of the sales menu, and as the pages on which the sales tab is marked.
 */
const SALES_MENU: PageKey[] = [...SALES_PAGES, 'invoices', 'pipelines', 'production', 'adshub']

interface DockItem {
  key: PageKey | 'sales' | 'menu'
  label: string
  icon: NavIconName
  /**
   * A function, so that permission is asked on each render and not once when the module loads.
   */
  isShown: () => boolean
}
const ITEMS: DockItem[] = [
  { key: 'overview', label: 'Огляд', icon: 'home', isShown: () => mayOpen('overview') },
  { key: 'sales', label: 'Продажі', icon: 'orders', isShown: () => SALES_PAGES.some(mayOpen) },
  { key: 'products', label: 'Аналітика', icon: 'cube', isShown: () => mayOpen('products') },
  { key: 'stock', label: 'Склад', icon: 'box', isShown: () => mayOpen('stock') },
  { key: 'menu', label: 'Меню', icon: 'menu', isShown: () => true },
]

interface Props {
  page: PageKey
  onSetPage: (page: PageKey) => void
  onOpenDrawer: () => void
}

export function MobileDock({ page, onSetPage, onOpenDrawer }: Props) {
  const [isOpen, setOpen] = useState(false)
  const sales = useRef<HTMLButtonElement>(null)
  useCounter('dropship') // kept fresh for the menu, so that its count is there when it opens
  const items = ITEMS.filter((item) => item.isShown())
  // An open menu wins over the page: with it open on `stock`, sales is marked. Closed, `tasks`
  // still gives `sales`, while `stock` gives itself. A page with no tab, such as `settings`, leads
  // to an index of -1 below.
  const current = isOpen || SALES_MENU.includes(page) ? 'sales' : page

  function choose(index: number) {
    // The index counts the filtered items, not `ITEMS`: if `overview` is hidden, index 0 is the
    // sales tab.
    const key = items[index]?.key
    if (!key) return
    // A second press on sales closes its menu, and a press on another tab closes it too.
    setOpen(key === 'sales' && !isOpen)
    if (key === 'menu') onOpenDrawer()
    else if (key !== 'sales') onSetPage(key)
  }
  return (
    <nav
      className="mobile-bottom-nav phone-dock"
      aria-label="Головне меню"
      style={{ '--items': items.length } as object}
    >
      <GlassTabBar
        variant="dock"
        activeIndex={items.findIndex(({ key }) => key === current)}
        items={items.map(({ key, label, icon }) => ({
          key,
          label,
          icon: <NavIcon name={icon} size={21} />,
          itemRef: key === 'sales' ? sales : undefined,
        }))}
        onSelect={choose}
      />
      {isOpen && (
        <Popover
          anchor={sales}
          side="above"
          align="center"
          gap={10}
          role="menu"
          label="Продажі"
          zIndex={2000}
          className="kx-menu nav-menu dock-menu"
          style={{ minWidth: 172 }}
          onClose={() => setOpen(false)}
        >
          <NavMenuItems
            items={[...SALES_MENU.filter(mayOpen).map((key) => pageItem(key)), DROPSHIP]}
            screen={page}
            onSetPage={onSetPage}
            onPick={() => setOpen(false)}
          />
        </Popover>
      )}
    </nav>
  )
}
