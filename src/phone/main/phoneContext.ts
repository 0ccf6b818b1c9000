import { createContext, use } from 'react'
import type { SessionUser } from '@/core/session'
import type { Theme } from '@/core/shell'
import type { OrdersView } from '../orders_tab/useOrdersView'
import type { MobilePermissions } from '../permissions'
import type { StockView } from '../stock_tab/useStockView'
import type { ChatFilter, TaskView } from '../vocab'
import type { Counters } from './counters'
import type { PhoneShopEntry } from './shopChoice'
import type { Sheets } from './useSheets'

export type PhoneTab = 'overview' | 'orders' | 'chats' | 'stock' | 'tasks'

/** What the tabs, the menu and the sheets' host share. It outlives a change of tab. */
export interface Phone {
  user: SessionUser | undefined
  perm: MobilePermissions
  theme: Theme
  setTheme: (theme: Theme) => void
  tab: PhoneTab
  setTab: (tab: PhoneTab) => void
  entry: PhoneShopEntry
  /** A marketplace's key, or "all". */
  marketplace: string
  /** All marketplaces of all ФОПи; nothing where they are shown already. */
  showEverything?: () => void
  orders: OrdersView
  stock: StockView
  setChatFilter: (filter: ChatFilter) => void
  setTaskView: (view: TaskView) => void
  sheets: Sheets
  counters: Counters
}

export const PhoneContext = createContext<Phone | null>(null)

export function usePhone(): Phone {
  const phone = use(PhoneContext)
  if (!phone) throw new Error('Only inside the main screen')
  return phone
}
