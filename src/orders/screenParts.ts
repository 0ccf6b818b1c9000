import type { Theme } from '@/core/shell'
import type { OrderDesk, OrderPage } from './desk'
import { type Part, part } from './LazyPart'
import type { KnownOrderRef, OrderRecord, ViberTemplateRecord } from './order'

/**
 * The parts of the orders screen that load by themselves. What is `null` is not built yet: nothing on the screen leads
 * there.
 */

export type PrintTtn = (ttn: string, order: OrderRecord) => void

export interface OrderSidePanelProps {
  orderPk: number
  /** The last list row that was known: the order may have left the filter meanwhile. */
  row?: OrderRecord
  /** The list still has that row. */
  isListed: boolean
  onClose: () => void
  onPrintTtn: PrintTtn
}
export const orderSidePanel = part<OrderSidePanelProps>(() => import('./card/OrderSidePanel'))

export interface OrderKanbanBoardProps {
  /** In the server's order. */
  rows: readonly OrderRecord[]
  /** Reads them again. */
  refresh: () => Promise<unknown>
  isMobile: boolean
}
export const orderKanbanBoard = part<OrderKanbanBoardProps>(() => import('./kanban/OrderKanbanBoard'))

export interface OrdersBulkProps {
  desk: OrderDesk
  page: OrderPage
  isMobile: boolean
}
/** The bar over the selection, the phone's print buttons, and the dialogs that they open. */
export const ordersBulkBar = part<OrdersBulkProps>(() => import('./bulk/OrdersBulkBar'))
/** "Обрати всі за фільтром", above the table. */
export const selectAllLine = part<OrdersBulkProps>(() => import('./bulk/SelectAllLine'))

export const bulkReceiptsButton = part<{ listUrl: string; count: number }>(() => import('./bulk/BulkReceiptsButton'))

export interface ViberTemplateButtonProps {
  order: OrderRecord
  phone: string
  prefetched?: ViberTemplateRecord[]
  compact?: boolean
}
export const viberTemplateButton = part<ViberTemplateButtonProps>(() => import('./texts/ViberTemplateButton'))
/** What goes into the parcels of the chosen orders. */
export const pickListDialog = part<{ orders: KnownOrderRef[]; onClose: () => void }>(
  () => import('./picks/PickListDialog'),
)

// Of other subsystems

/** Nova Poshta's waybills by the defaults of each order's ФОП. */
export const quickWaybills = () => import('@/waybills/quickWaybill')
export const bankAccountsButton = part<{ isMobile: boolean; hasBanks: boolean; count?: number }>(
  () => import('@/shops/BankAccountsButton'),
)
export const bankAccountsPopover = part<{ onClose: () => void }>(() => import('@/shops/BankAccountsPopover'))
/** What came to Monobank, beside the orders that it pays. */
export const monoReconcile = part<{ onClose: () => void }>(() => import('@/shops/MonoReconcile'))
export const dropshipPanel: Part<{ theme: Theme }> | null = null
export const setupHints: Part<{ section: 'orders' }> | null = null
