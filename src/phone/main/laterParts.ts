import { commentsPanel } from '@/conversations/commentsPart'
import { loadable } from '@/core/loading/loadable'

// What the first rows do not need. `LaterSheets` fetches it all once they are drawn.
export const SheetHost = loadable(() => import('./SheetHost'))
export const OverviewTab = loadable(async () => ({
  default: (await import('../overview/OverviewTab')).OverviewTab,
}))
export const StockTab = loadable(async () => ({ default: (await import('../stock_tab/StockTab')).StockTab }))
export const ChatsTab = loadable(async () => ({ default: (await import('../inbox_tabs/ChatsTab')).ChatsTab }))
export const TasksTab = loadable(async () => ({ default: (await import('../inbox_tabs/TasksTab')).TasksTab }))
export const InstagramNotices = loadable(async () => ({
  default: (await import('@/conversations/InstagramReconnect')).InstagramReconnectNotices,
}))
export const BulkReceipts = loadable(async () => ({
  default: (await import('../order_sheets/BulkFiscalReceipts')).BulkFiscalReceipts,
}))

/** Ends with the sheets. What else fails to come is tried again where it is needed, and keeps no sheet shut. */
export function fetchLaterParts() {
  const sheets = SheetHost.fetch()
  for (const part of [OverviewTab, StockTab, ChatsTab, TasksTab, commentsPanel, InstagramNotices, BulkReceipts])
    void part.fetch()
  return sheets
}
