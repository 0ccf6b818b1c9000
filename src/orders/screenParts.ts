import type { Theme } from '@/core/shell'
import type { OrderDesk, OrderPage } from './desk'
import { type LazyPart, lazyPart } from './lazyPart'
import type { OrderRecord, ViberTemplateRecord } from './order'

/**
 * The parts of the orders screen that load by themselves. What is `null` is not built yet: nothing on the screen leads
 * there. To add one: `lazyPart(() => import('./card/OrderSidePanel'))`.
 */
type Part<P> = LazyPart<P> | null

export interface OrderSidePanelProps {
  orderPk: number
  /** The last list row that was known: the order may have left the filter meanwhile. */
  row?: OrderRecord
  onClose: () => void
  /** Prints a carrier's label; none while nothing can print. */
  onPrintTtn?: (ttn: string, order: OrderRecord) => void
  onChanged: () => void
}
export const OrderSidePanel: Part<OrderSidePanelProps> = null

export interface OrderKanbanBoardProps {
  /** In the server's order. */
  rows: readonly OrderRecord[]
  marketplace: string
  mutate: () => void
  isMobile: boolean
  fmtCur: (amount: unknown) => string
  curUnit: string
}
export const OrderKanbanBoard: Part<OrderKanbanBoardProps> = null

export interface OrdersBulkActionsProps {
  desk: OrderDesk
  page: OrderPage
  isMobile: boolean
  onChanged: () => void
}
/** The bar over the selection, the phone's print buttons, the select-all line and the dialogs that they open. */
export const OrdersBulkActions: Part<OrdersBulkActionsProps> = null
/** "Обрати всі за фільтром", above the table. */
export const SelectAllLine: Part<OrdersBulkActionsProps> = null

/** Prints carrier labels; `row` tells of a waybill that no list has shown yet. */
export type PrintCarrierLabels = (desk: OrderDesk, ttns: string[], row?: OrderRecord) => Promise<void>
export const carrierLabels: (() => Promise<{ printCarrierLabels: PrintCarrierLabels }>) | null = null

export const BulkReceiptsButton: Part<{ listUrl: string; count: number }> = null
export const ViberTemplateButton: Part<{
  order: OrderRecord
  phone: string
  prefetched?: ViberTemplateRecord[]
  compact?: boolean
}> = null
/** Whether the storekeeper's links can be opened. */
export const hasPickLinks = false

export const DropshipPanel: Part<{ theme: Theme }> = null
export const BankAccountsButton: Part<{ isMobile: boolean; hasBanks: boolean; count?: number }> = null
export const BankAccountsPopover: Part<{ onClose: () => void }> = null
export const SetupHints: Part<{ section: 'orders' }> = null

export { lazyPart }
