import type { KordyxEvent } from '@/core/events'
import type { EventDialogEntry, MountedEntry } from '@/core/shell'

/** Parts that are on every page of the workspace. */
export const MOUNTED: MountedEntry[] = []

/** Lets one list hold dialogs whose events carry different details. */
export const dialog = <N extends KordyxEvent>(entry: EventDialogEntry<N>) => entry as unknown as EventDialogEntry

/** Dialogs that any screen opens by an event: `dialog({ event: 'print-barcode', load: () => import('@/ui_kit/…') })`. */
export const EVENT_DIALOGS: EventDialogEntry[] = [
  dialog({ event: 'open-shops', load: () => import('@/shops/ShopsDialog') }),
  dialog({ event: 'waybill-form', load: () => import('@/waybills/WaybillForm') }),
  dialog({ event: 'receipt-form', load: () => import('@/payments/ReceiptDialog') }),
  dialog({ event: 'open-ttn-today', load: () => import('@/waybills/NpTodayDialog') }),
  dialog({ event: 'open-pick-links', load: () => import('@/orders/PickLinksDialog') }),
  dialog({ event: 'print-barcode', load: () => import('@/ui_kit/BarcodePrintDialog') }),
]
