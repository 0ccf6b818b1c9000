/*
 * Describes the menus as data, together with the rules for showing and opening their entries.
 * Groups are lists of items, and an item carries a page, an action or both, along with the
 * conditions under which it is listed. `isShown` checks those conditions for the sidebar or the
 * drawer, and a click ends in `openItem`, where an action goes before a page. The orders page has
 * two views, so its entries pass through extra steps that keep the stored view and the open screen
 * in agreement.
 */
import {
  Boxes,
  Calculator,
  ChartColumn,
  ClipboardList,
  Compass,
  Factory,
  FileText,
  House,
  Images,
  LayoutGrid,
  LifeBuoy,
  ListChecks,
  type LucideIcon,
  Megaphone,
  MessageCircle,
  PackageCheck,
  Phone,
  Settings,
  Shield,
  Sparkles,
  Telescope,
  Truck,
  Users,
  Wallet,
  Warehouse,
  Waypoints,
  Zap,
} from 'lucide-react'
import { sendEvent } from '@/core/events'
import type { PageKey } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { timesStayed } from '@/core/unsaved'
import { mayOpen } from '../workspace/route'
import type { CounterKey } from './counters'

/** How the menus call each page. */
export const PAGE_NAMES: Record<PageKey, { label: string; Icon: LucideIcon }> = {
  overview: { label: 'Огляд', Icon: House },
  orders: { label: 'Замовлення', Icon: ClipboardList },
  pos: { label: 'Каса', Icon: Calculator },
  chats: { label: 'Чати', Icon: MessageCircle },
  customers: { label: 'Покупці', Icon: Users },
  calls: { label: 'Дзвінки', Icon: Phone },
  tasks: { label: 'Задачі', Icon: ListChecks },
  invoices: { label: 'Рахунки', Icon: FileText },
  stock: { label: 'Склад', Icon: Warehouse },
  catalog: { label: 'Каталог', Icon: LayoutGrid },
  ailisting: { label: 'AI-картки товарів', Icon: Images },
  products: { label: 'Аналітика товарів', Icon: ChartColumn },
  finance: { label: 'Фінанси', Icon: Wallet },
  market: { label: 'Аналіз ринку', Icon: Telescope },
  pipelines: { label: 'Воронки', Icon: Waypoints },
  suppliers: { label: 'Постачальники', Icon: Boxes },
  production: { label: 'Виробництво', Icon: Factory },
  adshub: { label: 'Ads Hub', Icon: Megaphone },
  adexport: { label: 'Експорт реклами', Icon: Megaphone },
  automations: { label: 'Автоматизації', Icon: Zap },
  settings: { label: 'Налаштування', Icon: Settings },
  admin: { label: 'Адмін', Icon: Shield },
}

/**
 * Narrows what `event` accepts, so that a misspelt name fails to compile.
 */
type MenuEvent =
  'open-ai' | 'open-ttn-today' | 'open-automations' | 'open-settings' | 'open-feature-guide' | 'open-support'

/**
 * Either `act` or `page` has to be given for a click to do something: `openItem` passes over an
 * item that has neither.
 */
export interface MenuItem {
  label: string
  Icon: LucideIcon
  /** The page that it opens, and on which it is marked. */
  page?: PageKey
  /** In place of opening the page. */
  act?: (setPage: SetPage) => void
  counter?: CounterKey
  /** The page that must be open to the user; by default its own. */
  needs?: PageKey
  /** The sidebar offers it to everybody: who may not see the page lands on his first one. */
  isInEverySidebar?: boolean
  /** Only where some shop has telephony. */
  needsPhone?: boolean
}

type SetPage = (page: PageKey) => void
/**
 * `act` wins even where a page is set as well. For a plain `orders` item with 'dropship' stored,
 * the view is switched to the table; with another stored view, or none, the page is simply opened.
 */
export function openItem({ act, page }: Pick<MenuItem, 'act' | 'page'>, setPage: SetPage) {
  if (act) act(setPage)
  // Whoever asks for the orders wants their list, not the droppers' panel that was open there last.
  else if (page === 'orders' && readText('orders_view_mode') === 'dropship') openOrders('table', setPage)
  else if (page) setPage(page)
}

