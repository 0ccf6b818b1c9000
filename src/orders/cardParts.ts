import { loadable } from '@/core/loading/loadable'
import type { OrderDetail, OrderRecord } from './order'

/**
 * What other features put into the order card. The card and the list read again what a write has changed: the write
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
export const orderTtnBlock = loadable<OrderTtnBlockProps>(() => import('@/waybills/OrderTtnBlock'))
/** For Ukrposhta and Meest, which print each label by itself. */
export const carrierLabelButton = loadable<{ order: OrderDetail; compact?: boolean }>(
  () => import('@/waybills/CarrierLabelButton'),
)
/** Stands in the card while the order is on its way. */
export const waybillAhead = loadable<{ row: OrderRecord }>(() => import('@/waybills/WaybillAhead'))
/** "ТТН і чек від ФОПа": who ships the order; at the top of the waybill block. */
export const fulfillShopSelect = loadable<{ order: OrderDetail }>(() => import('./fop/FulfillShopSelect'))

// Returns

export interface ReturnPanelProps {
  order: OrderDetail
}
/** A parcel that comes back: its goods go on the shelf again. */
export const returnToStockPanel = loadable<ReturnPanelProps>(() => import('./returns/ReturnToStockPanel'))
/** The buyer sends the goods back. */
export const customerReturnPanel = loadable<ReturnPanelProps>(() => import('./returns/CustomerReturnPanel'))
export const customerReturnDialog = loadable<Dialog & { order: OrderDetail }>(
  () => import('./returns/CustomerReturnDialog'),
)

// Packing and documents

export const orderPickingDialog = loadable<Dialog & { order: OrderDetail }>(() => import('@/stock/OrderPickingDialog'))

// Functions, fetched ahead: a window may only be opened within the click.
export const salesReceipt = () => import('./texts/salesReceipt')
export const documentPrinter = () => import('@/production/printDocument')

// Money

export const fiscalReceiptBlock = loadable<OfOrder & { bare?: boolean }>(() => import('@/payments/FiscalReceiptBlock'))
/** Why a parcel collects another sum than the order's own price. */
export const toldSumDialog = loadable<Dialog & { order: OrderDetail }>(() => import('@/waybills/ToldSumDialog'))
export const orderPaymentActions = loadable<OfOrder>(() => import('@/payments/OrderPaymentActions'))
/** "Для юрособи": an invoice to a legal person. */
export const invoiceButton = loadable<OfOrder>(() => import('@/payments/B2bInvoiceButton'))

// The buyer

export const smsComposer = loadable<OfOrder & { defaultOpen?: boolean }>(() => import('@/payments/SmsComposer'))
export const clickToCallButton = loadable<{ phone: string; shopId: number }>(
  () => import('@/conversations/ClickToCallButton'),
)
export const phoneCallsList = loadable<{ phone: string }>(() => import('@/conversations/PhoneCallsList'))
export const customerCardDialog = loadable<Dialog & { customerId: number }>(() => import('@/crm/CustomerCardDialog'))

// Tasks and deals

interface QuickTaskDialogProps extends Dialog {
  customer: { id: number | null; name: string | null; phone: string | null }
  orderHint: { orderId: string | number; marketplace: string }
  onSaved: () => void
}
export const quickTaskDialog = loadable<QuickTaskDialogProps>(() => import('@/crm/QuickTaskDialog'))
export const addToPipelineDialog = loadable<Dialog & OfOrder & { onAdded: () => void }>(
  () => import('@/crm/AddOrderToPipelineDialog'),
)
