/*
 * Declares two lists as plain data: parts mounted with the workspace, and dialogs opened by a
 * named event. Each `load` wraps a dynamic import, so listing a part here does not fetch its code;
 * that starts when `load` is called. Conditions are functions too, and so look at the browser or
 * at the event's details when asked, not when this module is read.
 */
import type { KordyxEvent } from '@/core/events'
import type { EventDialogEntry, MountedEntry } from '@/core/shell'
import { storedKeys } from '@/core/storage'

/** Parts that are on every page of the workspace. */
export const MOUNTED: MountedEntry[] = [
  { key: 'watchers', load: () => import('./workspace/Watchers') },
  { key: 'alerts', load: () => import('@/conversations/LiveAlerts') },
  { key: 'telephony', load: () => import('@/conversations/Telephony') },
  { key: 'assistant', hears: ['open-ai', 'onb-callback'], load: () => import('@/assistant/AssistantWidget') },
  { key: 'support', hears: ['open-support'], load: () => import('@/assistant/WorkspaceSupport') },
  { key: 'titles', isNeeded: () => navigator.maxTouchPoints > 0, load: () => import('@/ui_kit/TouchTitles') },
  {
    key: 'instagram',
    // Only the presence of the parameter counts: `?ig=` with nothing behind it passes just as
    // `?ig=1` does.
    isNeeded: () => new URLSearchParams(location.search).has('ig'),
    load: () => import('./workspace/InstagramConnectToast'),
  },
  { key: 'left-notes', isNeeded: () => storedKeys('kx_left:').length > 0, load: () => import('@/crm/LeftNotes') },
]

/** Lets one list hold dialogs whose events carry different details. */
const dialog = <N extends KordyxEvent>(entry: EventDialogEntry<N>) => entry as unknown as EventDialogEntry

/** Dialogs that any screen opens by an event: `dialog({ event: 'print-barcode', load: () => import('@/ui_kit/…') })`. */
export const EVENT_DIALOGS: EventDialogEntry[] = [
  dialog({ event: 'open-shops', load: () => import('@/shops/ShopsDialog') }),
  dialog({
    event: 'open-product',
    // An event without details, or with an empty or zero id, gives false here, since the card has
    // no product to show.
    accepts: (product) => Boolean(product?.id),
    load: () => import('@/products/ProductTimelineCard'),
  }),
  dialog({ event: 'open-feature-guide', load: () => import('@/assistant/FeatureGuide') }),
  dialog({ event: 'open-notify', load: () => import('@/automations/TelegramAlertsSettings') }),
  dialog({ event: 'waybill-form', load: () => import('@/waybills/WaybillForm') }),
  dialog({ event: 'receipt-form', load: () => import('@/payments/ReceiptDialog') }),
  dialog({ event: 'open-incomings', load: () => import('@/shops/OpenedIncomings') }),
  dialog({ event: 'open-ttn-today', load: () => import('@/waybills/NpTodayDialog') }),
  dialog({ event: 'open-pick-links', load: () => import('@/orders/PickLinksDialog') }),
  dialog({ event: 'print-barcode', load: () => import('@/stock/BarcodePrintDialog') }),
  dialog({
    event: 'open-product-content',
    // Both ids are needed: `{ shop_id: 5 }` alone gives false. The `?.` covers an event without
    // details, and past `&&` the card is known to exist.
    accepts: (card) => Boolean(card?.shop_id && card.product_id),
    load: () => import('@/stock/ProductContentDialog'),
  }),
]