/**
 * `more` is spread last, so it can also take a default away: `{ needs: undefined }` removes the
 * access condition, and the item is listed for everybody.
 */
export const pageItem = (key: PageKey, more: Partial<MenuItem> = {}): MenuItem => ({
  ...PAGE_NAMES[key],
  page: key,
  needs: key,
  ...more,
})
/**
 * Returns a handler, so the event goes out at the click and not while these tables are being
 * built.
 */
const event = (name: MenuEvent) => () => sendEvent(name)

/** The orders screen may be on the page already, or come with this very click: it is told both ways. */
function openOrders(view: 'table' | 'dropship', setPage: SetPage) {
  // `setPage` returns nothing to go by here, so a refusal is told by this count: if it changed
  // during the call, the user stayed, and the view must be neither stored nor announced.
  const before = timesStayed()
  setPage('orders')
  if (timesStayed() !== before) return
  writeText('orders_view_mode', view)
  sendEvent('set-orders-view', view)
}

const all = { isInEverySidebar: true }
/**
 * It has no `page`, so it is not marked on the orders page, nor does that page hold the folding
 * group open because of it.
 */
export const DROPSHIP: MenuItem = {
  label: 'Дропшипінг',
  Icon: Truck,
  act: (setPage) => openOrders('dropship', setPage),
  counter: 'dropship',
  needs: 'orders',
  ...all,
}
/**
 * Carries no counter itself; the sales group adds one to its own copy.
 */
export const TTN_TODAY: MenuItem = {
  label: 'ТТН за сьогодні',
  Icon: PackageCheck,
  act: event('open-ttn-today'),
  needs: 'orders',
}
export const ASSISTANT: MenuItem = { label: 'AI-асистент', Icon: Sparkles, act: event('open-ai') }
/**
 * Opened by its event, yet it keeps its `page`: by that the row is marked as current and its files
 * are fetched ahead.
 */
export const AUTOMATIONS = pageItem('automations', { needs: undefined, act: event('open-automations') })
export const OVERVIEW = pageItem('overview', { needs: undefined })

export interface MenuGroup {
  title: string
  items: MenuItem[]
}
/**
 * Listed in the order in which they are drawn. `useMenu` drops a group, title included, when none
 * of its items may be shown.
 */
export const MENU_GROUPS: MenuGroup[] = [
  {
    title: 'Продажі',
    items: [
      pageItem('orders', all),
      { ...TTN_TODAY, counter: 'waybills' },
      pageItem('pos'),
      pageItem('chats', { ...all, counter: 'chats' }),
      pageItem('customers', all),
      pageItem('calls', { needsPhone: true }),
      pageItem('tasks', all),
      pageItem('invoices', all),
    ],
  },
  { title: 'Товари', items: [pageItem('stock'), pageItem('catalog'), pageItem('ailisting')] },
  {
    title: 'Аналітика',
    items: [pageItem('products'), pageItem('finance'), pageItem('market'), ASSISTANT],
  },
]
/** The group that folds. */
export const MORE_GROUP: MenuGroup = {
  title: 'Ще',
  items: [pageItem('pipelines', all), DROPSHIP, pageItem('suppliers'), pageItem('production')],
}
export const MARKETING_GROUP: MenuGroup = { title: 'Маркетинг', items: [pageItem('adshub')] }
export const SERVICE_ITEMS: MenuItem[] = [
  AUTOMATIONS,
  pageItem('settings', { act: event('open-settings') }),
  { label: 'Путівник по функціях', Icon: Compass, act: event('open-feature-guide') },
  { label: 'Підтримка', Icon: LifeBuoy, act: event('open-support'), counter: 'support' },
  pageItem('admin'),
]

export function isShown(
  { needs, needsPhone, isInEverySidebar }: MenuItem,
  place: 'sidebar' | 'drawer',
  hasPhone: boolean,
) {
  // Checked first, so that `isInEverySidebar` cannot bring back an item that needs telephony.
  if (needsPhone && !hasPhone) return false
  // For a user who may not open the customers, that item is still listed in the sidebar through
  // `isInEverySidebar`, but in the drawer it falls to `mayOpen` and is left out. An item without
  // `needs` passes in both places.
  return (place === 'sidebar' && isInEverySidebar) || !needs || mayOpen(needs)
}
