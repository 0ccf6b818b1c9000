import type { ProductionDocumentRecord } from '@/production/documents'
import { type Part, part } from './LazyPart'
import type { OrderDetail, OrderLineRecord, OrderRecord } from './order'

/**
 * What other features put into the order card: `part(() => import('@/waybills/OrderTtnBlock'))`. What is `null` is not
 * built yet, and nothing on the card leads there. The card and the list read again what a write has changed: the write
 * itself says so, by `refreshKeys`.
 */

interface OfOrder {
  /** The order's key in addresses. */
  orderPk: number
  order: OrderDetail
}
interface Dialog {
  onClose: () => void
}

// Waybills

export interface OrderTtnBlockProps extends OfOrder {
  marketplace: string
  currentTtn: string
  /** `full` in the next step, while there is no waybill; `manage` in the section "Відправлення". */
  variant?: 'full' | 'manage'
}
export const orderTtnBlock: Part<OrderTtnBlockProps> | null = part(() => import('@/waybills/OrderTtnBlock'))
/** Stands in the card while the order is on its way. */
export const waybillAhead: Part<{ row: OrderRecord }> | null = part(() => import('@/waybills/WaybillAhead'))
/** "ТТН і чек від ФОПа": who ships the order; at the top of the waybill block. */
export const fulfillShopSelect: Part<{ order: OrderDetail }> | null = part(() => import('./fop/FulfillShopSelect'))

// Returns

export interface ReturnPanelProps {
  order: OrderDetail
  mobile: boolean
}
/** A parcel that comes back: its goods go on the shelf again. */
export const returnToStockPanel: Part<ReturnPanelProps> | null = part(() => import('./returns/ReturnToStockPanel'))
/** The buyer sends the goods back. */
export const customerReturnPanel: Part<ReturnPanelProps> | null = part(() => import('./returns/CustomerReturnPanel'))
export const customerReturnDialog: Part<Dialog & { order: OrderDetail }> | null = part(
  () => import('./returns/CustomerReturnDialog'),
)

// Packing and documents

export interface OrderPickingDialogProps extends Dialog {
  orderId: number
  items: OrderLineRecord[]
}
export const orderPickingDialog: Part<OrderPickingDialogProps> | null = part(() => import('@/stock/OrderPickingDialog'))

/** Functions of a bundle of their own. It is fetched ahead, since a window may only be opened within the click. */
export type Tool<T> = (() => Promise<T>) | null
export const salesReceipt: Tool<{ printSalesReceipt: (order: OrderDetail) => void }> = () =>
  import('./texts/salesReceipt')
/** Prints a document record, such as the sales waybill ("Видаткова накладна"). */
export const documentPrinter: Tool<{ printHtml: (document: ProductionDocumentRecord) => void }> = () =>
  import('@/production/printDocument')

// Money

export const fiscalReceiptBlock: Part<OfOrder & { bare?: boolean }> | null = part(
  () => import('@/payments/FiscalReceiptBlock'),
)
export const orderPaymentActions: Part<OfOrder> | null = null
/** "Для юрособи": an invoice to a legal person. */
export const invoiceButton: Part<OfOrder> | null = null

// The buyer

export const smsComposer: Part<OfOrder & { defaultOpen?: boolean }> | null = null
/** Whether chats can be opened; then the card also offers to ask for a review. */
export const hasChats: boolean = false
export const clickToCallButton: Part<{ phone: string; shopId: number }> | null = null
export const phoneCallsList: Part<{ phone: string }> | null = null
export const customerCardDialog: Part<Dialog & { customerId: number }> | null = null

// Tasks and deals

export interface QuickTaskDialogProps extends Dialog {
  customer: { id: number | null; name: string | null; phone: string | null }
  orderHint: { orderId: string | number; marketplace: string }
  onSaved: () => void
}
export const quickTaskDialog: Part<QuickTaskDialogProps> | null = null
export const addToPipelineDialog: Part<Dialog & OfOrder & { onAdded: () => void }> | null = null
