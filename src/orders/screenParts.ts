import type { RefObject } from 'react'
import { loadable } from '@/core/loading/loadable'
import type { OrderDesk, OrderPage } from './desk'
import type { EmptyKind } from './list/emptyKind'
import type { KnownOrderRef, OrderRecord, ViberTemplateRecord } from './order'
import type { OrdersAddress } from './ordersContract'

/** The parts of the orders screen that load by themselves. */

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
export const orderSidePanel = loadable<OrderSidePanelProps>(() => import('./card/OrderSidePanel'))

export const stickyHScroll = loadable<{ scroller: RefObject<HTMLElement | null> }>(
  () => import('./table/StickyHScroll'),
)

export interface OrderKanbanBoardProps {
  seesTurnover: boolean
  list: {
    /** The page's orders, in the server's order. */
    served: readonly OrderRecord[]
    /** Of all pages. */
    total: number
  }
  isMobile: boolean
}
export const orderKanbanBoard = loadable<OrderKanbanBoardProps>(() => import('./kanban/OrderKanbanBoard'))
export interface OrdersEmptyProps {
  kind: Exclude<EmptyKind, 'kasta'>
  /** The period is all time already. */
  periodAll: boolean
  onReset: () => void
  /** Where a search has looked at one marketplace alone, or at what another filter leaves. */
  onEverywhere?: () => void
  onAllTime: () => void
}
export const ordersEmptyState = loadable<OrdersEmptyProps>(() => import('./list/OrdersEmptyState'))
export const kastaOrdersEmptyState = loadable(() => import('./list/KastaOrdersEmptyState'))

export interface OrdersBulkProps {
  desk: OrderDesk
  page: OrderPage
  isMobile: boolean
}
/** The bar over the selection, the phone's print buttons, and the dialogs that they open. */
export const ordersBulkBar = loadable<OrdersBulkProps>(() => import('./bulk/OrdersBulkBar'))
/** "Обрати всі за фільтром", above the table. */
export const selectAllLine = loadable<OrdersBulkProps>(() => import('./bulk/SelectAllLine'))

export const bulkReceiptsButton = loadable<{ listUrl: OrdersAddress }>(() => import('./bulk/BulkReceiptsButton'))

export interface ViberTemplateButtonProps {
  order: OrderRecord
  phone: string
  prefetched?: ViberTemplateRecord[]
  compact?: boolean
}
export const viberTemplateButton = loadable<ViberTemplateButtonProps>(() => import('./texts/ViberTemplateButton'))
/** What goes into the parcels of the chosen orders. */
export const pickListDialog = loadable<{ orders: KnownOrderRef[]; onClose: () => void }>(
  () => import('./picks/PickListDialog'),
)

// Of other subsystems

/** Nova Poshta's waybills by the defaults of each order's ФОП. */
export const quickWaybills = () => import('@/waybills/quickWaybill')
export const bankAccountsPopover = loadable<{ onClose: () => void }>(() => import('@/shops/BankAccountsPopover'))
/** What came to Monobank, beside the orders that it pays. */
export const monoReconcile = loadable<{ onClose: () => void }>(() => import('@/shops/MonoReconcile'))
export const dropshipPanel = loadable(() => import('@/dropship/DropshipPanel'))
export const setupHints = loadable(() => import('@/assistant/SetupHints'))
