import type { Theme } from '@/core/shell'
import type { OrderDesk, OrderPage } from './desk'
import { type Part, part } from './LazyPart'
import type { KnownOrderRef, OrderRecord, ViberTemplateRecord } from './order'

/**
 * The parts of the orders screen that load by themselves: `part(() => import('./card/OrderSidePanel'))`. What is `null`
 * is not built yet: nothing on the screen leads there.
 */

export interface OrderSidePanelProps {
  orderPk: number
  /** The last list row that was known: the order may have left the filter meanwhile. */
  row?: OrderRecord
  /** The list still has that row. */
  isListed: boolean
  onClose: () => void
  /** Prints a carrier's label; none while nothing can print. */
  onPrintTtn?: (ttn: string, order: OrderRecord) => void
}
export const orderSidePanel: Part<OrderSidePanelProps> | null = part(() => import('./card/OrderSidePanel'))

export interface OrderKanbanBoardProps {
  /** In the server's order. */
  rows: readonly OrderRecord[]
  marketplace: string
  mutate: () => void
  isMobile: boolean
  fmtCur: (amount: unknown) => string
  curUnit: string
}
export const orderKanbanBoard: Part<OrderKanbanBoardProps> | null = part(() => import('./kanban/OrderKanbanBoard'))

export interface OrdersBulkProps {
  desk: OrderDesk
  page: OrderPage
  isMobile: boolean
}
/** The bar over the selection, the phone's print buttons, and the dialogs that they open. */
export const ordersBulkBar: Part<OrdersBulkProps> | null = part(() => import('./bulk/OrdersBulkBar'))
/** "Обрати всі за фільтром", above the table. */
export const selectAllLine: Part<OrdersBulkProps> | null = part(() => import('./bulk/SelectAllLine'))

/** Prints carrier labels; `row` tells of a waybill that no list has shown yet. */
export type PrintCarrierLabels = (desk: OrderDesk, ttns: string[], row?: OrderRecord) => Promise<void>
export const carrierLabels: (() => Promise<{ printCarrierLabels: PrintCarrierLabels }>) | null = () =>
  import('./bulk/printLabels')

export const bulkReceiptsButton: Part<{ listUrl: string; count: number }> | null = part(
  () => import('./bulk/BulkReceiptsButton'),
)
/** Nova Poshta's waybills by the defaults of each order's ФОП. */
export const quickWaybills = () => import('@/waybills/quickWaybill')

export interface ViberTemplateButtonProps {
  order: OrderRecord
  phone: string
  prefetched?: ViberTemplateRecord[]
  compact?: boolean
}
export const viberTemplateButton: Part<ViberTemplateButtonProps> | null = part(
  () => import('./texts/ViberTemplateButton'),
)
/** What goes into the parcels of the chosen orders. */
export const pickListDialog: Part<{ orders: KnownOrderRef[]; onClose: () => void }> | null = part(
  () => import('./picks/PickListDialog'),
)
/** Whether the storekeeper's links can be opened. */
export const hasPickLinks: boolean = true

// Of other subsystems

export const dropshipPanel: Part<{ theme: Theme }> | null = null
export const bankAccountsButton: Part<{ isMobile: boolean; hasBanks: boolean; count?: number }> | null = part(
  () => import('@/shops/BankAccountsButton'),
)
export const bankAccountsPopover: Part<{ onClose: () => void }> | null = part(
  () => import('@/shops/BankAccountsPopover'),
)
/** What came to Monobank, beside the orders that it pays. */
export const monoReconcile: Part<{ onClose: () => void }> | null = part(() => import('@/shops/MonoReconcile'))
export const setupHints: Part<{ section: 'orders' }> | null = null
